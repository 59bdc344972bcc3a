/*
 * Opens one event's stamp in large and counts its progress up from what the player saw last time.
 * Show stores the manager and the event's uid first, because the setup steps after it read both
 * from the members. The progress step either shows the final state at once or starts a coroutine
 * that ends in it, and ShowButtons then chooses between the bar, the gift and the way onward. Hide
 * stops the count and plays the closing animation, whose OnHidden switches the object off.
 */
#include "meta/passport/stamps/PassportFullscreenStampPanel.h"

#include "base/Days.h"
#include "config/tables/City.h"
#include "core/time/CalendarText.h"
#include "engine/assets/Assets.h"
#include "ui/audio/AudioProxy.h"

#include <cmath>

namespace Zelk {

DESCRIBE(PassportFullscreenStampPanel, BASE(engine::Component), FIELD(_closeButtons), FIELD(_zereruvorevButton),
         FIELD(_collectRewardButton), FIELD(_fullscreenImage), FIELD(_fullscreenAnimatedForeground),
         FIELD(_leagueBadges), FIELD(_handwritingSubtitleText), FIELD(_handwritingAuthorText), FIELD(_stars),
         FIELD(_starCompletedDateTexts), FIELD(_progressSlider), FIELD(_progressText), FIELD(_animator),
         FIELD(_progressBarAnimationStartDelay), FIELD(_progressBarAnimationDuration), METHOD(OnHidden));

void PassportFullscreenStampPanel::OnCreate() {
    for (const auto& button : _closeButtons) button->Clicked.Add(this, &PassportFullscreenStampPanel::Hide);
    _zereruvorevButton->Clicked.Add(this, [this] { MoreClicked(_gameEventUid); });
    // The panel starts to close before the listeners hear of the tap; Hide leaves _gameEventUid as
    // it is, so the event still gets the right one.
    _collectRewardButton->Clicked.Add(this, [this] {
        Hide();
        CollectClicked(_gameEventUid);
    });
}

void PassportFullscreenStampPanel::Show(IContext& context, const std::string& gameEventUid, const PassportEvent& event,
                                        bool leadsOn) {
    _manager = context.Resolve<PassportManager>();
    _gameEventUid = gameEventUid;
    // Kept for later, because ShowButtons may run only after the count has ended. An event without
    // a sight has nowhere to lead.
    _allowZereruvorevButton = leadsOn && !event.PoiEntityUid.empty();
    _isShown = true;
    Owner().SetActive(true);
    _animator->Play("ShowPanel");
    AudioProxy::PlaySound("Placeables_ConstructionCompleted");

    const auto write = [](LocalizedText& text, const std::string& id) {
        id.empty() ? text.ClearText() : text.SetTextId(id);
    };
    const auto settings = _manager->GetGameEventSettings(gameEventUid);
    write(*_handwritingSubtitleText, settings.HandwritingSubtitleLocKey);
    write(*_handwritingAuthorText, settings.HandwritingAuthorLocKey);
    SetupPicture(event);

    const std::vector<int> timeStamps = _manager->Info().GetGameEventCompletedTimeStamps(gameEventUid);
    SetupStarsAndDates(timeStamps,
                       context.Resolve<ILocalizationManager>()->getLocalizedText("PASSPORT_STAMP_DATE_FORMAT"));
    SetupProgressBarState(int(timeStamps.size()));
}

void PassportFullscreenStampPanel::Hide() {
    // The exchange lets only the first of several calls through, so a second tap on a close button
    // doesn't start the closing animation again.
    if (!std::exchange(_isShown, false)) return;
    _counting.Stop();
    _animator->Play("HidePanel");
    _animator->Expect("OnHidden");
}

void PassportFullscreenStampPanel::OnDisable() {
    _isShown = false;
    if (_fullscreenImage) _fullscreenImage->Hide();
    if (_fullscreenAnimatedForeground) _fullscreenAnimatedForeground->Clear();
}

void PassportFullscreenStampPanel::SetupPicture(const PassportEvent& event) {
    // An event with a map of its own has the picture of its windows; the pack of one that is over may be gone.
    const std::string family = PassportInfo::FamilyOf(_gameEventUid);
    std::string picture = PassportInfo::PictureOfStamp(_gameEventUid);
    // The later name wins: if both pictures exist, the one ending in "_mainbackground" is shown,
    // and if neither does, the stamp's own picture stays.
    for (const char* better : {"_modal_background", "_mainbackground"}) {
        if (engine::Assets::Has<engine::Sprite>(family + better)) picture = family + better;
    }
    _fullscreenImage->Show(picture);
    const std::string figures = "events/" + family + "_animated_composition";
    const bool hasFigures = engine::Assets::Has<engine::Template>(figures);
    hasFigures ? _fullscreenAnimatedForeground->Show(figures) : _fullscreenAnimatedForeground->Clear();
    // The badge's index is read as a League, so the list must follow that enum's order. An event
    // that is no competition has each badge switched off.
    for (size_t league = 0; league < _leagueBadges.size(); league++) {
        _leagueBadges[league]->SetActive(event.AsCompetition &&
                                         event.AsCompetition->BestReachedLeague == League(league));
    }
}

// A star's day is that of the completion that reached its goal. If the second star needs 3
// completions and there are 4 time stamps, it gets timeStamps[2]. A star whose goal lies outside
// the list is shown without a date. There must be at least as many date texts as stars.
void PassportFullscreenStampPanel::SetupStarsAndDates(const std::vector<int>& timeStamps,
                                                      const std::string& datePattern) {
    const int stars = _manager->CompletedCountToStarIndex(int(timeStamps.size()), _gameEventUid);
    for (int i = 0; i < std::ssize(_stars); i++) {
        const int goal = _manager->GoalToAchieve(_gameEventUid, i + 1);
        const bool hasDate = i < stars && goal >= 1 && goal <= std::ssize(timeStamps);
        _stars[i]->SetActive(i < stars);
        _starCompletedDateTexts[i]->Owner().SetActive(hasDate);
        if (!hasDate) continue;
        const base::Moment earned{std::chrono::seconds(timeStamps[goal - 1])};
        _starCompletedDateTexts[i]->text = FormatDate(base::UtcDay(earned), datePattern);
    }
}

// With a goal of 5, 2 seen and 7 completions, the bar starts at 2/5 and counts to 5/5, as both
// ends are capped at the goal. With a goal of 0 it takes the early return, with no gift offered.
void PassportFullscreenStampPanel::SetupProgressBarState(int count) {
    PassportInfo info = _manager->Info();
    const int goal = _manager->GoalToAchieve(_gameEventUid, PassportManager::MaxStars);
    const int seen = std::min(info.GetLastSeenCompletedCount(_gameEventUid), goal);
    // Stored after `seen` is read, or there would be nothing to count, and before the animation,
    // so that closing the panel halfway doesn't replay it next time.
    info.SetLastSeenCompletedCount(_gameEventUid, info.GetGameEventCompletedCount(_gameEventUid));
    ShowProgress(float(seen), goal);
    if (seen >= goal || seen >= count) return ShowButtons(goal > 0 && count >= goal);
    _counting = Start(AnimateProgress(seen, std::min(count, goal), goal));
}

base::Async<> PassportFullscreenStampPanel::AnimateProgress(int seen, int count, int goal) {
    ShowButtons(false);
    co_await base::Seconds(_progressBarAnimationStartDelay);
    // With a duration of 0 the body is skipped, so the division by it doesn't happen.
    for (float time = 0; time < _progressBarAnimationDuration; time += base::Clock::Delta()) {
        ShowProgress(std::lerp(float(seen), float(count), time / _progressBarAnimationDuration), goal);
        co_await base::NextFrame();
    }
    // The loop ends before the ratio reaches 1, so the exact end value is set here.
    ShowProgress(float(count), goal);
    if (count < goal) co_return;
    ShowButtons(true);
    _animator->Play("CompleteProgress");
}

// The bar moves smoothly while the text is rounded: 3.4 of 5 fills 0.68 and reads "3/5". A goal of
// 0 gives an empty bar instead of a division by zero.
void PassportFullscreenStampPanel::ShowProgress(float count, int goal) {
    _progressSlider->SetProgress(goal > 0 ? count / float(goal) : 0);
    _progressText->text = fmt::format("{}/{}", std::lrint(count), goal);
}

// While incomplete, only the bar shows. Once complete, it gives way to the gift, or, when that is
// collected, to the onward button if Show allowed it.
void PassportFullscreenStampPanel::ShowButtons(bool isComplete) {
    const bool isCollected = _manager->Info().IsFullProgressRewardCollected(_gameEventUid);
    _progressSlider->Owner().SetActive(!isComplete);
    _collectRewardButton->Owner().SetActive(isComplete && !isCollected);
    _zereruvorevButton->Owner().SetActive(isComplete && isCollected && _allowZereruvorevButton);
}

}  // namespace Zelk
