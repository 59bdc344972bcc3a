/*
 * Counts likes and shares of posts towards two separate gifts and pays a complete one when Collect
 * is called. Like and share events go through StateOf, which joins the player's saved counters
 * with the first row of the gifts table, and Counted then tells listeners of the progress. Collect
 * pays through Rewards, and MarkCollected starts the next round with a rest during which Counted
 * is not raised for that kind.
 */
#include "meta/sights/POIGifts.h"

#include "base/Clock.h"
#include "config/IConfig.h"
#include "config/tables/Shop.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/rewards/IRewardPresenter.h"
#include "meta/sights/POILikesManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

SERVICE(POIGifts).After("POILikesManager");

namespace {

constexpr int defaultGiftCooldown = 86400, shortestGiftCooldown = 300;

GiftsConfig FirstGiftsRow(const IContext& context) {
    // The loop returns at once, so later rows have no effect. An empty table gives a default row,
    // and StateOf and MarkCollected put in their own values where a row has nothing usable.
    for (const auto& [uid, row] : context.Resolve<IConfig>()->Get<GiftsConfig>()) return *row;
    return GiftsConfig();
}

POIRewardsInfo GiftCounters(const IContext& context) {
    return context.Resolve<IPlayerManager>()->Player()->POIRewardsInfo();
}

int64_t GiftTimeStamp() {
    return std::chrono::floor<std::chrono::seconds>(base::Clock::ServerNow().time_since_epoch()).count();
}

}  // namespace

void POIGifts::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<POILikesManager>()->OnLikeEvent.Add(this, &POIGifts::OnLikeTriggered);
    context.Resolve<MessageDispatcher>()->AddListener(this, &POIGifts::OnPOIShareTriggered);
}

POIGifts::State POIGifts::StateOf(POIGiftKind kind) const {
    const bool isLikes = kind == POIGiftKind::Likes;
    const GiftsConfig row = FirstGiftsRow(*_context);
    const auto saved = GiftCounters(*_context).Data();
    const int restsUntil = isLikes ? saved.LikesCooldownEndTimestamp : saved.SharesCooldownEndTimestamp;

    // An end at 1000 leaves 60 seconds at 940, and 0 rather than a negative number at 1100, so
    // callers can simply test for 0.
    State state{.count = isLikes ? saved.LikesLimitCounter : saved.SharesLimitCounter,
                .secondsOfRest = std::max<int64_t>(0, restsUntil - GiftTimeStamp())};
    if (const int target = isLikes ? row.POILikesCountForGift : row.POISharesCountForGift; target > 0) {
        state.target = target;
    }
    for (const auto& [uid, amount] : isLikes ? row.POILikesReward : row.POISharesReward)
        state.reward[uid] = int(amount);
    if (state.reward.empty()) state.reward[isLikes ? "lightningstrike" : "shovel"] = 1;
    return state;
}

void POIGifts::OnLikeTriggered(const std::string& contentUid) {
    // A post joins the set further down, once its like has counted. One that was liked during the
    // rest can therefore still count when it is liked again afterwards.
    if (_likedContentThisSession.contains(contentUid)) return;
    const bool counts = StateOf(POIGiftKind::Likes).secondsOfRest == 0;
    GiftCounters(*_context).RegisterPOILike(counts);
    _context->Resolve<IPlayerManager>()->Save();
    if (!counts) return;
    _likedContentThisSession.insert(contentUid);
    Counted(POIGiftKind::Likes);
}

void POIGifts::OnPOIShareTriggered(const POIShareClickEvent&) {
    const bool counts = StateOf(POIGiftKind::Shares).secondsOfRest == 0;
    GiftCounters(*_context).RegisterPOIShare(counts);
    _context->Resolve<IPlayerManager>()->Save();
    if (counts) Counted(POIGiftKind::Shares);
}

base::Async<> POIGifts::Collect(POIGiftKind kind) {
    const State state = StateOf(kind);
    if (!state.IsComplete()) co_return;
    const bool isLikes = kind == POIGiftKind::Likes;
    Transaction gift;
    gift.Earn(state.reward).AddTag(TransactionTag::POIGift);
    gift.SetAnalyticsData("share", "poi", isLikes ? "poi_like" : "poi_share");
    const Granted granted = _context->Resolve<Rewards>()->Grant(gift, [&] {
        // Marking is handed to Grant instead of being done at the end, so the new round does not
        // depend on how long the reward is shown.
        MarkCollected(kind);
        return true;
    });
    auto shown = _context->Resolve<IRewardPresenter>()->Show(
        granted, {.TitleText = "REWARD_TITLE_CONGRATULATIONS",
                  .SubtitleText = isLikes ? "POI_LIKES_REWARD_MESSAGE" : "POI_SHARES_REWARD_MESSAGE",
                  .Mode = ShowMode::Immediate});
    co_await shown;
}

void POIGifts::MarkCollected(POIGiftKind kind) {
    const int cooldown = FirstGiftsRow(*_context).POIRewardCooldownSeconds;
    // With 300 configured the rest lasts 300 seconds, while 299, 0 or a negative value falls back
    // to 86400.
    const int restsUntil = int(GiftTimeStamp() + (cooldown >= shortestGiftCooldown ? cooldown : defaultGiftCooldown));
    POIRewardsInfo counters = GiftCounters(*_context);
    if (kind == POIGiftKind::Likes) {
        counters.ResetPOILikesLimitCounter();
        counters.SetLikesCooldownEndTimestamp(restsUntil);
        counters.RegisterPOILikeRewardReceived();
    } else {
        counters.ResetPOIShareLimitCounter();
        counters.SetSharesCooldownEndTimestamp(restsUntil);
        counters.RegisterPOIShareRewardReceived();
    }
}

}  // namespace Zelk
