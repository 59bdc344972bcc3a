/*
 * Gives the player a random booster before a level, equips it, and shows it in a window whose play
 * button decides the result. ShowAdReward draws from the configured boosters, grants the draw
 * through Give, and only then opens the window. The coroutine and the window's controller share
 * one AdBoosterShowing: the controller reads the booster from it and writes back whether play was
 * pressed. The caller gets true for play, and false for any other way of closing or when there is
 * nothing to show.
 */
#include "base/Random.h"
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "config/tables/Levels.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "hud/wallet/IUIWalletManager.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "level/hooks/LevelAdditions.h"
#include "player/IPlayerManager.h"
#include "player/Inventory.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A booster's name with "+3" beside it.
class ViewBoosterItem : public engine::Component {
public:
    DESCRIBED;
    void SetupBooster(const std::string& name, int64_t amount) {
        _boosterName->text = name;
        _boosterAmount->text = "+" + std::to_string(amount);
    }

private:
    base::Ref<engine::Label> _boosterName, _boosterAmount;
};
DESCRIBE(ViewBoosterItem, BASE(engine::Component), FIELD(_boosterName), FIELD(_boosterAmount));

class StartLevelAdRewardViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // The same count fills the "+3" label and the parameters of both texts, so the three cannot
    // differ. The booster's name is localized once, for the item and for the subtitle.
    void Setup(const BoosterConfig& booster, int64_t count, Stage stage) {
        const std::string name = Localization->getLocalizedText(booster.Name);
        StagePaletteApplier::Apply(Owner(), stage);
        _icon->sprite = engine::Asset<engine::Sprite>(booster.Thumbnail);
        _item->SetupBooster(name, count);
        _subtitle->SetTextId("START_LEVEL_AD_REWARD_SUBTITLE", {count, std::string_view(name)});
        _description->SetTextId(booster.Description, {count});
    }

    base::Ref<engine::Button> _playButton;

private:
    base::Ref<engine::Image> _icon;
    base::Ref<ViewBoosterItem> _item;
    base::Ref<LocalizedText> _subtitle, _description;
};
DESCRIBE(StartLevelAdRewardViewPresenter, BASE(ModalsViewPresenter), FIELD(_playButton), FIELD(_icon), FIELD(_item),
         FIELD(_subtitle), FIELD(_description));

// One showing of the window.
struct AdBoosterShowing {
    std::shared_ptr<const BoosterConfig> booster;
    int count = 0;
    Stage stage = Stage::Good;
    // Set by the play button alone. Any other way of closing leaves it false, and ShowAdReward
    // returns it as its result.
    bool plays = false;
};

class StartLevelAdRewardController : public BaseModalsController<StartLevelAdRewardViewPresenter> {
public:
    void SetShowing(std::shared_ptr<AdBoosterShowing> showing) { _showing = std::move(showing); }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        if (_showing) View().Setup(*_showing->booster, _showing->count, _showing->stage);
        View()._playButton->Clicked.Add(this, &StartLevelAdRewardController::Play);
    }
    // Gives up the controller's share only. ShowAdReward holds its own, so the result can still be
    // read after the window has gone.
    void OnHide() override { _showing.reset(); }
    void PlayOpeningSound() override { AudioProxy::PlaySound("ClaimPopupAppearing"); }

private:
    void Play() {
        // This has to come before Hide, because OnHide lets go of the showing and the choice could
        // no longer be stored.
        if (_showing) _showing->plays = true;
        Hide();
    }

    std::shared_ptr<AdBoosterShowing> _showing;
};
MODAL(StartLevelAdReward, StartLevelAdRewardController);

// Draws the booster that a video before a level brings, and packs it for that level.
class StartLevelAdReward : public base::Service, public IContextInitializable, public IStartLevelAdReward {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    base::Async<bool> ShowAdReward(Stage stage) override {
        const auto config = _context->Resolve<IConfig>();
        const auto settings = config->TryGetDefaultFromDictionary<LevelAdsConfig>();
        // Draw needs at least one entry, as it picks by index, so an empty table ends here.
        if (!settings || settings->BoostersGacha.empty()) {
            BDebug::LogError(LogCat::Ads, "LevelAdsConfig has no booster to draw");
            co_return false;
        }
        const auto [uid, count] = Draw(settings->BoostersGacha);
        // The booster is granted and equipped before the window opens. Closing the window without
        // playing does not take it back.
        Give(uid, count);

        const auto booster = config->Get<BoosterConfig>(uid);
        if (!booster) {
            BDebug::LogError(LogCat::Ads, "Incorrect uid: {} please use uids from Booster Config", uid);
            co_return false;
        }
        // Shared, because the window may let go of it before this coroutine resumes and reads
        // plays.
        const auto showing = std::make_shared<AdBoosterShowing>(AdBoosterShowing{booster, count, stage});
        auto window = _context->Resolve<IModalsBuilder>()->Open<StartLevelAdRewardController>(
            [showing](auto& modal) { modal.SetShowing(showing); });
        co_await window;
        co_return showing->plays;
    }

private:
    // A level takes one of each, so one that is packed already would not be placed.
    std::pair<std::string, int> Draw(const base::OrderedMap<std::string, int>& boosters) const {
        const Inventory& things = _context->Resolve<IPlayerManager>()->PlayerInventory();
        std::vector<std::pair<std::string, int>> open;
        // The number beside each uid is the amount to give, not a weight. If B is equipped out of
        // A, B and C, the draw is between A and C.
        for (const auto& [uid, count] : boosters) {
            if (!things.IsEquippedAutoBooster(uid)) open.emplace_back(uid, count);
        }
        // When all of them are equipped already, the draw falls back to the full list, so there is
        // something to give in that case too.
        if (open.empty()) open.assign(boosters.begin(), boosters.end());
        // The upper bound is left out, so with 3 entries the index is 0, 1 or 2. The list is not
        // empty here, since the caller has checked the table.
        return open[size_t(base::Random::Shared().Range(0, int(open.size())))];
    }

    void Give(const std::string& boosterUid, int count) {
        Transaction gift;
        gift.Earn(boosterUid, count)
            .SetAnalyticsData("ads", "prelevel_boosters", boosterUid)
            .AddTag(TransactionTag::Ad);
        // The grant comes before the inventory is asked below, so that HasBooster sees the state
        // after it.
        _context->Resolve<Rewards>()->Grant(gift);
        _context->Resolve<IUIWalletManager>()->TriggerTransactionsWithTag(TransactionTag::Ad);
        Inventory& things = _context->Resolve<IPlayerManager>()->PlayerInventory();
        // Noted even if the booster is not equipped below, for instance because Draw fell back to
        // the full list and it was equipped before.
        things.BonusBooster = boosterUid;
        if (things.HasBooster(boosterUid) && !things.IsEquippedAutoBooster(boosterUid))
            things.EquipAutoBooster(boosterUid);
    }

    base::Ref<IContext> _context;
};
SERVICE(StartLevelAdReward, IStartLevelAdReward).After("VideoAdManager");

}  // namespace Zelk
