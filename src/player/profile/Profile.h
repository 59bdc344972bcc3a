#pragma once

#include "player/profile/CachedProfile.h"

namespace Zelk {

// Who the player is to others. Every change is stored at once, and most make it dirty: the account then sends it to the
// backend at the next occasion.
class Profile : public base::Service, public IContextInitializable {
public:
    using Model = ProfileDataModel;

    void InitializeByContext(IContext& context) override { _stored = context.Resolve<CachedProfile>(); }

    // Every field; the much used and the derived ones follow.
    const Model& Data() const { return _stored->Data(); }
    const std::string& Uid() const { return Data().Uid; }  // opens the account: never into a log
    const std::string& Avatar() const { return Data().Avatar; }
    const std::string& DisplayName() const { return Data().DisplayName; }
    const std::string& Country() const { return Data().Country; }
    const std::string& LastUnlockedLocationId() const { return Data().LastUnlockedLocationId; }
    const std::string& HighestPassedLevelId() const { return Data().HighestPassedLevelId; }
    int Trophies() const { return Data().Trophies; }
    const std::string& Name() const { return DisplayName().empty() ? Data().Name : DisplayName(); }
    std::string Email() const;
    const RPC::TeamData* CurrentTeam() const;  // null without a team; good until the profile changes

    // profile.Set(&ProfileDataModel::Country, "DE"). A name or picture from a social network also becomes the shown
    // one, unless the player has chosen that.
    void Set(std::string Model::* field, const std::string& value);
    void Set(int Model::* field, int value);
    void Set(bool Model::* field, bool value);

    void ChangeDisplayName(const std::string& displayName) { ChangeNameAndAvatar(Avatar(), displayName); }
    void ChangeNameAndAvatar(std::string avatar, std::string displayName);
    void UpdateLevelAndLocation(const std::string& lastUnlockedLocationId, const std::string& highestPassedLevelId);
    void UpdateEmailAndPhoneNumber(const std::string& email, const std::string& phoneNumber);  // empty: as it was
    void UpdateAppleInfo(const std::string& id, const std::string& familyName, const std::string& givenName,
                         const std::string& email);
    void UpdateRaveInfo(const std::string& name, const std::string& avatar);
    void AddTrophyAndSetLevelPassed(const std::string& levelPassed);
    // Fewer than before are an error in the log, unless that is where the levels end.
    void SetTrophies(int trophies, int maxProgressionLevel);

    // For what the backend knows already: it leaves the profile as clean or dirty as it is.
    void TakeOver(const std::function<void(Model&)>& change) { _stored->Update(change); }
    void SetCurrentTeam(std::optional<RPC::TeamData> team);

    bool IsDirty() const { return _sentRevision != _revision; }
    // Which state a request carries, and that it has arrived. What changed meanwhile stays dirty.
    int Revision() const { return _revision; }
    void MarkSent(int revision) { _sentRevision = std::max(_sentRevision, revision); }
    void MarkUnsent() { _revision++; }

    // As the backend takes it; with another user id while the player changes to another account.
    base::Json Serialize(const std::string& userId = {}) const;
    std::string ToJson() const;

private:
    void Change(const std::function<void(Model&)>& change);

    base::Ref<CachedProfile> _stored;
    int _revision = 1, _sentRevision = 0;  // nobody knows whether the last run of the game sent all
};

}  // namespace Zelk
