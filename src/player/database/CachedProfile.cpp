/*
 * Provides a profile from the start: the database's record, or else one made from the old file or
 * from the user id alone. A new one is saved and read back, and the old file is deleted only once
 * the database has delivered a record.
 */
#include "player/database/CachedProfile.h"

#include "base/File.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "core/device/ResetPlayer.h"
#include "core/log/BDebug.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(CachedProfile).After("DbManager").MadeBy([](IContext& game) {
    return std::make_shared<CachedProfile>(game.Resolve<GameFacts>()->writableFolder);
});

void CachedProfile::InitializeByContext(IContext& context) {
    _database = context.Resolve<DbManager>();
    // Drop empties the database only; _data keeps pointing to the record, so Data() stays valid
    // after a reset.
    if (auto reset = context.Find<ResetPlayer>()) reset->DeleteLocalData.Add(this, &CachedProfile::Drop);

    auto stored = _database->LoadData<ProfileDataModel>();
    if (!stored) {
        _data = std::make_shared<ProfileDataModel>(MakeFirst(context.Resolve<MultiDevice>()->GetUserId()));
        _database->SaveData(*_data);
        // Reading it back shows whether saving worked. If not, _data keeps the profile just made.
        stored = _database->LoadData<ProfileDataModel>();
    }
    if (!stored) return;  // the old file is still needed
    _data = stored;
    std::error_code ignored;
    std::filesystem::remove(_legacyFile, ignored);
}

// A user id in the file wins over the given one. A text that parses but is no object also ends in
// the catch, since SetData throws BadData for it.
ProfileDataModel CachedProfile::MakeFirst(const std::string& userId) const {
    if (auto text = base::ReadFile(_legacyFile)) {
        try {
            ProfileDataModel profile(base::ParseJson(*text));
            if (profile.Uid.empty()) profile.Uid = userId;
            return profile;
        } catch (const base::BadData&) {
            // Neither the text nor the parser's quote of it: it holds the user id and addresses.
            BDebug::LogError(LogCat::Profile, "Failed to deserialize offline profile: {}",
                             _legacyFile.filename().string());
        }
    }
    return ProfileDataModel(userId, "");
}

}  // namespace Zelk
