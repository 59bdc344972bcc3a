#pragma once

#include "core/device/Preferences.h"

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}

// Leaves of a save only what is the player's doing: takes away all that each start changes, and each minute.
void ForgetWhatPassesByItself(PBGame::PBPlayer& player);
// Of what that leaves. `save` is as in Game.bin. It takes a while, on any thread.
std::string DigestOfDeeds(std::string_view save);

// Which save this device has last sent to the server or taken from there. As long as the player does nothing here
// since, another device may go on without this one competing with it. It is kept beside the save, not in it.
class SaveMemory {
public:
    explicit SaveMemory(Preferences& preferences) : _preferences(preferences) {}

    // `text` is how the save travels: by its hash the server knows it again.
    void Remember(std::string_view text, const std::string& deeds);
    // False if the player has done something since. To be told of the device's save before each question about it.
    bool Compare(const std::string& deeds);
    // The server has refused what was remembered, so nobody else has it.
    void Forget();
    // No answer has come to this one. It may still be on its way, and arrive after later ones.
    void NoteUnanswered(std::string_view text);
    // The server's save is such a latecomer, and no other device's. True once for each.
    bool IsLatecomer(std::string_view text);
    // This device has what no other has, at the last comparison.
    bool HasOwnDeeds() const { return _preferences.HasKey(saveKey) && UntouchedSave().empty(); }
    // What the server is told then; empty if he has.
    std::string UntouchedSave() const { return _preferences.GetString(untouchedKey); }

    // Another device's save has taken the place of such deeds, and the player has not read of it yet.
    bool HasLostDeeds() const { return _preferences.HasKey(lostKey); }
    void NoteLostDeeds();
    void ForgetLostDeeds();

private:
    static constexpr const char *saveKey = "Save/Last", *deedsKey = "Save/Deeds", *untouchedKey = "Save/Untouched",
                                *unansweredKey = "Save/Unanswered", *lostKey = "Save/LostDeeds";

    Preferences& _preferences;
};

}  // namespace Zelk
