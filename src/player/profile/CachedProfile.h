#pragma once

#include "core/context/IContext.h"
#include "player/database/DataModels.h"

#include <functional>

namespace Zelk {

class DbManager;

// The player's public profile as this device last knew it, so that there is one before any server answers.
class CachedProfile : public base::Service, public IContextInitializable {
public:
    // Older games kept the profile in a file of its own in this folder.
    explicit CachedProfile(const std::filesystem::path& folder) : _legacyFile(folder / "facebook.json") {}
    // Loads it, or makes one for the user of this device.
    void InitializeByContext(IContext& context) override;

    // Still there after the player was reset, or when the database cannot be used.
    const ProfileDataModel& Data() const { return _data; }
    // False if the change left all as it was.
    bool Update(const std::function<void(ProfileDataModel&)>& change);
    // From the disk. This run goes on with Data(), and stores no change of it.
    void Drop();

private:
    ProfileDataModel MakeFirst(const std::string& userId) const;

    std::filesystem::path _legacyFile;
    base::Ref<DbManager> _database;
    ProfileDataModel _data;
    bool _isStored = false;
};

}  // namespace Zelk
