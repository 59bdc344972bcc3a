/*
 * Finds the rows of a game table by laying three sources over each other: a shipped file named
 * through the manifest, a published copy that takes its place, and the operator's patches, applied
 * last. Callers enter through Of, which ends former bundle tables before it compares the
 * operator's changes, so that a deletion already counts in the comparison. Rows once read stay
 * cached until those changes differ.
 */
#include "server/tables/GameTables.h"

#include "base/File.h"
#include "base/Hash.h"
#include "config/ConfigManifest.h"

namespace Zelk::server {

GameTables::GameTables(Call& call)
    : _db(call.db), _folder(call.Options().dataFolder / "Configs"), _ownBundles(NameOfBundles(call)) {
    const auto bytes = base::ReadFile(_folder / ConfigManifest::File);
    // Without a manifest no table has a shipped hash, and GetHash gives an empty string for
    // whatever is not published.
    if (!bytes) return;
    ConfigsManifest manifest;
    ReadFlat(*bytes, base::TypeOf<ConfigsManifest>(), &manifest);
    for (const ConfigMetadata& table : manifest.Metadata) _shippedHashes[table.Uid] = table.Hash;
}

std::string GameTables::NameOfBundles(const Call& call) {
    return base::Hash(base::ReadFile(call.Options().dataFolder / "remote/tables/BundleInfoConfig.json").value_or(""));
}

const IConfig& GameTables::Of(Call& call) {
    auto& tables = call.Kept<GameTables>();
    tables.EndFormerBundles(call.now);
    tables.FollowOperator();
    return tables;
}

ConfigTable GameTables::Named(const std::string& name) {
    for (const char* prefix : {"", "FB"}) {
        // The exact name goes first: BundleInfoConfig is tried as it stands, then as
        // FBBundleInfoConfig.
        if (const auto table = FindConfigTable(prefix + name)) return *table;
    }
    throw base::BadData("the game has no table " + name);
}

// A call that is refused takes it back, so only a later one can tell that it is done.
void GameTables::EndFormerBundles(base::Moment now) {
    if (_ownBundles.empty()) return;
    if (_db.Run("DELETE FROM published_tables WHERE name IN (SELECT name FROM tables_of_bundles) AND bundles != ?",
                _ownBundles)) {
        _bundlesEnded = now;
    } else if (now != _bundlesEnded) {
        // A call at another moment has found nothing left to delete, so the deletion has lasted
        // and the query can be spared from now on.
        _ownBundles.clear();
    }
}

// The operator's commands may come from another process, so only the database can tell.
void GameTables::FollowOperator() {
    std::string changes;
    for (const Row& row : _db.Rows("SELECT name, hash FROM published_tables")) changes += row.Text(0) + row.Text(1);
    ConfigOverrides::Patches patches;
    for (const Row& row : _db.Rows("SELECT name, value FROM global_properties")) {
        changes += row.Text(0) + (patches[row.Text(0)] = row.Text(1));
    }
    if (changes == _changes) return;
    _changes = std::move(changes);
    _overrides.Set(ConfigOverrides::Source::Backend, std::move(patches));
    // The cached rows have the former patches in them. Whoever still holds a pointer to some keeps
    // them alive.
    _read.clear();
}

std::string GameTables::GetHash(std::string_view table) const {
    if (auto published = _db.First("SELECT hash FROM published_tables WHERE name = ?", table))
        return published->Text(0);
    const std::string* shipped = _shippedHashes.Find(table);
    return shipped ? *shipped : std::string();
}

std::shared_ptr<const void> GameTables::Find(const std::type_info& row, std::string_view name) const {
    const std::string table = name.empty() ? NameOf(row) : std::string(name);
    // An unknown name is cached too, as a null pointer, hence the test with contains.
    if (!_read.contains(table)) _read.insert_or_assign(table, Read(table));
    return _read.at(table);
}

std::shared_ptr<const void> GameTables::Read(const std::string& name) const {
    const auto table = FindConfigTable(name);
    if (!table) return nullptr;
    const auto published = _db.First("SELECT data FROM published_tables WHERE name = ?", name);
    // With neither a published copy nor a file, the patches are laid over an empty table.
    const auto bytes =
        published ? published->Text(0) : base::ReadFile(_folder / ConfigManifest::FileName(name, GetHash(name)));
    return _overrides.Apply(*table, bytes ? table->Read(*bytes) : table->MakeRows());
}

}  // namespace Zelk::server
