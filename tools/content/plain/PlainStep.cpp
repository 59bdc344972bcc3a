#include "base/Json.h"
#include "content/Files.h"
#include "content/Step.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <set>

namespace content {

namespace {

struct Kind {
    const char* folder;
    const char* name;
    bool hasReferences;
};
constexpr Kind kinds[] = {
    {"views", "view", true}, {"motion", "motion", true}, {"settings", "settings", false}, {"texts", "text", false}};

// Fields with these names, and lists in them, name assets of that kind wherever they stand.
constexpr std::pair<std::string_view, const char*> references[] = {
    {"sprite", "sprite"}, {"sound", "sound"},   {"music", "sound"},
    {"font", "font"},     {"template", "view"}, {"motion", "motion"},
};

void FindUses(const base::Json& json, const char* kind,
              const std::function<void(const char*, const std::string&)>& found) {
    if (json.is_string() && kind && !json.get_ref<const std::string&>().empty()) found(kind, json);
    if (json.is_array()) {
        for (const auto& item : json) FindUses(item, kind, found);
    }
    if (!json.is_object()) return;
    for (const auto& [field, value] : json.items()) {
        std::string name = field;
        if (!name.empty()) name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
        const auto known = std::ranges::find(references, name, [](const auto& reference) { return reference.first; });
        FindUses(value, known == std::end(references) ? nullptr : known->second, found);
    }
}

void Copy(const Kind& kind, const std::filesystem::path& file, const std::string& place, Output& output) {
    const std::string text = ReadFile(file);
    const base::Json json = base::ParseJson(text, file);
    std::set<std::string> needs;
    if (kind.hasReferences) {
        FindUses(json, nullptr, [&](const char* what, const std::string& name) {
            if (!needs.insert(std::string(what) + "/" + name).second) return;
            output.Uses(what, name, file, LineAt(text, text.find('"' + name + '"')));
        });
    }
    output.Publish(place, json.dump());
    base::Json entry = {{"file", place}};
    if (!needs.empty()) entry["needs"] = needs;
    const std::string name = place.substr(std::string_view(kind.folder).size() + 1);
    output.Add(kind.name, name.substr(0, name.rfind('.')), entry.dump(), file);
}

}  // namespace

// What the game reads as JSON: checked, and written without spaces and comments.
class PlainStep : public Step {
public:
    std::string Name() const override { return "plain"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        std::vector<Task> tasks;
        for (const Kind& kind : kinds) {
            for (const auto& file : FilesBelow(folders.content / kind.folder, ".json")) {
                const std::string place = file.lexically_relative(folders.content).string();
                const auto copy = [=](Output& output) { Copy(kind, file, place, output); };
                tasks.push_back({file.string(), {file}, {}, {}, "", copy});
            }
        }
        // Views and texts name colours as pictures do.
        const auto palette = folders.content / "art" / "palette.json";
        if (std::filesystem::exists(palette)) {
            const auto copy = [=](Output& output) {
                Copy({"settings", "settings"}, palette, "settings/palette.json", output);
            };
            tasks.push_back({palette.string(), {palette}, {}, {}, "", copy});
        }
        return tasks;
    }
};

static const Register<PlainStep> plain;

}  // namespace content
