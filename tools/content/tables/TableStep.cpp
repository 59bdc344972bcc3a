/*
 * Turns the JSON files of tables and texts into the binary tables of the game and a manifest that
 * lists them with their hashes. Plan assigns the files to tables and makes one task of them, which
 * runs CompileTables. There a Source per table joins its files and remembers where each row
 * stands, so that errors in reading and findings of the rules lead back to a file and line. The
 * rules need the whole Config, so they run after the last table is read, and only if no mistake
 * has turned up. The manifest is written at the very end.
 */
#include "base/Hash.h"
#include "base/Json.h"
#include "base/JsonLines.h"
#include "config/Config.h"
#include "config/ConfigManifest.h"
#include "config/CurrentBundleVersion.h"
#include "config/FlatTable.h"
#include "config/rules/TablesCheck.h"
#include "content/Files.h"
#include "content/Step.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <map>
#include <set>

namespace content {

namespace {

using Zelk::ConfigTable;
using Path = std::filesystem::path;

const std::string TextsPrefix = "FBTextConfig-";

// A table is one file with its name, or a folder with its name in which each feature has a file.
std::string TableOf(const Path& file, const Path& folder) {
    // The first step below the folder decides: both "en.json" and "en/shop.json" give "en", and so
    // "FBTextConfig-EN" among the texts. A table is tried under its plain name first and gets "FB"
    // in front if that is unknown.
    std::string name = file.lexically_relative(folder).begin()->stem();
    if (folder.filename() != "texts") return Zelk::FindConfigTable(name) ? name : "FB" + name;
    std::ranges::transform(name, name.begin(), [](unsigned char sign) { return char(std::toupper(sign)); });
    return TextsPrefix + name;
}

// {"bomb": {"Name": …}} → rows that know their own names. A row of one field may be just that: {"HELLO": "Hello"}.
base::Json WithUids(const base::Json& rows, const ConfigTable& table) {
    base::Json whole = base::Json::object();
    for (const auto& [uid, row] : rows.items()) {
        // The key goes in first, so a Uid written in the row itself replaces it in the update
        // below.
        base::Json made = {{"Uid", uid}};
        if (row.is_object()) {
            made.update(row);
        } else {
            // Counts on Uid being the first own field and the value being the second; at() throws
            // if the type has no second one.
            made[table.Row().described().OwnFields().at(1).name] = row;
        }
        // By this, reports tell a level from what it was before its row has changed.
        if (table.name == "FBProgressionLevelConfig") made["Hash"] = base::Hash(row.dump());
        whole[uid] = std::move(made);
    }
    return whole;
}

// "bomb: BoosterConfig has no field 'Nmae'" is about bomb.Nmae.
std::string PlaceOf(const std::string& error) {
    std::string place = error.substr(0, error.find(": "));
    // The search starts before the last character, so it finds the opening quote and not the
    // closing one. An error that doesn't end in a quoted name keeps just the part before ": " as
    // its place.
    const size_t quote = error.rfind('\'', error.size() - 2);
    if (error.ends_with('\'') && quote != error.npos) place += "." + error.substr(quote + 1, error.size() - quote - 2);
    return place;
}

// The numbers in "{1} of {0:N0}".
std::set<char> ArgumentsOf(const base::Json& row) {
    // A set forgets order and repetition, so a translation may move an argument or use it twice,
    // but may not drop one or add one.
    const std::string text = row.dump();
    std::set<char> numbers;
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
        if (std::isdigit(static_cast<unsigned char>(text[at + 1]))) numbers.insert(text[at + 1]);
    }
    return numbers;
}

// The rows of a table as its files have them, and where each stands.
class Source {
public:
    // The order of the files matters: where two have the same Uid, the row of the first is kept.
    Source(const std::vector<Path>& files, Output& output) : _output(output) {
        for (const Path& file : files) Add(file);
    }

