/*
 * Offers a random prize for watching a video once enough levels have been passed since the last
 * offer. The popup handler asks ShouldShowAnnouncement and then starts ShowAnnouncement, which
 * rolls the prize, gives the window a function that grants it, and waits for the window to end.
 * The window plays the video and calls that function only if the video was watched. Passed levels
 * raise the counter that decides when the next offer is due, and an offer that was not dropped
 * sets it back to 0.
 */
#include "store/videos/AdLootboxManager.h"

#include "base/Random.h"
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/Services.h"
#include "engine/app/PlayScript.h"
#include "hud/frame/HudDoors.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/ILocationManager.h"
#include "player/wallet/TransactionTag.h"
#include "store/widgets/MarketItemFactory.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalSequences.h"

namespace Zelk {

constexpr const char* lootboxPlacement = "popcorn_lootbox";
constexpr const char *lootboxTaken = "ad_loot_box_clicks", *lootboxRefused = "ad_loot_box_close";

class AdLootboxViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    std::vector<base::Ref<engine::Button>> _watchAdButton;
};
DESCRIBE(AdLootboxViewPresenter, BASE(ModalsViewPresenter), FIELD(_watchAdButton));

// Stays under the video, so that no other window comes in between.
class AdLootboxController : public BaseModalsController<AdLootboxViewPresenter> {
public:
    // Called once the video has been watched, also if the window has gone by then.
    void SetOnWatched(std::function<void()> onWatched) { _onWatched = std::move(onWatched); }
    int DisplayPriority() const override { return 2; }

protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _videos = context.Resolve<IRewardedVideos>();
    }
    void OnShow() override {
        ModalsController::OnShow();
        for (const auto& button : View()._watchAdButton) button->Clicked.Add(this, &AdLootboxController::OnWatchClick);
    }
    // Settles the two log entries that ShowAnnouncement began to await: one of them is logged,
    // then both are cleared, so that the unused one does not linger.
    void OnPostHide() override {
        TapOnAutoPopups::LogIfExpected(ClosedIntentionally() ? lootboxRefused : lootboxTaken, "");
        TapOnAutoPopups::ClearAwaitLogs({lootboxTaken, lootboxRefused});
    }

private:
    void OnWatchClick() {
        // Further clicks do nothing while a video is running. The callback is moved out of the
        // member, so it can run once at most, and it lives on as a parameter of Watch while that
        // is suspended.
        if (_watching.IsDone()) _watching = Watch(std::exchange(_onWatched, nullptr));
    }
    base::Async<> Watch(std::function<void()> onWatched) {
        auto video = _videos->TryToPlayVideoAd(lootboxPlacement);
        const bool isWatched = co_await video;
        if (!_videos) co_return;
        // The prize is granted before the window hides. A video that was not watched just closes
        // the window.
        if (isWatched && onWatched) onWatched();
        Hide();
    }

    base::Ref<IRewardedVideos> _videos;
    std::function<void()> _onWatched;
    base::Async<> _watching;
};
MODAL(AdLootbox, AdLootboxController);

SERVICE(AdLootboxManager);

void AdLootboxManager::InitializeByContext(IContext& context) {
    _context = &context;
    // Both arguments are ignored, so each event counts as one level whatever it reports.
    context.Resolve<ILocationManager>()->LevelPassed.Add(this, [this](auto, bool) { _passedLevelsCounter++; });
    // The script command opens the window directly, without asking whether a video is available or
    // enough levels were passed.
    engine::PlayScript::Add("lootbox",
                            [self = base::Ref(this)](engine::App&, const std::string&) { self->ShowAnnouncement(); });
}

std::shared_ptr<const LevelAdsConfig> AdLootboxManager::Settings() const {
    return _context->Resolve<IConfig>()->TryGetDefaultFromDictionary<LevelAdsConfig>();
}

// With an offer due every 5 levels and 7 passed, this gives -2, and ShouldShowAnnouncement takes 0
// or less as due. Without settings or prizes it gives INT_MAX, so no offer comes due.
int AdLootboxManager::GetRemainingNumberOfLevelsToPass() const {
    const auto settings = Settings();
    return settings && !settings->CurrenciesGacha.empty() ? settings->ShowEachNumberOfMatches - _passedLevelsCounter
                                                          : INT_MAX;
}

bool AdLootboxManager::ShouldShowAnnouncement() {
    return _context->Resolve<IRewardedVideos>()->IsAdAvailable(lootboxPlacement) &&
           GetRemainingNumberOfLevelsToPass() <= 0;
}

