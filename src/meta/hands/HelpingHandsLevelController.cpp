// The level of a sight that has a row in HelpingHandsConfig. Its picture takes the place of the success window.
#include "hud/dialogs/LevelNarrativeController.h"
#include "hud/frame/IHudEvents.h"
#include "level/hooks/LevelAdditions.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/CitySight.h"
#include "meta/city/screen/PopupCityEventLevelController.h"
#include "meta/hands/HelpingHandsContentController.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

// Puts the picture into its slot for the two helping-hands screens. For another screen it returns
// false before it touches the holder.
static bool ShowHelpingHands(const LevelSlotVisit& visit) {
    const ScreenType screen = visit.services.Resolve<IScreensManager>()->TargetScreen();
    if (!HasAny(ScreenType::HelpingHands | ScreenType::PopupCityHelpingHands, screen)) return false;
    visit.holder.SetActive(true);
    auto& content = engine::Asset<engine::Template>("hands/HelpingHands")->Instantiate(&visit.holder);
    content.GetComponent<HelpingHandsContentController>()->Setup(visit.services, visit.level);
    return true;
}
LEVEL_ADDITION(Hud, 10, ShowHelpingHands);

// Without ICitySights the answer is no. Without IHudEvents there is no event to rule the button
// out, so the remaining tests decide.
static bool OffersKnowMore(const IContext& context) {
    const auto events = context.Find<IHudEvents>();
    const auto event = events ? events->GetCurrentSideMapEvent() : std::nullopt;
    if (event && event->gameplayType == GameEventGameplayType::NewPopupCity) return false;
    const auto sights = context.Find<ICitySights>();
    return sights && sights->IsPOIScreenMetaEnabled() &&
           !context.Resolve<ILockManager>()->IsLocked("hh_zereruvorev_button", LockItemType::Other);
}

// Adds the picture's behaviour to a level controller, so that both screens below share it. Base is
// a template parameter, so its members are reached through this-> or Base::, without which the
// compiler would not look for them there.
template <class Base>
class WithHelpingHands : public Base {
protected:
    void OnShow() override {
        MakeRoomAboveBoard(true);
        Base::OnShow();
    }

    // Another kind of level has the same view next.
    void OnHide() override {
        Base::OnHide();
        if (this->GetView()) MakeRoomAboveBoard(false);
    }

    // The very first level cannot be lost.
    void OnLevelEnded(LevelOutcome outcome) override {
        const bool isForgiven = outcome == LevelOutcome::OutOfMoves && this->_level->LevelUid() == "special0";
        Base::OnLevelEnded(isForgiven ? LevelOutcome::Win : outcome);
    }

    // Takes the place of Base's own success steps, which are not called.
    void OnSuccess() override { Celebrate(); }

private:
    void MakeRoomAboveBoard(bool isNeeded) {
        // The shift is relative, so making room twice would lower the top edge by 840 instead of
        // 420. The flag lets a call through when the state changes.
        if (std::exchange(_hasMadeRoom, isNeeded) == isNeeded) return;
        constexpr float room = HelpingHandsContentController::RoomAboveBoard;
        engine::RectTransform& middle = *this->Game().Owner().Parent()->Rect();
        middle.SetOffsets(middle.OffsetMin(), middle.OffsetMax() + engine::Vec2{0, isNeeded ? -room : room});
    }

    // Tells the story, then starts the music and the picture's finish, and shows the fallback
    // screen last. The attempt number is taken before the first wait and checked after each one,
    // so the rest is dropped once that attempt is no longer the current one.
    base::Async<> Celebrate() {
        const int attempt = this->Game().AttemptNumber();
        // Looked up before the story's wait, so it is the picture of the attempt that was won.
        const base::Ref content(this->View().template GetComponentInChildren<HelpingHandsContentController>(true));
        const auto story = this->Context->template Resolve<LevelNarrativeController>()->Tell(
            this->_level->LevelUid(), NarrativeDialogsPlaces::VipEnd);
        co_await story;
        if (!this->IsStill(attempt)) co_return;
        AudioProxy::PlayMusic("LevelSuccess", false);
        const auto finish = content->Finish(OffersKnowMore(*this->Context));
        co_await finish;
        if (this->IsStill(attempt)) this->ShowFallbackScreen();
    }

    bool _hasMadeRoom = false;
};

class HelpingHandsLevelController : public WithHelpingHands<LevelController> {};
SCREEN(HelpingHands, HelpingHandsLevelController);

class PopupCityHelpingHandsLevelController : public WithHelpingHands<PopupCityEventLevelController> {};
SCREEN(PopupCityHelpingHands, PopupCityHelpingHandsLevelController);

}  // namespace Zelk