    const base::Json& Rows() const { return _rows; }
    // A place is the Uid of a row and the way to a field: "bomb.Price".
    std::pair<Path, int> Find(const std::string& place) const {
        // Cuts the place from its end until a row fits: "bomb.Price[2]", "bomb.Price", "bomb". As
        // the longest is tried first, a Uid that has a dot in it is found as well. If nothing
        // fits, the first file is named, so a Source needs at least one file.
        std::string uid = place;
        while (!_fileOfRow.contains(uid) && uid.find_last_of(".[") != uid.npos) uid.resize(uid.find_last_of(".["));
        const auto& [file, lines] = _files[_fileOfRow.contains(uid) ? _fileOfRow.at(uid) : 0];
        return {file, lines.Of(place)};
    }
    // English stands in for what a language lacks, and that is listed among the placeholders.
    void FillFrom(const Source& english, const std::string& language) {
        // This loop must come before the one that fills, to judge only what the language has
        // itself. The test with contains also guards the lookup in the const english._rows, which
        // needs the key to exist.
        for (const auto& [id, text] : _rows.items()) {
            if (!english._rows.contains(id)) {
                Wrong(id, "English has no '" + id + "'");
            } else if (ArgumentsOf(text) != ArgumentsOf(english._rows[id])) {
                Wrong(id, "'" + id + "' has other arguments than in English");
            }
        }
        for (const auto& [id, text] : english._rows.items()) {
            if (_rows.contains(id)) continue;
            const auto [file, line] = english.Find(id);
            // The note points at the English line, as the language has none for this text.
            _output.Uses("translation", language + " " + id, file, line);
            _rows[id] = text;
        }
    }
    void Wrong(const std::string& place, const std::string& text) const {
        const auto [file, line] = Find(place);
        _output.Wrong(file, line, text);
    }

private:
    void Add(const Path& file) {
        const std::string text = ReadFile(file);
        const base::Json json = base::ParseJson(text, file);
        if (!json.is_object()) throw Mistake(file, 1, "a table is an object: the rows by their Uid");
        const base::JsonLines& lines = _files.emplace_back(file, base::JsonLines(text)).second;
        // The parsed object holds a key just once, so repetitions can only be told from the text.
        for (const auto& [place, line] : lines.Repetitions()) _output.Wrong(file, line, "'" + place + "' is repeated");
        if (json.contains("")) _output.Wrong(file, lines.Of("''"), "a row has no Uid");
        for (const auto& [uid, row] : json.items()) {
            // An index into _files stays right while the vector grows; a pointer would not.
            const auto [first, isNew] = _fileOfRow.try_emplace(uid, _files.size() - 1);
            if (isNew) {
                _rows[uid] = row;
            } else {
                const Path other = _files[first->second].first.filename();
                _output.Wrong(file, lines.Of(uid), fmt::format("'{}' stands in {} already", uid, other.string()));
            }
        }
    }

