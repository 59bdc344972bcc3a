#pragma once

#include "base/OrderedMap.h"
#include "base/Registry.h"

#include <string>

// Runs once the player is ready and a server has let him in, and again after each later sign-in:
//     static void SettleOrders(IContext& context) { … }
//     SETTLES_DEEDS(SettleOrders);
#define SETTLES_DEEDS(Function) REGISTER(::Zelk::DeedSettler, #Function, {Function})

namespace Zelk {

class IContext;
namespace PBGame {
struct PBPlayer;
}

struct DeedSettler {
    void (*settle)(IContext& context);
};

// What the player has begun and what is still open: an order that no server has answered, boosters on a board without a
// move. It is noted in the save that has the first half, before anybody is asked, and goes with the save that has the
// outcome. What the next start still finds, it settles.
//
//     const int number = OpenDeeds(player).Ask("vip_order", productUid);  // by which the server knows a repeat
//     co_await playerManager->ForceSave();
//
// Make one where it is needed and keep none: the player's record may be replaced. Nothing here saves.
class OpenDeeds {
public:
    explicit OpenDeeds(PBGame::PBPlayer& player);

    void Note(const std::string& kind, const std::string& subject, int number);
    // A question to a server: a new number, or that of an earlier try.
    int Ask(const std::string& kind, const std::string& subject);
    // The numbers by their subjects.
    base::OrderedMap<std::string, int> Of(const std::string& kind) const;
    // False if there was none.
    bool Close(const std::string& kind, const std::string& subject);
    // All of that kind, as Of gives them.
    base::OrderedMap<std::string, int> Take(const std::string& kind);

private:
    base::OrderedMap<std::string, int>& _numbers;  // those that the save keeps by name
};

}  // namespace Zelk
