/*
 * Checks JSON files and passes them on packed, each with an entry that can tell which assets it
 * needs. The tasks for views, motions, settings and the palette all go through Copy, which parses
 * the text, collects the needs with FindUses and FindViews, and publishes. Views get more than the
 * others: their tasks share the names of all views and the English text ids, which PlanViews
 * gathers before it makes the first task.
 */
#include "base/Json.h"
#include "base/JsonLines.h"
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
    // Decides not only whether names of assets are looked for, but also whether fields that stand
    // twice are reported.
    bool hasReferences;
};
constexpr Kind kinds[] = {{"motion", "motion", true}, {"settings", "settings", false}};

// Fields with these names, and lists in them, name assets of that kind wherever they stand.
constexpr std::pair<std::string_view, const char*> references[] = {
    {"sprite", "sprite"}, {"sound", "sound"},   {"music", "sound"},   {"font", "font"},
    {"template", "view"}, {"motion", "motion"}, {"children", "view"},
};

// The kind is what the field around this value names, or null where a string names nothing. Lists
// hand it on to their items, while objects set it anew for each field. So {"Sprite": ["a", "b"]}
// finds two sprites, but a string in an object within that list counts by its own field.
void FindUses(const base::Json& json, const char* kind,
              const std::function<void(const char*, const std::string&)>& found) {
    if (json.is_string() && kind && !json.get_ref<const std::string&>().empty()) found(kind, json);
    if (json.is_array()) {
        for (const auto& item : json) FindUses(item, kind, found);
    }
    if (!json.is_object()) return;
    for (const auto& [field, value] : json.items()) {
        std::string name = field;
        // Only the first letter is made small: "Sprite" is known, "rowSprite" is not.
        if (!name.empty()) name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
        const auto known = std::ranges::find(references, name, [](const auto& reference) { return reference.first; });
        FindUses(value, known == std::end(references) ? nullptr : known->second, found);
    }
}

// A field of any name may refer to another view, to copy it later: "_rowTemplate": "shop/Row".
void FindViews(const base::Json& json, const std::set<std::string>& views, std::set<std::string>& needs) {
    // A string that names no view is passed over without a word, for in a field of any name it may
    // mean anything.
    if (json.is_string() && views.contains(json.get<std::string>())) needs.insert("view/" + json.get<std::string>());
    if (!json.is_structured()) return;
    for (const auto& [field, value] : json.items()) {
        // Names and texts could equal a view's name by chance, so they are skipped with all that
        // lies in them. Items of a list have their index as field and are searched.
        if (field != "name" && field != "text") FindViews(value, views, needs);
    }
}

// Without comments and spaces, but line by line as it was written, so that the game can tell where a mistake is.
std::string Packed(std::string_view json) {
    std::string packed;
    for (size_t at = 0, end; at < json.size(); at = end) {
        const std::string_view rest = json.substr(at);
        end = at + 1;
        // Strings are copied whole, for spaces and slashes in them belong to the value. A
        // backslash counts together with the letter after it, so \" does not end the string. This
        // needs every string to be closed; Copy parses the text before it comes here.
        if (rest[0] == '"') {
            while (json[end] != '"') end += json[end] == '\\' ? 2 : 1;
            packed += json.substr(at, ++end - at);
        } else if (rest.starts_with("//")) {
            // Stops before the line break, which the next turn copies.
            end = std::min(json.find('\n', at), json.size());
        } else if (rest.starts_with("/*")) {
            // The search starts behind the two opening signs, so their star cannot serve as the
            // closing one.
            end = json.find("*/", at + 2) + 2;
            // A comment over three lines leaves its two line breaks, and what follows keeps its
            // line.
            packed.append(size_t(std::ranges::count(json.substr(at, end - at), '\n')), '\n');
        } else if (rest[0] != ' ' && rest[0] != '\t' && rest[0] != '\r') {
            packed += rest[0];
        }
    }
    return packed;
}

// "LocalizedText": {"id": "SHOP_TITLE"}, wherever it stands.
void FindTextIds(const base::Json& json, std::set<std::string>& ids) {
    if (!json.is_structured()) return;
    for (const auto& [field, value] : json.items()) {
        // A LocalizedText that is no object has no "id" for contains, so it is passed by and not
        // an error.
        if (field == "LocalizedText" && value.contains("id") && value["id"].is_string())
            ids.insert(value["id"].get<std::string>());
        FindTextIds(value, ids);
    }
}

