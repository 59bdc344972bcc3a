/*
 * Reads and writes one described record as a JSON file below the writable folder. Read settles the
 * path that Write uses, so a record must be loaded before it is saved.
 */
#include "services/platform/PlatformRecord.h"

#include "base/File.h"
#include "base/JsonOrNull.h"
#include "base/Log.h"
#include "core/device/GameFacts.h"

#include <nlohmann/json.hpp>

namespace Zelk {

bool PlatformFile::Read(const IContext& context, const std::string& name, const base::Type& type, void* record) {
    _file = context.Resolve<GameFacts>()->writableFolder / "platform" / (name + ".json");
    const auto text = base::ReadFile(_file);
    if (!text) return false;
    const auto json = base::ParseJsonOrNull(*text);
    base::JsonReader reader;
    // Errors may leave the record partly filled; the false below makes Load reset it.
    if (json.is_object()) reader.Read(json, type, record);
    if (json.is_object() && reader.Errors().empty()) return true;
    // Without the reader's own words, which may quote an id.
    base::LogWarning("{} is damaged and begins anew", _file.string());
    return false;
}

bool PlatformFile::Write(const base::Type& type, const void* record) const {
    try {
        // The replace handler swaps invalid UTF-8 for a substitute character, where the strict one
        // would throw.
        base::WriteFile(_file, base::ToJson(type, record).dump(2, ' ', false, base::Json::error_handler_t::replace));
        return true;
    } catch (const base::Unavailable& error) {
        base::LogError("{} is not saved: {}", _file.string(), error.what());
        return false;
    }
}

}  // namespace Zelk
