// After a win the player's card stands among those of ten others.
#include "core/text/ILocalizationManager.h"
#include "engine/scene/Template.h"
#include "level/hooks/LevelAdditions.h"
#include "logic/locks/ILockManager.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/ranks/strips/SocialCardsPanel.h"

namespace Zelk {

// The player and those who are nearest on the board of their country.
static LeaderboardResultFilter::Items NearestOnBoard(const FilteredScoresData& board) {
    constexpr int others = int(LeaderboardResultFilter::FilteredCount);
    const auto& scores = board.GetScores();
    const int last = std::max(0, int(scores.size()) - 1 - others);
    const auto first = scores.begin() + std::clamp(board.OwnIndex() - others / 2, 0, last);
    LeaderboardResultFilter::Items items;
    for (auto score = first; score != scores.end() && items.size() <= others; ++score)
        items.push_back({score->Avatar, score->Trophies, score->Name, score->Uid, score->Position});
    return items;
}

// Without a board, or before the first sign-in, star and score stay. The board knows trophies and no one's points, so
// nobody keeps their own.
static bool ShowCardsAfterWin(const LevelSlotVisit& visit) {
    const auto& board =
        visit.services.Resolve<LeaderboardManager>()->GetFilteredScoresData(LeaderboardFilter::PlayersCountry);
    const std::string ownUid = board.OwnIndex() < 0 ? "" : board.GetScores()[size_t(board.OwnIndex())].Uid;
    if (ownUid.empty()) return false;
    const LeaderboardResultFilter filter{
        .ownUid = ownUid,
        .ownName = visit.services.Resolve<ILocalizationManager>()->getLocalizedText("YOU_STANDART"),
        .areStrangersLocked = visit.services.Resolve<ILockManager>()->IsLocked("strangers", LockItemType::Social)};
    const auto items = filter.AfterLevel(NearestOnBoard(board), visit.score, base::Random::Shared());
    auto& panel = *engine::Asset<engine::Template>("ranks/SocialCardsPanel")
                       ->Instantiate(&visit.holder)
                       .GetComponent<SocialCardsPanel>();
    panel.Setup(items, filter.ownUid, visit.score);
    panel.StartAnimate({});
    return true;
}
LEVEL_ADDITION(SuccessFriends, 10, ShowCardsAfterWin);

}  // namespace Zelk
