/*
 * Chooses an event for the icon and shows its picture with either a streak badge or a countdown.
 * The Refresh methods all end in RefreshForGameEvent, which decides whether the object is on and
 * then sets sprite, badge and multiplier. After that the icon switches itself off, either from
 * OnUpdate when the time runs out or from the manager's expiry signal. The uid shown last is
 * shared by all icons and is passed on when an offered event is sought.
 */
#include "events/core/views/GameEventIcon.h"

#include "core/text/TextUtility.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/EventFamilies.h"
#include "hud/widgets/InfoBubble.h"
#include "level/Level.h"
#include "level/hooks/LevelAdditions.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

DESCRIBE(GameEventIcon, BASE(ContextedUiBehaviour), FIELD(_image), FIELD(_badge), FIELD(_iconType),
         FIELD(_multiplierText), FIELD(_timer), FIELD(_infoButton), FIELD(_infoBubble), FIELD(_normalEventBadgeSprite),
         FIELD(_competitionEventBadgeSprite), FIELD(_newPopupCityEventBadgeSprite), FIELD(_hideForSpecificGameEvents),
         FIELD(_scale));

static bool ShowEventIconAtStart(const LevelSlotVisit& visit) {
    const auto events = visit.services.Find<GameEventManager>();
    // Checked before the template is instantiated, so a level that brings the event nothing gets
    // no icon object.
    if (!events || !events->CanLabelsBeGatheredAtLevel(visit.level.LevelUid())) return false;
    engine::SceneObject& icon = engine::Asset<engine::Template>("eventcore/Icon")->Instantiate(&visit.holder);
    icon.GetComponent<GameEventIcon>()->RefreshByLevel(visit.level.LevelUid(), visit.isRetry);
    // The refresh may have switched the icon off, for want of an event or because the event is on
    // the hide list; the result is then false.
    return icon.Active();
}
LEVEL_ADDITION(StartBadges, 10, ShowEventIconAtStart);

// "garden_b12" becomes "garden".
static std::string BaseNameOf(const std::string& eventUid) {
    const std::string id = RemoveDigits(eventUid);
    // Without an underscore, find gives npos and substr keeps the whole text.
    return id.substr(0, id.find('_'));
}

bool IsGameEventAmong(const std::vector<std::string>& names, const std::string& eventUid) {
    return std::ranges::count(names, eventUid) || std::ranges::count(names, BaseNameOf(eventUid));
}

void GameEventIcon::InitWithContextInternal(IContext& context) {
    _services = &context;
    _events = context.Find<GameEventManager>();
    if (_events) _events->OnGameEventExpired.Add(this, &GameEventIcon::GameEventExpiredHandler);
    // The multiplier is read at the click and not when the handler is added, so the bubble tells
    // the value of the latest refresh.
    _infoButton->Clicked.Add(this, [this] {
        _infoBubble->PointAt(_image->Owner().Position());
        _infoBubble->ShowHideTextButtonPressed("GE_MULTIPLIER_INFO", {_lowestMultiplier});
    });
}

std::string GameEventIcon::GetCurrentGameEventUid() {
    LazyInit();
    const ScreenType screen = _services->Resolve<IScreensManager>()->TargetScreen();
    // Compares statuses by their order in the enum, so moving an entry there changes which events
    // are found here.
    const auto foremostBetween = [&](GameEventStatus first, GameEventStatus last) {
        return _events->GetHighestPriorityEvent([&](const GameEventBase& event) {
            return event.Status() >= first && event.Status() <= last && event.CanShowInScreen(screen);
        });
    };
    const GameEventBase* event = foremostBetween(GameEventStatus::Active, GameEventStatus::Active);
    if (!event) event = foremostBetween(GameEventStatus::Accomplished, GameEventStatus::FailureRewardCollected);
    // An event whose time is up gives way to an offered one, even if it was found above.
    if (!event || event->GetTimeLeft() <= 0) event = _events->GetOfferedEvent(_latestUsedGameEventUid);
    // The offered event has not passed the filter above, so the screen is checked again here.
    return event && event->IsLaunched() && event->CanShowInScreen(screen) ? event->Uid() : "";
}

// Searches the events of every family, not only those of GameEventManager. The result is null when
// none has the uid, and the callers here test for that.
const TimedEvent* GameEventIcon::GetGameEvent(const std::string& eventUid) const {
    for (const auto& family : _services->Resolve<EventFamilies>()->All()) {
        for (const auto& event : family->TimedEvents()) {
            if (event->Uid() == eventUid) return event.get();
        }
    }
    return nullptr;
}

bool GameEventIcon::IsEnabledForGameEvent(const std::string& eventUid) const {
    return !IsGameEventAmong(_hideForSpecificGameEvents, eventUid);
}