base::Async<> AdLootboxManager::ShowAnnouncement() {
    LogInteraction("auto_popups", "ad_loot_box");
    TapOnAutoPopups::AwaitLogs({lootboxTaken, lootboxRefused});
    // The prize is rolled here, when the function is made, and not when it is called. What the
    // player gets is therefore settled before the window opens, and the granted amount and the
    // text agree.
    const auto open = [self = base::Ref(this), prize = RollReward()] {
        Transaction gain;
        gain.Earn(prize).SetAnalyticsData("ads", "loot_box", "").AddTag(TransactionTag::Ad);
        const CurrenciesRewardViewModel look{.TitleText = "AD_LOOTBOX_CONGRATULATIONS",
                                             .SubtitleText = "AD_LOOTBOX_REWARD_SUBTITLE",
                                             .SubtitleTextLocParams = {self->PrizeText(prize)},
                                             .ViewOverride = RewardViewOverride{.Icon = "popcorn_open"},
                                             .Mode = ShowMode::Immediate};
        // Grant runs first, as its result is an argument of Show. The presenter displays what has
        // already been granted.
        self->_context->Resolve<IRewardPresenter>()->Show(self->_context->Resolve<Rewards>()->Grant(gain), look);
    };
    auto window = _context->Resolve<IModalsBuilder>()->Open<AdLootboxController>(
        [open](auto& modal) { modal.SetOnWatched(open); }, {.mode = ShowMode::Delayed, .params = About("popcorn")});
    const ModalEnd end = co_await window;
    // A dropped window leaves the counter as it is, so the offer remains due. After any other end,
    // a refusal included, the counting starts over.
    if (end != ModalEnd::Dropped) _passedLevelsCounter = 0;
}

// Walks the running sum of weights until it reaches chance times the total. With weights 1, 0, 3
// the total is 4: a chance of 0.25 gives 1 and picks row 0, while 0.5 gives 2, passes row 1 and
// picks row 2.
size_t AdLootboxManager::RollWithWeight(const std::vector<PBConfig::AdGacha>& rows, float chance) {
    int64_t total = 0, sum = 0;
    for (const auto& row : rows) total += row.Weight;
    for (size_t i = 0; i < rows.size(); i++) {
        sum += rows[i].Weight;
        // Without the test for a weight above 0, a chance of 0 would pick a leading row that has
        // no weight, because 0 <= 0 holds.
        if (rows[i].Weight > 0 && chance * float(total) <= float(sum)) return i;
    }
    return 0;
}

CurrencyDictionary AdLootboxManager::RollReward() const {
    const auto settings = Settings();
    if (!settings || settings->CurrenciesGacha.empty()) return {};
    base::Random& random = base::Random::Shared();
    const auto& row = settings->CurrenciesGacha[RollWithWeight(settings->CurrenciesGacha, random.Range(0.0f, 1.0f))];
    if (row.Range.empty()) return {};
    // The upper bound of an integer Range is left out, hence the + 1: a row with 5 and 10 gives 5
    // to 10, and a row with a single number gives just that number.
    return {{row.CurrencyUid, random.Range(row.Range.front(), row.Range.back() + 1)}};
}

// " 120 Coins", " x2 Trowel"
std::string AdLootboxManager::PrizeText(const CurrencyDictionary& prize) const {
    const auto texts = _context->Resolve<ILocalizationManager>();
    const auto config = _context->Resolve<IConfig>();
    std::string text;
    for (const auto& [uid, amount] : prize) {
        text += " " + AmountText(uid, amount, *texts);
        const auto resource = config->Get<ResourcesConfig>(uid);
        const auto booster = config->Get<BoosterConfig>(uid);
        // A resource's name goes before a booster's when the uid is known as both. A uid known as
        // neither leaves the amount without a name.
        if (resource || booster) text += " " + texts->getLocalizedText(resource ? resource->Name : booster->Name);
    }
    return text;
}

class AdLootboxModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _lootbox = context.Resolve<AdLootboxManager>(); }
    bool ShouldShow(ScreenType) override { return _lootbox->ShouldShowAnnouncement(); }
    base::Async<bool> Show() override {
        // The window is not awaited, so the handler reports success without waiting for the
        // player's choice or for the video.
        _lootbox->ShowAnnouncement();
        co_return true;
    }

private:
    base::Ref<AdLootboxManager> _lootbox;
};
POPUP_HANDLER(AdLootboxModalPriorityHandler);

}  // namespace Zelk
