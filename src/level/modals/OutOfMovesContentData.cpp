/*
 * Sorts what giving up would cost into the two warnings, and derives from that the sentence a
 * warning shows and the screen name that analytics gets. Both go through LossesOf, so they follow
 * one filter and keep the order of Losses. Nothing is cached: a change of Losses shows in the next
 * call.
 */
#include "level/modals/OutOfMovesContentData.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

namespace Zelk {

using Type = OutOfMovesContentTypes;

LevelLoss LevelLoss::Streak(OutOfMovesContentTypes type, std::string sprite, int multiplier, std::string eventUid) {
    return {type,
            std::move(sprite),
            fmt::format("{}x", multiplier),
            std::move(eventUid),
            "KVR_COMPETITION_EVENT_OOM_WARNING_TEXT",
            true};
}

std::vector<LevelLoss> OutOfMovesContentData::LossesOf(OutOfMovesViewContentMode mode) const {
    const bool isSecond = mode == OutOfMovesViewContentMode::SecondModal;
    if (!isSecond && mode != OutOfMovesViewContentMode::ThirdModal) return {};
    std::vector<LevelLoss> told;
    // The order of the enum decides: of RoyaleEvent and RaceEvent the second modal gets the former
    // and the third modal the latter. A new type has to be put on the proper side of Stealing.
    std::ranges::copy_if(Losses, std::back_inserter(told),
                         [&](const LevelLoss& loss) { return (loss.Type <= Type::Stealing) == isSecond; });
    return told;
}

std::string OutOfMovesContentData::WarningTextId(OutOfMovesViewContentMode mode) const {
    const auto losses = LossesOf(mode);
    if (losses.empty()) return "";
    if (losses.size() == 1) return losses[0].WarningTextId;
    // The usual pairs have a sentence of their own.
    const bool isPair = losses.size() == 2 && std::ranges::all_of(losses, [](const LevelLoss& loss) {
                            return loss.Type <= Type::CollectionEvent && !loss.IsStreak;
                        });
    if (!isPair) return "OOM_LOSE_ALL_OF_THIS";
    // RuveduPerks before RoyaleEvent gives KVR_OOM_RUVEDUPERKS_ROYALEEVENT_MERGED_TEXT. The order
    // of Losses counts: the other way round asks for another id.
    std::string id = "KVR_OOM_" + base::ToText(losses[0].Type) + "_" + base::ToText(losses[1].Type) + "_MERGED_TEXT";
    // toupper is undefined for negative values, hence the unsigned char.
    std::ranges::transform(id, id.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return id;
}

std::string OutOfMovesContentData::AnalyticsNameOf(OutOfMovesViewContentMode mode) const {
    const bool isSecond = mode == OutOfMovesViewContentMode::SecondModal;
    if (!isSecond && mode != OutOfMovesViewContentMode::ThirdModal) return "oom_screen_1_extra_moves";
    std::vector<std::string> names;
    for (const LevelLoss& loss : LossesOf(mode)) {
        const std::string name = loss.EventUid.empty() ? base::ToText(loss.Type) : loss.EventUid;
        // Two losses of one event are named once, where the first of them stood.
        if (std::ranges::count(names, name) == 0) names.push_back(name);
    }
    return fmt::format("oom_screen_{} [{}]", isSecond ? 2 : 3, fmt::join(names, ","));
}

}  // namespace Zelk