    Output& _output;
    std::vector<std::pair<Path, base::JsonLines>> _files;
    std::map<std::string, size_t> _fileOfRow;
    base::Json _rows = base::Json::object();
};

using FilesOfTables = std::map<std::string, std::vector<Path>>;

// Errors are reported and the rows are returned all the same, so that one run tells the mistakes
// of the other tables too.
std::shared_ptr<void> Read(const ConfigTable& table, const Source& source) {
    auto rows = table.MakeRows();
    base::JsonReader reader;
    reader.Read(WithUids(source.Rows(), table), *table.rows, rows.get());
    for (const std::string& error : reader.Errors()) source.Wrong(PlaceOf(error), error);
    return rows;
}

// The hash is part of the file name, so changed content gets a new name. A table without rows has
// the hash "0" instead, but its bytes are published like the others.
void Publish(const ConfigTable& table, const void* rows, Zelk::ConfigsManifest& manifest, Output& output) {
    const std::string bytes = table.Write(rows), hash = table.rows->count(rows) ? Hash(bytes) : "0";
    output.Publish("Configs/" + Zelk::ConfigManifest::FileName(table.name, hash), bytes);
    manifest.Metadata.push_back({table.name, hash});
}

void ApplyRules(const Zelk::Config& config, const std::map<std::string, Source>& sources, Output& output) {
    for (const Zelk::Finding& finding : Zelk::TablesCheck::Run(config)) {
        const std::string table = Zelk::GetKey(*finding.row);
        // Findings about texts name no language, so they are looked up in the English source.
        const Source& source = sources.at(table == "FBTextConfig" ? TextsPrefix + "EN" : table);
        if (finding.kind == Zelk::Finding::Kind::Fault) {
            source.Wrong(finding.place, finding.text);
        } else if (finding.kind == Zelk::Finding::Kind::Asset) {
            // For an asset, the text of the finding is the name of what is used and namedAs is its
            // kind.
            const auto [file, line] = source.Find(finding.place);
            output.Uses(finding.namedAs, finding.text, file, line);
        }
    }
}

void CompileTables(const FilesOfTables& files, Output& output) {
    Zelk::ConfigsManifest manifest{Zelk::CurrentBundleVersion::GetVersion()};
    manifest.VersionCode = std::stoi(Zelk::CurrentBundleVersion::GetBuildCode());
    Zelk::Config config;
    std::map<std::string, Source> sources;
    // The sources are complete before the first table is made, because a language such as DE comes
    // before EN in the map and yet fills its gaps from it.
    for (const auto& [name, itsFiles] : files) sources.try_emplace(name, itsFiles, output);
    const auto english = sources.find(TextsPrefix + "EN");
    for (auto& [name, source] : sources) {
        // English does not fill itself, and without English the other languages stay as they are.
        if (name.starts_with(TextsPrefix) && english != sources.end() && name != english->first) {
            source.FillFrom(english->second, name.substr(TextsPrefix.size()));
        }
        // The name came from a table that Plan has found, so there is a value to dereference.
        const ConfigTable table = *Zelk::FindConfigTable(name);
        const auto rows = Read(table, source);
        Publish(table, rows.get(), manifest, output);
        // The Config gets the rows of each table so that the rules can look across them after the
        // loop.
        config.SetTable(table, rows, "");
    }
    if (!output.Mistakes().empty()) return;  // or else what could not be read would be missed as well
    ApplyRules(config, sources, output);

    // Tables that nobody has filled are there as well, only empty.
    for (const auto* tables : {&Zelk::ConfigTables(), &Zelk::LocalConfigTables()}) {
        for (const ConfigTable& table : *tables) {
            if (!files.contains(table.name)) Publish(table, table.MakeRows().get(), manifest, output);
        }
    }
    // The entries come from two passes, the filled tables and then the empty ones. Sorting makes
    // their order independent of which tables have files.
    std::ranges::sort(manifest.Metadata, {}, &Zelk::ConfigMetadata::Uid);
    output.Publish(std::string("Configs/") + Zelk::ConfigManifest::File,
                   Zelk::WriteFlat(base::TypeOf<Zelk::ConfigsManifest>(), &manifest));
}

}  // namespace

// The tables of the game, as the game loads them and as a server would send them. Rules look across tables, so all
// are made in one go.
class TableStep : public Step {
public:
    std::string Name() const override { return "tables"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        FilesOfTables files;
        Task task{"tables"};
        for (const Path& folder : {folders.content / "tables", folders.content / "texts"}) {
            for (const Path& file : FilesBelow(folder, ".json")) {
                const auto table = Zelk::FindConfigTable(TableOf(file, folder));
                if (!table) throw Mistake(file, 0, "the game has no such table");
                files[table->name].push_back(file);
                task.reads.push_back(file);
                // With the paths in the settings, a file added, removed or renamed changes them
                // even if no content differs.
                task.settings += file.string() + " ";
            }
        }
        if (files.empty()) return {};
        // The version and the build code end up in the manifest, so the result depends on them as
        // on the files.
        task.settings += Zelk::CurrentBundleVersion::GetVersion() + " " + Zelk::CurrentBundleVersion::GetBuildCode();
        // The files are captured by copy, since the task runs after Plan has returned.
        task.run = [files](Output& output) { CompileTables(files, output); };
        return {task};
    }
};

static const Register<TableStep> tables;

}  // namespace content
