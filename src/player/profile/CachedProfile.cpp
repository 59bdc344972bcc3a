/*
 * Holds the profile in memory and mirrors it to the database. At the start it comes from the
 * stored record, else from the older JSON file, else it is made from the user id alone. Later
 * changes go through Update, which alters the copy in memory first and then the record.
 */
#include "player/profile/CachedProfile.h"

#include "base/File.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "core/device/ResetPlayer.h"
#include "core/log/BDebug.h"
#include "player/database/DbManager.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(CachedProfile).After("DbManager").MadeBy([](IContext& game) {
    return std::make_shared<CachedProfile>(game.Resolve<GameFacts>()->writableFolder);
});

void CachedProfile::InitializeByContext(IContext& context) {
    _database = context.Resolve<DbManager>();
    if (auto reset = context.Find<ResetPlayer>()) reset->DeleteLocalData.Add(this, &CachedProfile::Drop);

    auto stored = _database->LoadData<ProfileDataModel>();
    _data = stored ? *stored : MakeFirst(context.Resolve<MultiDevice>()->GetUserId());
    if (!stored) _database->SaveData(_data);
    // A failed save is only logged, so loading again tells whether there is a record to update.
    _isStored = bool(_database->LoadData<ProfileDataModel>());
    std::error_code ignored;
    if (_isStored) std::filesystem::remove(_legacyFile, ignored);  // otherwise it is still needed
}

bool CachedProfile::Update(const std::function<void(ProfileDataModel&)>& change) {
    const std::string before = base::Encode(_data);
    change(_data);
    // Compared in encoded form, so setting a field to the value it has counts as no change and
    // writes nothing.
    if (base::Encode(_data) == before) return false;
    if (_isStored) _database->UpdateData<ProfileDataModel>([this](ProfileDataModel& stored) { stored = _data; });
    return true;
}

void CachedProfile::Drop() {
    // Comes first, so that it holds even if the deletion throws.
    _isStored = false;
    _database->DropAllCollections<ProfileDataModel>();
}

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
