/*
 * Keeps a baseline in the preferences: the hash of one save's text and the belongings that went
 * with it. Remember and TakeUp set it, Note measures the player's present belongings against it,
 * and Forget withdraws it. A separate list of hashes holds the saves that still wait for an
 * answer.
 */
#include "player/SaveMemory.h"

#include "base/Json.h"
#include "base/Random.h"

#include <nlohmann/json.hpp>

#include <climits>

namespace Zelk {

void SaveMemory::Remember(std::string_view text, const Belongings& belongings) {
    _preferences.SetString(saveKey, base::Hash(text));
    _preferences.SetString(untouchedKey, base::Hash(text));
    NoteBelongings(belongings);
}

void SaveMemory::NoteBelongings(const Belongings& belongings) {
    _preferences.SetString(belongingsKey, base::ToJson(base::TypeOf<Belongings>(), &belongings).dump());
}

void SaveMemory::TakeUp(std::string_view text, const Belongings& belongings) {
    Remember(text, belongings);
    // Remember alone leaves the number of the last gain standing. It goes only here, where the
    // player continues from another device's save.
    _preferences.DeleteKey(lastGainKey);
}

// The hash under saveKey stays, but with these two gone Note takes neither branch, so the save
// counts as touched until the next Remember.
void SaveMemory::Forget() {
    _preferences.DeleteKey(belongingsKey);
    _preferences.DeleteKey(untouchedKey);
}

void SaveMemory::NoteUnanswered(std::string_view text) {
    constexpr size_t mostSaves = 50;
    const std::string hash = base::Hash(text);
    std::string hashes = _preferences.GetString(unansweredKey);
    if (hashes.find(hash) != std::string::npos) return;
    hashes += hash;
    // The hashes stand end to end, oldest first, so cutting by length needs them equally long.
    // With 32 characters each, the 51st makes 1632, more than 1600, and the first 32 go.
    if (hashes.size() > mostSaves * hash.size()) hashes.erase(0, hash.size());
    _preferences.SetString(unansweredKey, hashes);
}

void SaveMemory::NoteAnswered(std::string_view text) {
    const std::string hash = base::Hash(text);
    std::string hashes = _preferences.GetString(unansweredKey);
    const size_t place = hashes.find(hash);
    if (place != std::string::npos) _preferences.SetString(unansweredKey, hashes.erase(place, hash.size()));
}

// The comparison is made afresh each time. A player who no longer has more than the baseline gets
// the hash back from saveKey, while lastGainKey keeps its number.
void SaveMemory::Note(const Belongings& belongings, int saves) {
    bool isUntouched = IsUntouched();
    if (_preferences.HasKey(belongingsKey)) {
        Belongings known;
        base::FromJson(base::ParseJson(_preferences.GetString(belongingsKey)), known);
        isUntouched = !HasMore(belongings, known);
        if (!isUntouched) _preferences.SetInt(lastGainKey, saves);
    } else if (isUntouched) {
        NoteBelongings(belongings);  // an earlier version has not
    }
    _preferences.SetString(untouchedKey, isUntouched ? _preferences.GetString(saveKey) : "");
}

int SaveMemory::Device() {
    if (!_preferences.HasKey(deviceKey)) _preferences.SetInt(deviceKey, base::Random().Range(1, INT_MAX));
    return int(_preferences.GetInt(deviceKey));
}

void SaveMemory::NoteLostDeeds() {
    _preferences.SetInt(lostKey, 1);
    _preferences.Save();
}

void SaveMemory::ForgetLostDeeds() {
    _preferences.DeleteKey(lostKey);
    _preferences.Save();
}

}  // namespace Zelk
