/*
 * Plans one task for each font in the list. Plan finds the files and throws a Mistake if one is
 * missing, so a wrong list is noticed before any font is copied. Copy then adds an index entry
 * that either names a system font's path or points to a published copy of a packaged one.
 */
#include "base/Json.h"
#include "content/Files.h"
#include "content/Step.h"

#include <nlohmann/json.hpp>

namespace content {

// The fonts that content/settings/fonts.json lists. Those of the system are large and stay where they are.
class FontStep : public Step {
public:
    std::string Name() const override { return "fonts"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        const auto list = folders.content / "settings" / "fonts.json";
        // Without a list there are no fonts to prepare, which is no mistake.
        if (!std::filesystem::exists(list)) return {};
        const std::string text = ReadFile(list);
        const base::Json fonts = base::ParseJson(text, list);
        std::vector<Task> tasks;
        for (const auto& [name, font] : fonts.items()) {
            const bool isSystem = font.contains("system");
            // A missing field gives an empty name, which is reported just below.
            const std::string wanted = font.value(isSystem ? "system" : "file", "");
            const auto file = isSystem ? FindInSystem(wanted) : folders.packages / wanted;
            if (wanted.empty() || !std::filesystem::is_regular_file(file)) {
                // The quoted name is looked up in the text, because the parsed JSON no longer
                // knows its lines.
                throw Mistake(list, LineAt(text, text.find('"' + name + '"')),
                              "the font '" + wanted + "' is not installed");
            }
            // Copies everything it needs, since the parsed list is gone when the task runs.
            const auto copy = [=, name = name, font = font](Output& output) {
                Copy(name, font, file, isSystem, list, output);
            };
            tasks.push_back({"font " + name, {file}, {}, {}, font.dump(), copy});
        }
        return tasks;
    }

private:
    static std::filesystem::path FindInSystem(const std::string& name) {
        std::error_code none;
        // If the folder cannot be opened, the error code keeps this from throwing and the loop has
        // nothing to visit. The empty path returned then counts as not installed.
        for (const auto& entry : std::filesystem::recursive_directory_iterator("/usr/share/fonts", none)) {
            if (entry.path().filename() == name) return entry.path();
        }
        return {};
    }

    static void Copy(const std::string& name, const base::Json& font, const std::filesystem::path& file, bool isSystem,
                     const std::filesystem::path& list, Output& output) {
        base::Json entry;
        if (isSystem) {
            entry["system"] = file.string();
        } else {
            // The file is named after the font's name in the list and keeps its extension: "title"
            // from Some.ttf becomes fonts/title.ttf.
            const std::string place = "fonts/" + name + file.extension().string();
            output.Publish(place, ReadFile(file));
            entry["file"] = place;
        }
        // Fields that the list leaves out stay out of the entry too, instead of becoming null.
        for (const char* field : {"face", "fallback"}) {
            if (font.contains(field)) entry[field] = font[field];
        }
        output.Add("font", name, entry.dump(), list);
    }
};

static const Register<FontStep> fonts;

}  // namespace content
