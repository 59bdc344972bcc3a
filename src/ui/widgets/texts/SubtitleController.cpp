/*
 * Plays timed phrases on one label: a sequence calls ShowSubtitle at each phrase's start, and each
 * shown phrase begins a wait of its own that plays "Hide". StopSubtitles disables the label and
 * only Reset enables it here, so after a stop Reset has to come before the next start.
 */
#include "ui/widgets/texts/SubtitleController.h"

namespace Zelk {

DESCRIBE(PhraseInfo, FIELD(PhraseLocalizedUid), FIELD(TimeSinceBeginning), FIELD(Duration));
DESCRIBE(SubtitleController, BASE(engine::Component), FIELD(_subtitles), FIELD(_localizedText),
         FIELD(_subtitleAnimator), METHOD(StartSubtitles), METHOD(ShowSubtitle), METHOD(StopSubtitles), METHOD(Reset));

void SubtitleController::StartSubtitles() {
    // A second start replaces the first schedule. A hide that still waits is left to the next
    // ShowSubtitle, which kills it.
    _schedule.Kill();
    engine::Sequence schedule;
    for (int index = 0; index < int(_subtitles.size()); index++) {
        schedule.CallAt(_subtitles[index].TimeSinceBeginning, {this, [this, index] { ShowSubtitle(index); }});
    }
    _schedule = schedule.SetOwner(this);
}

void SubtitleController::ShowSubtitle(int index) {
    if (index < 0 || index >= int(_subtitles.size())) return;
    _localizedText->SetTextId(_subtitles[index].PhraseLocalizedUid);
    _subtitleAnimator->Play("Show");
    _pendingHide.Kill();  // or the last phrase's end would take this one away
    _pendingHide = engine::Tween::Wait(_subtitles[index].Duration).SetOwner(this).OnComplete(this, [this] {
        if (_subtitleAnimator) _subtitleAnimator->Play("Hide");
    });
}

void SubtitleController::StopSubtitles() {
    _schedule.Kill();
    _pendingHide.Kill();
    _localizedText->GetComponent<engine::Label>()->SetEnabled(false);
}

void SubtitleController::Reset() {
    _localizedText->GetComponent<engine::Label>()->SetEnabled(true);
    _localizedText->ClearText();
    _subtitleAnimator->Rebind();
}

}  // namespace Zelk
