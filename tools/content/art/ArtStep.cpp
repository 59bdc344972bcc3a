/*
 * Plans the tasks that turn drawings and icons into the pages of atlases. Each drawing or icon
 * gets a task that keeps one picture as a part, and each atlas that has parts gets a task that
 * needs them all and so runs after them. Placeholders for missing sprites take the same path into
 * an atlas of their own. The part names gather in AtlasPlan while the pictures are planned, so the
 * atlas tasks have to be planned last.
 */
#include "base/Json.h"
#include "content/Files.h"
#include "content/Step.h"
#include "content/art/Atlas.h"
#include "content/art/Icons.h"
#include "content/art/Outlines.h"
#include "content/art/Svg.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <cctype>
#include <cstring>

namespace content {

namespace {

// An atlas as content/art/ATLAS/atlas.json may describe it.
struct AtlasPlan {
    double scale = 1;      // pixels a point
    double icons = 128;    // width in points of pictures from open icon sets
    std::string outlines;  // a file of a package, whose coasts its drawings get in place of the word OUTLINES
    // Not read from the settings; planning adds the part of each picture that belongs here.
    std::vector<std::string> parts;
};

std::map<std::string, AtlasPlan> ReadAtlases(const std::filesystem::path& art) {
    std::map<std::string, AtlasPlan> atlases;
    for (const auto& file : FilesBelow(art, ".json")) {
        if (file.filename() != "atlas.json") continue;
        const auto settings = base::ReadJson(file);
        // The key is the name of the folder that holds the file, the same name under which Plan
        // looks up the atlas of a drawing.
        atlases[file.parent_path().filename()] = {settings.value("scale", 1.0), settings.value("icons", 128.0),
                                                  settings.value("outlines", "")};
    }
    return atlases;
}

// A picture that stands alone gets its page here. It is kept all the same, because the atlas task
// reads each of its parts and passes over such pictures itself.
void Keep(const Picture& picture, const std::string& atlas, const std::string& part, double scale, Output& output) {
    if (picture.IsAlone()) MakeLonePage(atlas, picture, scale, output);
    output.Keep(part, picture.Write());
}

Task PlanDrawing(const std::filesystem::path& file, const std::filesystem::path& palette, const std::string& atlas,
                 const std::string& part, const Size& size, const std::filesystem::path& outlines) {
    const auto draw = [=](Output& output) {
        std::string svg = Colour(ReadFile(file), ReadPalette(palette), file, output);
        constexpr std::string_view word = "OUTLINES";
        if (!outlines.empty() && svg.find(word) != svg.npos)
            svg.replace(svg.find(word), word.size(), OutlinesAsPath(outlines));
        // After a reported mistake nothing is drawn or kept. The task counts as failed then, and
        // the atlas that needs its part does not start.
        if (output.Mistakes().empty()) Keep(Draw(svg, size, file), atlas, part, size.scale, output);
    };
    std::vector reads{file, palette};
    // Declared for each drawing of such an atlas, whether the word is in it or not, since planning
    // does not open the drawing.
    if (!outlines.empty()) reads.push_back(outlines);
    // The scale comes from atlas.json, which is not among the files read, so it has to be in the
    // settings for a change of it to be noticed.
    return {file.string(), reads, {}, {part}, fmt::format("{}", size.scale), draw, !outlines.empty()};
}

// Reads no file itself: the SVG is a part kept by the task of the icon set, and the hash of that
// part tells when it changed. Scale and width are in the settings because they come from
// atlas.json.
Task PlanIcon(const Icon& icon, const std::string& part, const Size& size) {
    const auto draw = [=](Output& output) {
        Picture picture = Draw(output.Part(icon.Part()), size, icon.list);
        // The sprite is published under the name that icons.json gives it, not under the icon's
        // name in its set.
        picture.name = icon.sprite;
        Keep(picture, icon.atlas, part, size.scale, output);
    };
    return {"icon " + icon.atlas + "/" + icon.sprite,     {},  {icon.Part()}, {part},
            fmt::format("{} {}", size.scale, size.width), draw};
}

// Needs every picture of the atlas, so a single failed one keeps the whole atlas from being made.
Task PlanAtlas(const std::string& name, const AtlasPlan& atlas) {
    const auto make = [=](Output& output) { MakeAtlas(name, atlas.parts, atlas.scale, output); };
    return {"atlas " + name, {}, atlas.parts, {}, fmt::format("{}", atlas.scale), make};
}

Picture DrawPlaceholder(const std::string& name) {
    std::string label, text;
    // Signs like '<' and '&' would be read as markup, so "a&b" is shown as "a?b".
    for (const char c : name) label += std::isalnum(static_cast<unsigned char>(c)) || std::strchr("_-/.", c) ? c : '?';
    // Breaks the label after 14 characters: 30 of them give lines of 14, 14 and 2. Each line is 20
    // below the one before, so from y=50 they stand at 70, 90 and 110.
    for (size_t at = 0; at < label.size(); at += 14) {
        text += fmt::format(R"(<tspan x="80" dy="20">{}</tspan>)", label.substr(at, 14));
    }
    Picture picture = Draw(fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="160" height="160">
        <rect x="4" y="4" width="152" height="152" rx="20" fill="#fff2cc" stroke="#a8590a" stroke-width="4" stroke-dasharray="12 8"/>
        <text y="50" text-anchor="middle" font-family="sans-serif" font-size="17" fill="#a8590a">{}</text></svg>)",
                                       text),
                           {}, name);
    // The sprite is looked up by its exact name, so it gets that and not the changed label.
    picture.name = name;
    return picture;
}

}  // namespace

