/*
 * Runs one opening of the passport: it takes the visit that was set up, or a fresh one, shows that
 * page and turns to others on swipes or at a page's request. The tab in the visit is the one
 * record of where the player is; TurnTo moves it and leaves the animation to the view. Pages get
 * their context through Init before they are first shown.
 */
#include "meta/passport/booklet/PassportModalController.h"

#include "hud/badges/GameNotificationManager.h"
#include "hud/popups/PopupLog.h"
#include "meta/city/CitySight.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/ScreenStay.h"

#include <algorithm>

namespace Zelk {

MODAL(Passport, PassportModalController);

static int PageNumberOf(PassportTab tab) { return int(tab) + 1; }

void PassportModalController::OnSetView() {
    for (PassportTab tab : base::ValuesOf<PassportTab>()) View().GetTabView(tab).Init(*_services, *this);
    View().SwipeRegistered.Add(this, &PassportModalController::OnSwipe);
}

void PassportModalController::OnShow() {
    ModalsController::OnShow();
    // The prepared visit is used up here, so a later opening without a new SetupVisit starts on
    // the first page again.
    _visit = _nextVisit ? std::exchange(_nextVisit, nullptr) : std::make_shared<PassportVisit>();
    // This also destroys the last loose leaf, so it has to come before a new one is added.
    View().HideAllPages();
    PassportTabView* page = &View().GetTabView(_visit->tab);
    int pageNumber = PageNumberOf(_visit->tab);
    if (!_visit->looseLeaf.empty()) {
        page = &View().AddLooseLeaf(_visit->looseLeaf);
        pageNumber = PageNumberOf(PassportTab::Events) + 1;
        page->Init(*_services, *this);
        if (_visit->setUpLooseLeaf) _visit->setUpLooseLeaf(*page);
    }
    page->Show(pageNumber);
    page->PlayFlip("Open");
}

void PassportModalController::OnSwipe(engine::Vec2 way) {
    if (_services->Resolve<IModalsManager>()->CurrentActiveModal() != this) return;
    const int pages = int(base::ValuesOf<PassportTab>().size());
    // A swipe past either end is clamped to the current tab, which TurnTo then turns down.
    TurnTo(PassportTab(std::clamp(int(_visit->tab) + (way.y > 0 ? 1 : -1), 0, pages - 1)));
}

void PassportModalController::TurnTo(PassportTab tab) {
    // Logged before the checks, so requests that turn no page count as taps too.
    LogTapEvent();
    PassportTabView &from = View().GetTabView(_visit->tab), &to = View().GetTabView(tab);
    if (tab == _visit->tab || View().IsFlipping() || !from.CanBeFlipped() || !_visit->looseLeaf.empty()) return;

    const bool isToAchievements = tab == PassportTab::Achievements, isForward = tab > _visit->tab;
    AudioProxy::PlaySound("PageFlip");
    _visit->tab = tab;
    // The next page must be active before the flip starts, since both pages are animated together;
    // the flip itself hides the old one at its end.
    to.Show(PageNumberOf(tab));
    View().Flip(from, to, isForward);
    const int badge = _services->Resolve<GameNotificationManager>()->Node("BadgeQuest").GetStatus();
    constexpr const char* names[] = {"stats_page", "achievements_page", "events_page"};
    LogInteraction("tap_on_hud", "passport", names[int(tab)], isToAchievements ? badge : 0);
}

void PassportModalController::LeaveForElsewhere() {
    ScreenStay::DisturbAll();
    Hide();
}

bool PassportModalController::LeaveForSight(const std::string& entityUid) {
    const auto sights = _services->Find<ICitySights>();
    if (!sights || !sights->IsPOIScreenMetaEnabled()) return false;
    LeaveForElsewhere();
    sights->ShowSight(entityUid);
    return true;
}

void PassportModalController::LogTapEvent() const { LogAutoPopupTap("passport", ClosedIntentionally()); }

}  // namespace Zelk
