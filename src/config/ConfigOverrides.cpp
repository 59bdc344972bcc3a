#include "config/ConfigOverrides.h"

#include "base/Json.h"
#include "base/Record.h"
#include "core/BDebug.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// Some senders wrap the object in a text once more.
base::Json Unwrapped(const base::Json& json) {
    return json.is_string() ? base::ParseJson(json.get_ref<const std::string&>()) : json;
}

class Patch {
public:
    Patch(const ConfigTable& table, const void* rows) : _table(table), _rows(table.MakeRows()) {
        table.rows->Each(rows, [&](const void* key, const void* row) {
            base::Value copy(*table.rows->element);
            table.rows->element->copy(copy.At(), row);
            Insert(*static_cast<const std::string*>(key), copy);
        });
    }

    void Apply(const std::string& uid, const base::Json& changes) {
        const base::Type& row = _table.Row();
        base::Value made(*_table.rows->element);
        void* object = _table.rows->element->make(made.At());
        if (const void* old = Find(uid)) base::Decode(base::Encode(row, old), row, object);

        base::Json known = {{"Uid", uid}};
        for (const auto& [name, value] : changes.items()) {
            // A newer game may know fields that this one does not.
            if (row.described().Find(name)) known[name] = value;
        }
        base::JsonReader reader;
        reader.Read(known, row, object);
        base::ThrowIfAny(reader.Errors());
        Insert(uid, made);
    }

    std::shared_ptr<const void> Rows() const { return _rows; }

private:
    void Insert(std::string uid, const base::Value& row) { _table.rows->insert(_rows.get(), &uid, row.At()); }

    const void* Find(const std::string& uid) const {
        const void* found = nullptr;
        _table.rows->Each(_rows.get(), [&](const void* key, const void* row) {
            if (*static_cast<const std::string*>(key) == uid) found = _table.rows->element->get(row);
        });
        return found;
    }

    const ConfigTable& _table;
    std::shared_ptr<void> _rows;
};

}  // namespace

std::shared_ptr<const void> ConfigOverrides::Apply(const ConfigTable& table, std::shared_ptr<const void> rows) const {
    std::optional<Patch> patched;
    for (const Patches& patches : _patches) {
        const std::string* text = patches.Find(table.name);
        if (!text && table.name.starts_with("FB")) text = patches.Find(table.name.substr(2));
        if (!text || text->find_first_not_of(" \t\r\n") == std::string::npos) continue;
        try {
            base::Json changes = base::ParseJson(*text);
            if (!changes.is_object()) continue;
            if (!patched) patched.emplace(table, rows.get());
            for (const auto& [uid, change] : changes.items()) patched->Apply(uid, Unwrapped(change));
        } catch (const std::exception& error) {
            BDebug::LogError(LogCat::Config, "Error while overriding config. name={} error={}", table.name,
                             error.what());
        }
    }
    return patched ? patched->Rows() : rows;
}

}  // namespace Zelk
