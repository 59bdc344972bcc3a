/*
 * Keeps the patches of each source as JSON text by table name and lays them over rows on demand.
 * Apply never alters the rows it is given: at the first real change it builds a PatchedTable that
 * shares the old rows, and replaces only those that a patch names. Without such a change it
 * returns the same pointer, which callers can compare to see that nothing happened. Check runs a
 * patch through the same reader more strictly, without a table to change.
 */
#include "config/ConfigOverrides.h"

#include "base/Json.h"
#include "core/log/BDebug.h"

#include <nlohmann/json.hpp>

#include <cmath>

namespace Zelk {

namespace {

using base::Json;
using base::Kind;

// Bytes that are not UTF-8 are replaced, where the default of the library would be to throw.
std::string TextOf(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

// Senders may leave out the "FB" of a table's name.
bool Names(std::string_view name, const ConfigTable& table) {
    return name == table.name || (table.name.starts_with("FB") && name == std::string_view(table.name).substr(2));
}

// Patches are written by other programs, for several versions of the game, and after the schemas as they stand.
class PatchReader : public base::JsonReader {
public:
    explicit PatchReader(bool refusesUnknown = false) : _refusesUnknown(refusesUnknown) {}

private:
    // Returning true means that the value is dealt with here; false leaves it to the ordinary
    // reading.
    bool ReadSpecial(const Json& json, const base::Type& type, void* value) override {
        if (json.is_null() && type.kind == Kind::String) {
            static_cast<std::string*>(value)->clear();
        } else if (json.is_null() && type.clear) {
            // A null empties a value of a type that can be cleared, and does not leave the old
            // content standing.
            type.clear(value);
        } else if (json.is_number_float() && type.kind == Kind::Integer && IsWhole(json.get<double>())) {
            // Some JSON writers send 3 as 3.0. It is read again as an integer, so it meets the
            // same checks as any other; 3.5 is not converted here.
            Read(json.get<int64_t>(), type, value);
        } else if (json.is_object() && type.kind == Kind::Class) {
            ReadKnownFields(json, type.described(), value);
        } else if (json.is_array() && type.kind == Kind::Map) {
            ReadPairs(json, type, value);
        } else if (json.is_object() && json.size() == 1 && type.kind == Kind::List && json.front().is_array()) {
            Read(json.front(), type, value);  // a list inside a list: {"Group": […]}
        } else {
            return false;
        }
        return true;
    }

    // Below this limit a double holds whole numbers exactly and they fit in 64 bits. NaN and
    // infinity fail the first comparison.
    static bool IsWhole(double number) { return std::abs(number) < 1e15 && number == std::trunc(number); }

    void ReadKnownFields(const Json& json, const base::Class& type, void* object) {
        Json known = Json::object();
        for (const auto& [name, item] : json.items()) {
            // When a patch is applied, fields that this build does not know are dropped, so the
            // rest of the row still counts. Check keeps them, so that ReadFields gets to see them.
            if (_refusesUnknown || type.Find(name)) known[name] = item;
        }
        ReadFields(known, type, object);
    }

    // [{"Key": "Red", "Value": 3}]
    void ReadPairs(const Json& json, const base::Type& type, void* map) {
        // The pairs replace the whole map: if it held Red and Blue and only Red is sent, Blue is
        // gone.
        type.clear(map);
        for (const Json& pair : json) {
            if (!pair.is_object()) return Fail("needs pairs of a Key and a Value");
            base::Value key(*type.key), value(*type.element);
            // A pair without a Key or a Value keeps what its new base::Value began with.
            if (pair.contains("Key")) Read(pair["Key"], *type.key, key.At());
            if (pair.contains("Value")) Read(pair["Value"], *type.element, value.At());
            type.insert(map, key.At(), value.At());
        }
    }

    const bool _refusesUnknown;
};

// A table while it is being changed. It begins with the very rows of the one before.
class PatchedTable {
public:
    PatchedTable(const ConfigTable& table, const void* rows) : _table(table), _rows(table.MakeRows()) {
        table.rows->Each(rows, [&](const void* uid, const void* row) {
            base::Value shared(*table.rows->element);
            // Copies the pointer and not the row, so a table of 500 rows with one patched gets one
            // new row object.
            table.rows->element->copy(shared.At(), row);
            Insert(*static_cast<const std::string*>(uid), shared);
        });
    }

    void Change(const std::string& uid, const Json& changes) {
        if (!changes.is_object()) throw base::BadData(uid + ": needs an object");
        base::Value row(*_table.rows->element);
        // The change goes into a new object. The old one may be in the hands of somebody who holds
        // the earlier ConfigDict, and must stay as it is.
        void* object = _table.rows->element->make(row.At());
        const void* const* old = _objects.Find(uid);
        PatchReader reader;
        // First the old row is read in, then the changes over it, so fields that the patch does
        // not name keep their values. An unknown uid begins as a row with nothing but its Uid and
        // is added to the table.
        reader.Read(old ? base::ToJson(_table.Row(), *old) : Json{{"Uid", uid}}, _table.Row(), object);
        reader.Read(changes, _table.Row(), object);
        // Thrown before Insert, so a row with a mistake stays as it was.
        base::ThrowIfAny(reader.Errors());
        Insert(uid, row);
    }

    std::shared_ptr<const void> Rows() const { return _rows; }

private:
    void Insert(std::string uid, const base::Value& row) {
        // Both maps are written here together. Thus the bare pointer belongs to the row that _rows
        // now holds, and a second patch of the same uid builds on the first.
        _objects[uid] = _table.rows->element->get(row.At());
        _table.rows->insert(_rows.get(), &uid, row.At());
    }

    // Only a reference: the table must outlive this object, as it does within Apply.
    const ConfigTable& _table;
    std::shared_ptr<void> _rows;
    base::OrderedMap<std::string, const void*> _objects;
};

// Some senders wrap the object in a text once more.
Json Unwrapped(const Json& change) {
    return change.is_string() ? base::ParseJson(change.get_ref<const std::string&>()) : change;
}

void ApplyPatch(const std::string& text, const ConfigTable& table, const void* rows,
                std::optional<PatchedTable>& patched) {
    // A blank text means no patch, and would be an error to the parser.
    if (text.find_first_not_of(" \t\r\n") == std::string::npos) return;
    const Json changes = base::ParseJson(text);
    if (!changes.is_object() || changes.empty()) return;
    // Created as late as this because its mere existence makes Apply return new rows. An empty
    // object must therefore not get here.
    if (!patched) patched.emplace(table, rows);
    for (const auto& [uid, change] : changes.items()) {
        // If one row throws, those changed before it stay changed and the rest of this patch is
        // skipped; Apply logs it and goes on to the next patch.
        patched->Change(uid, Unwrapped(change));
    }
}

}  // namespace

bool ConfigOverrides::Set(Source source, Patches patches) {
    if (patches == _patches[size_t(source)]) return false;
    for (const auto& [name, text] : patches) {
        // Either spelling will do. An unknown name is only logged and is still stored with the
        // others.
        if (FindConfigTable(name) || FindConfigTable("FB" + name)) continue;
        BDebug::LogError(LogCat::Config, "Config Type was not found. class={}",
                         name.substr(name.starts_with("FB") ? 2 : 0));
    }
    // Replaces all that this source had set, so tables that it names no longer lose their patches.
    _patches[size_t(source)] = std::move(patches);
    return true;
}

std::shared_ptr<const void> ConfigOverrides::Apply(const ConfigTable& table, std::shared_ptr<const void> rows) const {
    std::optional<PatchedTable> patched;
    // Sources are applied in the order of their enum values, so where two set the same field the
    // later one wins.
    for (const Patches& patches : _patches) {
        for (const auto& [name, text] : patches) {
            if (!Names(name, table)) continue;
            if (!rows) {
                BDebug::LogError(LogCat::Config, "Config instance was not found. configName={} type={} typeT=", name,
                                 table.Row().described().Name());
                continue;
            }
            try {
                ApplyPatch(text, table, rows.get(), patched);
            } catch (const std::exception& error) {
                BDebug::LogError(LogCat::Config, "Error while overriding config. name={} error={}", name, error.what());
            }
        }
    }
    return patched ? patched->Rows() : rows;
}

void ConfigOverrides::Check(const ConfigTable& table, std::string_view patch) {
    const Json changes = base::ParseJson(patch);
    if (!changes.is_object()) throw base::BadData("the rows must stand under their uids");
    PatchReader reader(true);
    for (const auto& [uid, change] : changes.items()) {
        const Json fields = Unwrapped(change);
        if (!fields.is_object()) throw base::BadData(uid + ": needs an object");
        base::Value row(*table.rows->element);
        // Each row is read into a new, empty object, so only the fields in the patch are judged.
        // The reader gathers its errors over all rows, and they are thrown together at the end.
        reader.Read(fields, table.Row(), table.rows->element->make(row.At()));
    }
    base::ThrowIfAny(reader.Errors());
}

ConfigOverrides::Patches ConfigOverrides::FromText(std::string_view text) {
    const Json json = base::ParseJson(text);
    if (!json.is_object()) throw base::BadData("needs an object");
    Patches patches;
    for (const auto& [name, patch] : json.items()) {
        // A patch may stand there as a text or as plain JSON; both end up as text, which is parsed
        // only when it is applied.
        patches[name] = patch.is_string() ? patch.get<std::string>() : TextOf(patch);
    }
    return patches;
}

std::string ConfigOverrides::ToText(const Patches& patches) {
    // Writes each patch as a JSON string, a form that FromText takes back unchanged.
    return TextOf(base::ToJson(base::TypeOf<Patches>(), &patches));
}

}  // namespace Zelk
