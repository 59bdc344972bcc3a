#pragma once

#include "base/Hash.h"
#include "core/device/Preferences.h"
#include "player/Ownership.h"

namespace Zelk {

// Which save this device has last sent to the server or taken from there. As long as the player wins nothing here
// since, another device may go on without this one competing with it. It is kept beside the save, not in it.
class SaveMemory {
public:
    explicit SaveMemory(Preferences& preferences) : _preferences(preferences) {}

    // `text` is how the save travels: by its hash the server knows it again.
    void Remember(std::string_view text, const Belongings& belongings);
    // What the player has now, and the number of this device's save with it: before anybody asks or the server is told.
    void Note(const Belongings& belongings, int saves);
    // The server has refused what was remembered, so nobody else has it.
    void Forget();
    // No answer has come to this one yet. It may still be on its way, and arrive after later ones.
    void NoteUnanswered(std::string_view text);
    void NoteAnswered(std::string_view text);
    // The server's save is such a latecomer, and no other device's.
    bool IsLatecomer(std::string_view text) const {
        return _preferences.GetString(unansweredKey).find(base::Hash(text)) != std::string::npos;
    }
    // He has no more than in the save that was remembered. The server is told which one that is.
    bool IsUntouched() const { return !UntouchedSave().empty(); }
    std::string UntouchedSave() const { return _preferences.GetString(untouchedKey); }  // else empty

    // The same as long as the preferences are there. Two that are tried out on one machine differ.
    int Device();
    // This device goes on from another one's save.
    void TakeUp(std::string_view text, const Belongings& belongings);
    // What the player has won here, a save lacks that knows only so many of this device's.
    bool HasMoreThanAfter(int saves) const { return saves < _preferences.GetInt(lastGainKey); }
    // Such a save has taken the place of this one's, and the player has not read of it yet.
    bool HasLostDeeds() const { return _preferences.HasKey(lostKey); }
    void NoteLostDeeds();
    void ForgetLostDeeds();

private:
    void NoteBelongings(const Belongings& belongings);

    static constexpr const char *saveKey = "Save/Last", *belongingsKey = "Save/Belongings",
                                *untouchedKey = "Save/Untouched", *unansweredKey = "Save/Unanswered",
                                *lastGainKey = "Save/LastGain", *lostKey = "Save/LostDeeds", *deviceKey = "Save/Device";

    Preferences& _preferences;
};

}  // namespace Zelk