// Builds the sprite name from uid and icon type. For "garden_b12" an EventIcon gives
// "garden_icon", but on a side map only the digits go, which gives "garden_b_icon". An
// OOMWarningIcon without an active streak or a league falls through to "_score_icon".
std::string GameEventIcon::GetIconName(const std::string& eventUid) const {
    const GameEventBase* event = _events->FindGameEventByUid(eventUid);
    const auto type = event ? event->GameplayType() : GameEventGameplayType::None;
    // A missing event has the type None, so event cannot be null inside this branch.
    if (type == GameEventGameplayType::Collection) {
        return event->EventResourceId() + "_" + event->GetScoreIconSpriteNameForCurrentMilestone();
    }
    const auto league = event && event->Streak().IsActive() ? event->GetDialogueLeague() : std::nullopt;
    // The whole uid is kept here, digits included, unlike in the names below.
    if (league && _iconType == DisplayIconType::OOMWarningIcon) return eventUid + "_" + ToSkinName(*league) + "Badge";
    const std::string name = IsSideMap(type) ? RemoveDigits(eventUid) : BaseNameOf(eventUid);
    if (_iconType == DisplayIconType::EventIcon) return name + "_icon";
    return name + (_iconType == DisplayIconType::HudIcon ? "_hud_icon" : "_score_icon");
}

void GameEventIcon::RefreshForGameEvent(const std::string& eventUid) {
    LazyInit();
    const TimedEvent* event = GetGameEvent(eventUid);
    Owner().SetActive(event && IsEnabledForGameEvent(eventUid));
    // The object is off when event is null, so this return also guards the uses of event below.
    if (!Owner().Active()) return;
    _latestUsedGameEventUid = _eventUid = eventUid;
    // An event that has already ended, such as an accomplished one, is shown with this false;
    // OnUpdate then leaves it alone instead of hiding it at once.
    _isRunning = event->GetTimeLeft() > 0;
    _image->sprite = engine::Asset<engine::Sprite>(GetIconName(eventUid));
    UpdateBadgeSprite(eventUid);
    RefreshMultiplierStatus(*event);
}

void GameEventIcon::RefreshByLevel(const std::string& levelUid, bool isRetry) {
    // Must be set before the refresh below, as RefreshMultiplierStatus reads it.
    _isRetry = isRetry;
    // This call also runs LazyInit, so it has to come before _events is used.
    const std::string eventUid = GetCurrentGameEventUid();
    RefreshForGameEvent(_events->CanLabelsBeGatheredAtLevel(levelUid) ? eventUid : "");
    const GameEventBase* event = _events->FindGameEventByUid(eventUid);
    // Other types set the scale back to 1, so an icon that showed a collection before does not
    // keep its size.
    const float scale = event && event->GameplayType() == GameEventGameplayType::Collection ? _scale : 1;
    _image->Owner().SetLocalScale({scale, scale, 1});
}

void GameEventIcon::RefreshMultiplierStatus(const TimedEvent& event) {
    const bool isInLevel = HasAny(ScreenType::Levels, _services->Resolve<IScreensManager>()->TargetScreen());
    // In the window of a retry the attempt is over, and has broken the streak.
    const MultiplierInfo streak = event.GetMultiplierInfo(isInLevel && !_isRetry);
    _lowestMultiplier = streak.lowest;
    _infoButton->SetEnabled(streak.isActive);  // it has nothing to tell then, but is not greyed
    _badge->Owner().SetActive(streak.isActive);
    _multiplierText->text = fmt::format("{}x", streak.current);
    _timer->Owner().SetActive(!streak.isActive);
    // The countdown looks the event up by uid each time instead of holding a pointer, so an event
    // that has gone reads as 0 seconds left.
    _timer->Init([this] {
        const TimedEvent* shown = _services ? GetGameEvent(_eventUid) : nullptr;
        return shown ? shown->GetTimeLeft() : 0;
    });
    if (streak.isActive) engine::Tween::Play(_badge->Owner(), _isRetry ? "wobble" : "pop").SetDelay(0.4f);
}

void GameEventIcon::UpdateBadgeSprite(const std::string& eventUid) {
    const GameEventBase* event = _events->FindGameEventByUid(eventUid);
    const auto type = event ? event->GameplayType() : GameEventGameplayType::None;
    _badge->sprite = _normalEventBadgeSprite;
    if (type == GameEventGameplayType::NewPopupCity) _badge->sprite = _newPopupCityEventBadgeSprite;
    // Only a competition whose SpecialType is "Casual" gets the competition badge; the others keep
    // the normal sprite set above.
    if (type != GameEventGameplayType::Competition) return;
    const auto rules = _events->Config().Get<CompetitionGameEventConfig>(eventUid);
    if (rules && rules->SpecialType == "Casual") _badge->sprite = _competitionEventBadgeSprite;
}

// In a level nobody hears of the end before the player has left it.
void GameEventIcon::OnUpdate() {
    const TimedEvent* event = _isRunning ? GetGameEvent(_eventUid) : nullptr;
    if (event && event->GetTimeLeft() <= 0) Owner().SetActive(false);
}

void GameEventIcon::GameEventExpiredHandler(GameEventBase& event) {
    if (event.Uid() == _eventUid) Owner().SetActive(false);
    // Tested apart from _eventUid because the remembered uid may come from another icon.
    if (event.Uid() == _latestUsedGameEventUid) _latestUsedGameEventUid.clear();
}

}  // namespace Zelk