std::set<std::string> EnglishTextIds(const Folders& folders) {
    std::set<std::string> ids;
    for (const auto& file : FilesBelow(folders.content / "texts", ".json")) {
        // Takes "en.json" as well as all files in a folder "en": the first part of the path,
        // without its ending, is "en" in both cases.
        if (file.lexically_relative(folders.content / "texts").begin()->stem() != "en") continue;
        const base::Json texts = base::ReadJson(file);
        for (const auto& [id, text] : texts.items()) ids.insert(id);
    }
    return ids;
}

void CheckTextIds(const std::filesystem::path& file, const std::set<std::string>& known, Output& output) {
    const std::string text = ReadFile(file);
    std::set<std::string> ids;
    FindTextIds(base::ParseJson(text, file), ids);
    ids.erase("");
    for (const std::string& id : ids) {
        // Ids that the English texts have need no word. Each other one is handed on once, with the
        // first line where it stands in quotes.
        if (!known.contains(id)) output.Uses("text id", id, file, LineAt(text, text.find('"' + id + '"')));
    }
}

void Copy(const Kind& kind, const std::filesystem::path& file, const std::string& place, Output& output,
          const std::set<std::string>& views = {}) {
    const std::string text = ReadFile(file);
    const base::Json json = base::ParseJson(text, file);
    const base::JsonLines lines(text);
    for (const auto& [repeated, line] : lines.Repetitions()) {
        if (kind.hasReferences)
            output.Wrong(file, line, "'" + repeated + "' stands there twice, and only the last would count");
    }
    std::set<std::string> needs;
    if (kind.hasReferences) {
        FindUses(json, nullptr, [&](const char* what, const std::string& name) {
            // A name used ten times for one kind is handed on once, with the line where it first
            // stands in quotes.
            if (!needs.insert(std::string(what) + "/" + name).second) return;
            output.Uses(what, name, file, LineAt(text, text.find('"' + name + '"')));
        });
    }
    // Must come after FindUses: if a view's name were in needs already, the insert there would
    // fail and the use would not be handed to output.
    FindViews(json, views, needs);
    output.Publish(place, Packed(text));
    base::Json entry = {{"file", place}};
    if (!needs.empty()) entry["needs"] = needs;
    // Takes off the folder and the ending, so "motion/shop/Open.json" gives "shop/Open". The place
    // must therefore begin with the kind's folder.
    const std::string name = place.substr(std::string_view(kind.folder).size() + 1);
    output.Add(kind.name, name.substr(0, name.rfind('.')), entry.dump(), file);
}

std::vector<Task> PlanViews(const Folders& folders) {
    const auto folder = folders.content / "views";
    // Shared, so that the tasks hold one set together instead of a copy each.
    const auto texts = std::make_shared<std::set<std::string>>(EnglishTextIds(folders));
    const auto files = FilesBelow(folder, ".json");
    const auto names = std::make_shared<std::set<std::string>>();
    for (const auto& file : files) names->insert(file.lexically_relative(folder).replace_extension());
    // What a view needs depends on which other views there are, and its check depends on the text
    // ids. The hash brings both into the task, since the view's own file does not change when
    // another view is added.
    const std::string allNames = Hash(base::Json(*names).dump() + base::Json(*texts).dump());
    std::vector<Task> tasks;
    for (const auto& file : files) {
        const auto copy = [=, place = file.lexically_relative(folders.content)](Output& output) {
            Copy({"views", "view", true}, file, place, output, *names);
            CheckTextIds(file, *texts, output);
        };
        tasks.push_back({file.string(), {file}, {}, {}, allNames, copy});
    }
    return tasks;
}

}  // namespace

// What the game reads as JSON: checked, and written without spaces and comments.
class PlainStep : public Step {
public:
    std::string Name() const override { return "plain"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        std::vector<Task> tasks = PlanViews(folders);
        for (const Kind& kind : kinds) {
            for (const auto& file : FilesBelow(folders.content / kind.folder, ".json")) {
                const std::string place = file.lexically_relative(folders.content).string();
                // Gives no names of views, so FindViews finds nothing in these files.
                const auto copy = [=](Output& output) { Copy(kind, file, place, output); };
                tasks.push_back({file.string(), {file}, {}, {}, "", copy});
            }
        }
        // Views and texts name colours as pictures do.
        const auto palette = folders.content / "art" / "palette.json";
        if (std::filesystem::exists(palette)) {
            const auto copy = [=](Output& output) {
                // Leaves out hasReferences, which makes it false. The place puts the palette among
                // the settings, under the name "palette".
                Copy({"settings", "settings"}, palette, "settings/palette.json", output);
            };
            tasks.push_back({palette.string(), {palette}, {}, {}, "", copy});
        }
        return tasks;
    }
};

static const Register<PlainStep> plain;

}  // namespace content