class ArtStep : public Step {
public:
    std::string Name() const override { return "art"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        const auto art = folders.content / "art", palette = art / "palette.json";
        auto atlases = ReadAtlases(art);
        const std::vector<Icon> icons = ReadIcons(art);
        std::vector<Task> tasks = PlanIcons(icons, folders);
        for (const auto& file : FilesBelow(art, ".svg")) {
            const auto place = file.lexically_relative(art);
            // The innermost folder names the atlas: world/trees/a.svg belongs to "trees", and a
            // drawing directly in art belongs to "art".
            const std::string name = place.has_parent_path() ? place.parent_path().filename().string() : "art";
            // A folder without an atlas.json gets an atlas with the default settings here.
            AtlasPlan& atlas = atlases[name];
            atlas.parts.push_back("pictures/" + place.string());
            const auto outlines = atlas.outlines.empty() ? std::filesystem::path() : folders.packages / atlas.outlines;
            tasks.push_back(PlanDrawing(file, palette, name, atlas.parts.back(), {atlas.scale, 0}, outlines));
        }
        for (const Icon& icon : icons) {
            AtlasPlan& atlas = atlases[icon.atlas];
            atlas.parts.push_back("pictures/" + icon.atlas + "/icon/" + icon.sprite);
            tasks.push_back(PlanIcon(icon, atlas.parts.back(), {atlas.scale, atlas.icons}));
        }
        for (const auto& [name, atlas] : atlases) {
            // An atlas.json with no pictures for it makes no task.
            if (!atlas.parts.empty()) tasks.push_back(PlanAtlas(name, atlas));
        }
        return tasks;
    }

    // Expects each missing sprite once, since the name of a task is made from it and has to be
    // unique.
    std::vector<Task> PlanPlaceholders(const std::vector<Use>& missing) const override {
        std::vector<Task> tasks;
        AtlasPlan atlas;
        for (const Use& use : missing) {
            if (use.kind != "sprite") continue;
            // The name of a part becomes a path below the parts folder, so a hash is used in place
            // of a name that may hold slashes or other signs.
            const std::string part = "placeholders/" + Hash(use.name);
            // The scale 1 is also the default of the AtlasPlan above, with which the page is made.
            const auto draw = [=](Output& output) { Keep(DrawPlaceholder(use.name), "placeholders", part, 1, output); };
            tasks.push_back({"placeholder " + use.name, {}, {}, {part}, "", draw});
            atlas.parts.push_back(part);
        }
        if (!tasks.empty()) tasks.push_back(PlanAtlas("placeholders", atlas));
        return tasks;
    }
};

static const Register<ArtStep> art;

}  // namespace content
