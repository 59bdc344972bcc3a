/*
 * Decodes any bytes into a player's save and encodes whatever came of them, starting from a player
 * that went through Fill.
 */
#include "Tables.h"

#include "base/Record.h"
#include "player/schema/PBPlayer.h"

using Zelk::PBGame::PBPlayer;

std::vector<std::string> fuzz::Seeds() {
    PBPlayer player;
    Fill(base::TypeOf<PBPlayer>(), &player);
    return {base::Encode(player)};
}

void fuzz::Feed(std::string_view bytes) {
    PBPlayer player;
    base::Decode(bytes, player);
    base::Encode(player);
}
