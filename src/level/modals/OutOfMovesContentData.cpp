#include "level/modals/OutOfMovesContentData.h"

#include "core/text/TextUtility.h"

#include <algorithm>
#include <cctype>

namespace Zelk {

using Type = OutOfMovesContentTypes;

std::vector<OutOfMovesContentData::Loss> OutOfMovesContentData::LossesOf(OutOfMovesViewContentMode mode) const {
    constexpr size_t most = 2;
    std::vector<Loss> losses;
    const auto add = [&](bool isLost, Type type, std::string amount) {
        const std::string* sprite = EventSprites.Find(type);
        if (isLost && losses.size() < most) losses.push_back({type, std::move(amount), sprite ? *sprite : ""});
    };
    if (mode == OutOfMovesViewContentMode::SecondModal) {
        add(IsButlerStreakBroken, Type::RuveduPerks, "");
        add(RoyaleEventStreakScore >= 0, Type::RoyaleEvent, ToCurrency(RoyaleEventStreakScore) + "/7");
        add(GameEventScoreLost > 0, Type::CollectionEvent, ToCurrency(GameEventScoreLost));
    } else if (mode == OutOfMovesViewContentMode::ThirdModal) {
        add(CompetitionScoreLost > 0, Type::CompetitionEvent, ToCurrency(CompetitionScoreLost));
        add(CompetitionScoreLost == 0 && CompetitionStreakLost > 1, Type::CompetitionEvent,
            "x" + std::to_string(CompetitionStreakLost));
        add(DiscoRushLostScore > 0, Type::DiscoRush, ToCurrency(DiscoRushLostScore));
        add(CompletionGameEventScoreLost > 0, Type::CompletionEvent, ToCurrency(CompletionGameEventScoreLost));
    }
    return losses;
}

std::vector<OutOfMovesContentData::Loss> OutOfMovesContentData::LossesOnLeaving() const {
    std::vector<Loss> losses;
    if (SideMapScoreLost > 0) losses.push_back({Type::SideMapEvent, ToCurrency(SideMapScoreLost)});
    if (IsRaceEventStreakBroken) losses.push_back({Type::RaceEvent, ""});
    if (DiscoRushLostScore > 0) losses.push_back({Type::DiscoRush, ToCurrency(DiscoRushLostScore)});
    if (CompetitionScoreLost > 0) {
        losses.push_back({Type::CompetitionEvent, ToCurrency(CompetitionScoreLost)});
    } else if (ScoreMultiplierLost > 1) {
        losses.push_back({Type::CompetitionEvent, ToCurrency(ScoreMultiplierLost) + "x"});
    }
    if (IsButlerStreakBroken) losses.push_back({Type::RuveduPerks, ""});
    for (Loss& loss : losses) {
        if (const std::string* sprite = EventSprites.Find(loss.Type)) loss.Sprite = *sprite;
    }
    return losses;
}

std::string OutOfMovesContentData::WarningTextId(OutOfMovesViewContentMode mode) const {
    static constexpr const char* single[] = {"RUVEDUS_PERKS_OOM_WARNING_TEXT", "KVR_OOM_BALLOON_ROYALE_WARNING_TEXT",
                                             "OOM_LOSE_ALL_EVENT_REWARDS",     "KVR_COMPETITION_EVENT_OOM_WARNING_TEXT",
                                             "OOM_LOSE_ALL_EVENT_REWARDS",     "KVR_DISCO_RUSH_OOM_WARNING_TEXT",
                                             "OOM_LOSE_ALL_EVENT_REWARDS",     "KVR_TEAMCOOP_OOM_WARNING_TEXT"};
    const auto losses = LossesOf(mode);
    if (losses.size() == 1 && losses[0].Type == Type::CompetitionEvent && CompetitionScoreLost > 0)
        return "COMPETITION_OOM_RUN_WARNING_TEXT";
    if (losses.size() < 2) return losses.empty() ? "" : single[int(losses[0].Type)];
    std::string id = "KVR_OOM_" + base::ToText(losses[0].Type) + "_" + base::ToText(losses[1].Type) + "_MERGED_TEXT";
    std::ranges::transform(id, id.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return id;
}

std::string OutOfMovesContentData::AnalyticsNameOf(OutOfMovesViewContentMode mode) const {
    const bool isSecond = mode == OutOfMovesViewContentMode::SecondModal;
    if (!isSecond && mode != OutOfMovesViewContentMode::ThirdModal) return "oom_screen_1_extra_moves";
    std::string names;
    for (const Loss& loss : LossesOf(mode)) {
        const std::string* uid = EventUids.Find(loss.Type);
        names += (names.empty() ? "" : ",") + (uid ? *uid : base::ToText(loss.Type));
    }
    return (isSecond ? "oom_screen_2 [" : "oom_screen_3 [") + names + "]";
}

}  // namespace Zelk
