/*
 * Turns the icons.json lists into tasks that take SVG drawings out of installed packages.
 * ReadIcons makes an Icon of each entry and notes its file and line for messages. PlanIcons groups
 * them by set, so that one task serves all icons wanted from a set. That task keeps each drawing
 * under Icon::Part(), where the drawing tasks of the art step pick it up.
 */
#include "content/art/Icons.h"

#include "base/Json.h"
#include "content/Files.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <set>

namespace content {

std::vector<Icon> ReadIcons(const std::filesystem::path& art) {
    std::vector<Icon> icons;
    for (const auto& file : FilesBelow(art, ".json")) {
        // A list directly in art has no folder that could name its atlas, so it is passed over.
        if (file.filename() != "icons.json" || file.parent_path() == art) continue;
        // The first folder below art names the atlas: ui/small/icons.json gives "ui".
        const std::string text = ReadFile(file), atlas = *file.lexically_relative(art).begin();
        const auto json = base::ParseJson(text, file);
        for (const auto& [sprite, value] : json.items()) {
            // Parsed JSON no longer knows its lines, so the quoted name is searched in the text.
            const int line = LineAt(text, text.find('"' + sprite + '"'));
            // A value that is not a string has no colon either and ends in the same mistake.
            const std::string icon = value.is_string() ? value.get<std::string>() : "";
            const size_t colon = icon.find(':');
            if (colon == icon.npos) throw Mistake(file, line, "an icon is named \"set:icon\"");
            // Split at the first colon: "a:b:c" is the icon "b:c" of the set "a".
            icons.push_back({atlas, sprite, icon.substr(0, colon), icon.substr(colon + 1), file, line});
        }
    }
    return icons;
}

namespace {

// A set with all its icons in one large file. Only the wanted ones are kept while it is read.
void TakeFromSet(const std::vector<Icon>& icons, const std::filesystem::path& set, Output& output) {
    std::set<std::string> wanted;
    for (const Icon& icon : icons) wanted.insert(icon.name);
    std::string key;
    // Returning false at the start of an object drops it. The keys inside "icons" are at depth 2,
    // and so is the start of the object that belongs to each. An icon's own fields are at depth 3,
    // so they do not overwrite the remembered key.
    const auto keep = [&](int depth, base::Json::parse_event_t event, base::Json& value) {
        if (depth == 2 && event == base::Json::parse_event_t::key) key = value.get<std::string>();
        return depth != 2 || event != base::Json::parse_event_t::object_start || wanted.contains(key);
    };
    const auto json = base::Json::parse(ReadFile(set), keep);
    for (const Icon& icon : icons) {
        const auto found = json["icons"].find(icon.name);
        if (found == json["icons"].end()) {
            output.Wrong(icon.list, icon.line, fmt::format("there is no '{}' in {}", icon.name, icon.set));
            continue;
        }
        // The icon's own size counts first, then that of the set, then 16: in a set of width 24,
        // an icon that gives no width gets 24.
        const int width = found->value("width", json.value("width", 16));
        const int height = found->value("height", json.value("height", 16));
        output.Keep(icon.Part(), fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {} {}">{}</svg>)",
                                             width, height, found->at("body").get<std::string>()));
    }
}

// Each flag is a complete SVG file of its own, so it is kept as it is, without a new frame around
// it.
void TakeFlags(const std::vector<Icon>& icons, const std::filesystem::path& flags, Output& output) {
    for (const Icon& icon : icons) {
        const auto file = flags / (icon.name + ".svg");
        if (std::filesystem::exists(file)) {
            output.Keep(icon.Part(), ReadFile(file));
        } else {
            output.Wrong(icon.list, icon.line, fmt::format("there is no '{}' in {}", icon.name, icon.set));
        }
    }
}

}  // namespace

std::vector<Task> PlanIcons(const std::vector<Icon>& icons, const Folders& folders) {
    std::map<std::string, std::vector<Icon>> sets;
    for (const Icon& icon : icons) sets[icon.set].push_back(icon);
    std::vector<Task> tasks;
    for (const auto& [set, wanted] : sets) {
        const bool areFlags = set == "flag-icons";
        const auto source = areFlags ? folders.packages / "flag-icons" / "flags" / "4x3"
                                     : folders.packages / "@iconify-json" / set / "icons.json";
        // The one file that the task declares as read. For flags, package.json stands for all the
        // drawings, so a flag file edited by hand does not make the task run again; for other sets
        // it is the file with the icons.
        const auto package = areFlags ? folders.packages / "flag-icons" / "package.json" : source;
        if (!std::filesystem::exists(package)) {
            // A set is in the map only because an icon asked for it, so wanted[0] exists.
            throw Mistake(wanted[0].list, wanted[0].line,
                          fmt::format("the icon set '{}' is not installed; is it in package.json?", set));
        }
        Task task{"icons " + set, {package}, {}, {}, "", {}};
        for (const Icon& icon : wanted) {
            task.keeps.push_back(icon.Part());
            // The lines count too, so moving an entry within its list runs the task again.
            task.settings += fmt::format("{}:{} ", icon.name, icon.line);
        }
        // Copies what it needs, because the map of sets is gone by the time the task runs.
        task.run = [=](Output& output) { (areFlags ? TakeFlags : TakeFromSet)(wanted, source, output); };
        tasks.push_back(std::move(task));
    }
    return tasks;
}

}  // namespace content
