/*
 * Gives developers shortcuts past normal play: passing levels, jumping to one typed as text, and
 * granting rewards. FindLevel turns the text into a Target, which StartLevel then plays;
 * PassLevels and Give stand alone.
 */
#include "level/debug/LevelCheats.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "config/tables/Levels.h"
#include "level/LevelStarter.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"

#include <algorithm>

namespace Zelk::LevelCheats {

void PassLevels(Location& location, int count) {
    const auto states = location.GetLevelStates();
    // A count above the number of states stops at the last one; zero or less changes nothing.
    for (int i = 0; i < std::min(count, int(states.size())); i++) location.SetLevelStateStage(*states[size_t(i)], 1);
}

Target FindLevel(IContext& context, Location& location, std::string text) {
    std::erase(text, ' ');
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    if (text.empty()) throw base::BadData("Empty level field");

    Target target;
    if (const size_t colon = text.find(':'); colon != text.npos) {
        const std::string stage = text.substr(colon + 1);
        const auto number = base::ToNumber(stage);
        if (!number) base::LogError("Couldn't parse stage index: {}", stage);
        // Stages are typed from 1 but kept from 0: "level12:2" gives 1, and "level12:9" is cut to
        // 2. An unreadable stage is logged and becomes the first.
        target.stage = std::clamp(number.value_or(1) - 1, 0, 2);
        text.resize(colon);
    }
    const auto states = location.GetLevelStates();
    if (const auto number = base::ToNumber(text)) {
        // A bare number is a place in this location, so "12" takes states[11]. The check must come
        // before the cast and the index.
        if (*number < 1 || *number > std::ssize(states)) {
            throw base::BadData(fmt::format("Level number {} is out of range 1-{}", *number, states.size()));
        }
        text = states[size_t(*number) - 1]->SourceUid.View();
    }
    if (!context.Resolve<IConfig>()->Get<ProgressionLevelConfig>(text)) {
        throw base::BadData("Couldn't find level with uid " + text);
    }
    // The level is known to the config, but may have no state in this location, which leaves
    // position at -1.
    const auto state = std::ranges::find(states, text, [](const auto& one) { return one->SourceUid.View(); });
    target.position = state == states.end() ? -1 : int(state - states.begin());
    target.levelUid = std::move(text);
    return target;
}

void StartLevel(IContext& context, const Target& level) {
    const auto starter = context.Resolve<LevelStarter>();
    if (level.stage > 0) return starter->StartLevelWithStage(level.levelUid, level.stage);
    starter->StartLevel(level.levelUid);
}

void Give(IContext& context, const RewardDict& things) {
    context.Resolve<IWalletManager>()->MakeTransaction(
        Transaction().Earn(things).AddTag(TransactionTag::Debug).SetDebug(true));
}

}  // namespace Zelk::LevelCheats
