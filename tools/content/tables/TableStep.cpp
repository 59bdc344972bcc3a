#include "base/Describe.h"
#include "base/Json.h"
#include "config/ConfigManifest.h"
#include "config/ConfigTable.h"
#include "config/CurrentBundleVersion.h"
#include "config/FlatTable.h"
#include "content/Files.h"
#include "content/Step.h"
#include "content/tables/Faults.h"
#include "content/tables/Lines.h"
#include "content/tables/References.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <set>

namespace content {

namespace {

using Zelk::ConfigTable;

// What a table tells the manifest, which knows them all.
struct Summary {
    DESCRIBED;
    std::string name, hash;
    std::vector<std::string> uids;
    std::vector<Need> needs;
};
DESCRIBE(Summary, FIELD(name), FIELD(hash), FIELD(uids), FIELD(needs));

// A table's file is named like the table. Each language is a file of its own in content/texts, and a table like the
// rest.
std::string TableOf(const std::filesystem::path& file) {
    std::string name = file.stem();
    if (file.parent_path().filename() != "texts") return Zelk::FindConfigTable(name) ? name : "FB" + name;
    std::ranges::transform(name, name.begin(), [](unsigned char sign) { return char(std::toupper(sign)); });
    return "FBTextConfig-" + name;
}

// The tables are made anew when their records have other fields.
void Describe(const base::Type& type, std::string& out, std::set<const base::Class*>& seen) {
    if (type.key) Describe(*type.key, out, seen);
    if (type.element) Describe(*type.element, out, seen);
    out += type.Name() + ";";
    if (type.kind != base::Kind::Class || !seen.insert(&type.described()).second) return;
    for (const base::Member& field : type.described().Members()) {
        if (field.what != base::Member::What::Field) continue;
        out += fmt::format("{} {} ", field.number, field.name);
        Describe(*field.type, out, seen);
    }
}

// {"bomb": {"Name": …}} → rows that know their own names. A row of one field may be just that: {"HELLO": "Hello"}.
base::Json WithUids(const base::Json& rows, const ConfigTable& table) {
    base::Json whole = base::Json::object();
    for (const auto& [uid, row] : rows.items()) {
        base::Json made = {{"Uid", uid}};
        if (row.is_object()) {
            made.update(row);
        } else {
            made[table.Row().described().OwnFields().at(1).name] = row;
        }
        whole[uid] = std::move(made);
    }
    return whole;
}

// "bomb: BoosterConfig has no field 'Nmae'" is about bomb.Nmae.
std::string PlaceOf(const std::string& error) {
    std::string place = error.substr(0, error.find(": "));
    const size_t quote = error.rfind('\'', error.size() - 2);
    if (error.ends_with('\'') && quote != error.npos) place += "." + error.substr(quote + 1, error.size() - quote - 2);
    return place;
}

void Compile(const std::filesystem::path& file, const std::string& part, Output& output) {
    const std::string text = ReadFile(file), name = TableOf(file);
    const base::Json json = base::ParseJson(text, file);
    if (!json.is_object()) throw Mistake(file, 1, "a table is an object: the rows by their Uid");
    const Lines lines(text);
    for (const auto& [place, line] : lines.Repetitions()) output.Wrong(file, line, "'" + place + "' is repeated");
    if (json.contains("")) output.Wrong(file, lines.Of("''"), "a row has no Uid");

    const ConfigTable table = *Zelk::FindConfigTable(name);
    const auto rows = table.MakeRows();
    base::JsonReader reader;
    reader.Read(WithUids(json, table), *table.rows, rows.get());
    for (const std::string& error : reader.Errors()) output.Wrong(file, lines.Of(PlaceOf(error)), error);
    if (reader.Errors().empty()) {  // or else what could not be read would be missed as well
        for (const auto& [place, fault] : FaultsOf(table, rows.get())) output.Wrong(file, lines.Of(place), fault);
    }

    const std::string bytes = table.Write(rows.get());
    Summary summary{name, Hash(bytes)};
    for (const auto& [uid, row] : json.items()) summary.uids.push_back(uid);
    for (Need& need : NeedsOf(table, rows.get())) {
        const int line = lines.Of(need.place);
        if (need.kind == "name") {
            output.Wrong(file, line, fmt::format("{} has no '{}'", need.table, need.name));
            continue;
        }
        if (need.kind != "table") {
            output.Uses(need.kind, need.name, file, line);
            continue;
        }
        need.place = fmt::format("{}:{}", file.string(), line);
        summary.needs.push_back(std::move(need));
    }
    output.Publish("Configs/" + Zelk::ConfigManifest::FileName(name, summary.hash), bytes);
    output.Keep(part, base::ToJson(base::TypeOf<Summary>(), &summary).dump());
}

std::vector<ConfigTable> TablesOfEveryGame() {
    std::vector<ConfigTable> tables = Zelk::ConfigTables();
    tables.insert(tables.end(), Zelk::LocalConfigTables().begin(), Zelk::LocalConfigTables().end());
    return tables;
}

// Tables that nobody has filled are there as well, only empty.
void PublishEmpty(const ConfigTable& table, Zelk::ConfigsManifest& manifest, Output& output) {
    output.Publish("Configs/" + Zelk::ConfigManifest::FileName(table.name, "0"), table.Write(table.MakeRows().get()));
    manifest.Metadata.push_back({table.name, "0"});
}

void CompileManifest(const std::vector<std::string>& parts, Output& output) {
    Zelk::ConfigsManifest manifest{Zelk::CurrentBundleVersion::GetVersion()};
    manifest.VersionCode = std::stoi(Zelk::CurrentBundleVersion::GetBuildCode());
    std::map<std::string, std::set<std::string>> uids;
    std::vector<Need> needs;
    for (const std::string& part : parts) {
        Summary summary;
        base::FromJson(base::ParseJson(output.Part(part)), summary);
        uids[summary.name].insert(summary.uids.begin(), summary.uids.end());
        needs.insert(needs.end(), summary.needs.begin(), summary.needs.end());
        manifest.Metadata.push_back({summary.name, summary.hash});
    }
    for (const ConfigTable& table : TablesOfEveryGame()) {
        if (!uids.contains(table.name)) PublishEmpty(table, manifest, output);
    }
    for (const Need& need : needs) {
        if (uids[need.table].contains(need.name)) continue;
        const size_t colon = need.place.rfind(':');
        output.Wrong(need.place.substr(0, colon), std::stoi(need.place.substr(colon + 1)),
                     fmt::format("{} has no '{}'", need.table, need.name));
    }
    std::ranges::sort(manifest.Metadata, {}, &Zelk::ConfigMetadata::Uid);
    output.Publish(std::string("Configs/") + Zelk::ConfigManifest::File,
                   Zelk::WriteFlat(base::TypeOf<Zelk::ConfigsManifest>(), &manifest));
}

}  // namespace

// The tables of the game, as the game loads them and as a server would send them.
class TableStep : public Step {
public:
    std::string Name() const override { return "tables"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        std::vector<std::filesystem::path> files = FilesBelow(folders.content / "tables", ".json");
        for (const auto& file : FilesBelow(folders.content / "texts", ".json")) files.push_back(file);
        std::vector<Task> tasks;
        std::vector<std::string> parts;
        for (const auto& file : files) {
            const auto table = Zelk::FindConfigTable(TableOf(file));
            if (!table) throw Mistake(file, 0, "the game has no such table");
            if (std::ranges::count(parts, "tables/" + table->name)) throw Mistake(file, 0, "the table has two files");
            parts.push_back("tables/" + table->name);
            std::string settings;
            std::set<const base::Class*> seen;
            Describe(*table->rows, settings, seen);
            const auto compile = [file, part = parts.back()](Output& output) { Compile(file, part, output); };
            tasks.push_back({"table " + file.string(), {file}, {}, {parts.back()}, settings, compile});
        }
        if (tasks.empty()) return tasks;
        const auto compile = [parts](Output& output) { CompileManifest(parts, output); };
        std::string settings =
            Zelk::CurrentBundleVersion::GetVersion() + " " + Zelk::CurrentBundleVersion::GetBuildCode();
        for (const ConfigTable& table : TablesOfEveryGame()) settings += " " + table.name;
        tasks.push_back({"manifest of the tables", {}, parts, {}, settings, compile});
        return tasks;
    }
};

static const Register<TableStep> tables;

}  // namespace content
