#pragma once

#include "core/context/IContext.h"
#include "player/database/DataModels.h"
#include "player/database/DbManager.h"

namespace Zelk {

// The player's public profile as this device last knew it, so that there is one before any server answers.
class CachedProfile : public base::Service, public IContextInitializable {
public:
    // Older games kept the profile in a file of its own in this folder.
    explicit CachedProfile(const std::filesystem::path& folder) : _legacyFile(folder / "facebook.json") {}
    // Loads it, or makes one for the user of this device.
    void InitializeByContext(IContext& context) override;

    // The stored record: it follows DbManager::UpdateData<ProfileDataModel>. Still there after the player was reset, or
    // when the database cannot be used.
    const ProfileDataModel& Data() const { return *_data; }

private:
    ProfileDataModel MakeFirst(const std::string& userId) const;
    void Drop() { _database->DropAllCollections<ProfileDataModel>(); }

    std::filesystem::path _legacyFile;
    base::Ref<DbManager> _database;
    std::shared_ptr<const ProfileDataModel> _data = std::make_shared<ProfileDataModel>();
};

}  // namespace Zelk
