#pragma once

#include "base/Json.h"
#include "player/database/TeamData.h"

namespace Zelk {

class ILocalizationManager;

// Reads the loosely typed objects of the game server's replies. What is missing or null is empty, 0 or false.
namespace ProfileUtils {

std::string GetConvertToString(const base::Json& data, const std::string& key);
bool IsStringValueNull(const base::Json& data, const std::string& key);  // also for the texts "null" and "None"
// These two throw BadData for a text that is no number. Halves go to the even neighbour.
double GetConvertToDouble(const base::Json& data, const std::string& key);
int GetConvertToInt(const base::Json& data, const std::string& key);
bool GetConvertToBool(const base::Json& data, const std::string& key);

}  // namespace ProfileUtils

// What the game knows of another player: a team mate, a stranger or a fake user.
class UserPublicProfile {
public:
    UserPublicProfile() = default;
    explicit UserPublicProfile(const RPC::TeamMemberData& member);
    // `deviceCountry` is for one who names none.
    static UserPublicProfile Deserialize(const base::Json& data, const std::string& deviceCountry);
    base::Json Serialize() const;
    std::string ToString() const;

    const std::string& Uid() const { return _uid; }
    const std::string& Avatar() const { return _avatar; }
    const std::string& FacebookAvatar() const { return _facebookAvatar; }
    const std::string& Name() const { return _name; }
    const std::string& DisplayName() const { return _displayName; }
    const std::string& Country() const { return _country; }
    const std::string& LastUnlockedLocationId() const { return _lastUnlockedLocationId; }
    const std::string& HighestPassedLevelId() const { return _highestPassedLevelId; }
    int LastActiveTimeStamp() const { return _lastActiveTimeStamp; }  // Unix seconds

    // Who they are makes the profile dirty whenever it is set, how far they are only when it changes.
    void SetUid(std::string uid) { Set(_uid, std::move(uid)); }
    void SetAvatar(std::string avatar) { Set(_avatar, std::move(avatar)); }
    void SetName(std::string name) { Set(_name, std::move(name)); }
    void SetDisplayName(std::string name) { Set(_displayName, std::move(name)); }
    void SetCountry(std::string country) { Set(_country, std::move(country)); }
    void SetLastUnlockedLocationId(std::string id) { Change(_lastUnlockedLocationId, std::move(id)); }
    void SetHighestPassedLevelId(std::string id) { Change(_highestPassedLevelId, std::move(id)); }
    void SetLastActiveTimeStamp(int seconds) { Change(_lastActiveTimeStamp, seconds); }
    // It also becomes the avatar of one who has none of their own.
    void SetFacebookAvatar(std::string avatar);
    bool IsDirty = false;

    std::string GetLastSeenStatusText(ILocalizationManager& localization) const;
    static const char* GetLocalizationKeyForLastActiveStatus(int64_t secondsSinceLastActive);

private:
    template <class T>
    void Set(T& field, T value) {
        field = std::move(value);
        IsDirty = true;
    }
    template <class T>
    void Change(T& field, T value) {
        if (field != value) Set(field, std::move(value));
    }

    std::string _uid, _avatar, _facebookAvatar, _name, _displayName, _country;
    std::string _lastUnlockedLocationId, _highestPassedLevelId;
    int _lastActiveTimeStamp = 0;
};

// Where another player waits for a match. Its keys are "region", "game_arena", "room_name" and "sent_time".
struct MatchInviteData {
    int Region = -1;
    std::string RoomName = {};
    int GameArena = -1;
    double SentTime = 0;

    bool IsValid() const { return Region != -1 && GameArena != -1 && !RoomName.empty(); }
    static MatchInviteData Deserialize(const base::Json& data);  // throws BadData if a key is missing
    base::Json Serialize() const;
    std::string ToString() const;
};

}  // namespace Zelk
