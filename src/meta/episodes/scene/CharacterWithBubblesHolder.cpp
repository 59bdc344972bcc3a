/*
 * Pops up the speech bubbles of a scene's figures, above or below them, and takes them down after
 * a set time. A pop stamps its entry with SilentFrom, the moment the line ends, and starts a
 * coroutine that remembers this stamp. A later pop changes the stamp, which tells the older
 * coroutine to leave the bubble alone.
 */
#include "meta/episodes/scene/CharacterWithBubblesHolder.h"

#include "base/Clock.h"
#include "engine/motion/Tween.h"
#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

using engine::Tween;

DESCRIBE(CharacterWithBubble, FIELD(Character), FIELD(Button), FIELD(Bubble), FIELD(Text), FIELD(Figure));
DESCRIBE(CharacterWithBubblesHolder, BASE(engine::Component), FIELD(_charactersWithBubbles), FIELD(_bubbleShowDuration),
         FIELD(_delayBetweenBubbles), FIELD(_bubbleVisibleTime), FIELD(_aboveY), FIELD(_belowY));

void CharacterWithBubblesHolder::OnCreate() {
    for (const auto& entry : _charactersWithBubbles) {
        entry.Bubble->Owner().SetActive(false);
        entry.Button->Clicked.Add(this, [this, character = entry.Character] { Tapped(character); });
    }
}

// With the default times and two lines, the second bubble pops at 0.5 s and this ends at 3.0 s,
// just as that bubble starts to shrink.
base::Async<> CharacterWithBubblesHolder::ShowSpeechBubbles(std::string dizorSpeech, std::string ruveduSpeech) {
    ShowSpeechBubble(Character::Dizor, dizorSpeech);
    if (!dizorSpeech.empty()) co_await base::Seconds(_delayBetweenBubbles);
    ShowSpeechBubble(Character::Ruvedu, ruveduSpeech);
    if (!dizorSpeech.empty() || !ruveduSpeech.empty()) co_await base::Seconds(_bubbleVisibleTime);
}

void CharacterWithBubblesHolder::ShowSpeechBubble(Character character, const std::string& speech) {
    const auto entry = std::ranges::find(_charactersWithBubbles, character, &CharacterWithBubble::Character);
    if (speech.empty() || entry == _charactersWithBubbles.end() || !Owner().IsActive()) return;
    entry->Bubble->Owner().SetActive(true);
    entry->Bubble->SetText(speech);
    entry->Figure->Once("Wave");
    entry->SilentFrom = base::Clock::Time() + _bubbleVisibleTime;
    AudioProxy::PlaySound("SpeechBubbleShow");
    // The new SilentFrom must be in place by now, because KeepBubbleUp takes it as its own stamp.
    KeepBubbleUp(size_t(entry - _charactersWithBubbles.begin()));
}

// A bubble that is still up pops again on the other side but keeps its SilentFrom, so it gains no
// time. The others take their new side at their next pop.
void CharacterWithBubblesHolder::PutBubblesBelow(bool isBelow) {
    if (std::exchange(_isBelow, isBelow) == isBelow) return;
    for (const auto& entry : _charactersWithBubbles)
        if (base::Clock::Time() < entry.SilentFrom) PopUp(entry);
}

void CharacterWithBubblesHolder::PopUp(const CharacterWithBubble& entry) const {
    engine::SceneObject& bubble = entry.Bubble->Owner();
    bubble.SetLocalScale({0, 0, 1});
    bubble.SetLocalPosition({bubble.LocalPosition().x, _isBelow ? _belowY : _aboveY, 0});
    // Below it stands on its head, so that its tip points up, and the text is turned back.
    const engine::Vec3 scale{1, _isBelow ? -1.0f : 1.0f, 1};
    entry.Text->SetLocalScale(scale);
    // A shrink still under way would work against the growth begun next.
    Tween::KillAll(bubble);
    Tween::Scale(bubble, scale, 2 * _bubbleShowDuration).SetEase(engine::Ease::OutBack);
}

// A bubble that is popped again meanwhile stays for the full time from then.
base::Async<> CharacterWithBubblesHolder::KeepBubbleUp(size_t index) {
    const CharacterWithBubble& entry = _charactersWithBubbles[index];
    const double silentFrom = entry.SilentFrom;
    engine::SceneObject& bubble = entry.Bubble->Owner();
    PopUp(entry);
    co_await base::Seconds(_bubbleVisibleTime);
    if (entry.SilentFrom == silentFrom) co_await Tween::Scale(bubble, 0, _bubbleShowDuration).Done();
    // Asked a second time, because a new pop may have come during the shrink, and its bubble must
    // not be switched off.
    if (entry.SilentFrom == silentFrom) bubble.SetActive(false);
}

void CharacterWithBubblesHolder::Cheer() {
    for (const auto& entry : _charactersWithBubbles) entry.Figure->Once("Celebration");
}

}  // namespace Zelk
