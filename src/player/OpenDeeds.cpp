/*
 * Keeps numbers under a kind and a subject in a table inside the player's record. Changes go
 * straight into that record, so the record must outlive this object, and its
 * GameEventPersistentState must be set.
 */
#include "player/OpenDeeds.h"

#include "base/Random.h"
#include "player/schema/PBPlayer.h"

#include <climits>

namespace Zelk {

// The colon ends the kind, so asking for "vip" does not also find "vip_order:gold".
static std::string NameOf(const std::string& kind, const std::string& subject) { return kind + ":" + subject; }

OpenDeeds::OpenDeeds(PBGame::PBPlayer& player) : _numbers(player.GameEventPersistentState->ValuesTable) {}

void OpenDeeds::Note(const std::string& kind, const std::string& subject, int number) {
    _numbers[NameOf(kind, subject)] = number;
}

// Not the game's shared generator: a seed gives the same game whatever the player orders.
int OpenDeeds::Ask(const std::string& kind, const std::string& subject) {
    const int* known = _numbers.Find(NameOf(kind, subject));
    if (!known) Note(kind, subject, base::Random().Range(1, INT_MAX));
    // The pointer is still null after a new number was noted, so that number is looked up again.
    return known ? *known : _numbers[NameOf(kind, subject)];
}

base::OrderedMap<std::string, int> OpenDeeds::Of(const std::string& kind) const {
    const std::string start = NameOf(kind, "");
    base::OrderedMap<std::string, int> deeds;
    for (const auto& [name, number] : _numbers) {
        if (name.starts_with(start)) deeds[name.substr(start.size())] = number;
    }
    return deeds;
}

bool OpenDeeds::Close(const std::string& kind, const std::string& subject) {
    return _numbers.erase(NameOf(kind, subject)) > 0;
}

base::OrderedMap<std::string, int> OpenDeeds::Take(const std::string& kind) {
    auto deeds = Of(kind);
    // Of returns a copy, so closing entries doesn't disturb this loop.
    for (const auto& [subject, number] : deeds) Close(kind, subject);
    return deeds;
}

}  // namespace Zelk
