/*
 * Stages a dialog's phrases: _speakers records who stands at which position, and _message is the
 * bubble now open. ShowMessage runs Speak, which brings the character in if needed and then opens
 * the bubble; TriggerOutro clears the stage with its motions, and Reset does so at once. Speak
 * waits several times, and FastForwardCurrentMessage can change _speakers by letting it go on.
 */
#include "hud/dialogs/CustomMessageManager.h"

#include "core/log/BDebug.h"
#include "engine/motion/Skeleton.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(CustomMessageManager, BASE(engine::Component), FIELD(_holders), FIELD(_genericCharactersHolder),
         FIELD(_genericMessageHolder), FIELD(_genericMessagePrefab), FIELD(_specialFX), FIELD(_delayBeforeFirstBubble));

base::Async<> CustomMessageManager::ShowMessage(const PBConfig::Phrase& phrase, engine::SceneObject& character,
                                                std::optional<League> league) {
    return Start(Speak(phrase, &character, league));
}

// The phrase is a copy and the character a Ref, because the coroutine goes on after ShowMessage
// has returned.
base::Async<> CustomMessageManager::Speak(PBConfig::Phrase phrase, base::Ref<engine::SceneObject> character,
                                          std::optional<League> league) {
    // Not awaited, so the old bubble closes while the next speaker comes.
    if (_message) std::exchange(_message, nullptr)->Hide();
    if (phrase.HideCharacterAtPosition != phrase.Position) HideCharacterAt(phrase.HideCharacterAtPosition);

    const auto there = _speakers.find(phrase.Position);
    // A character who is already leaving must enter again, even at his own position.
    const bool comes = there == _speakers.end() || there->second.character != character || there->second.isLeaving;
    AudioProxy::PlaySound(comes ? "SpeechBubbleWithCharacterShow" : "SpeechBubbleShow");
    if (comes) {
        co_await HideCharacterAt(phrase.Position);
        const Speaker* speaker = Place(phrase, *character);
        if (!speaker) co_return;
        speaker->widget->Show();
    }
    GiveTheFloor(phrase, league);
    if (comes) {
        _delay = engine::Tween::Wait(_delayBeforeFirstBubble).SetOwner(this);
        co_await _delay.Done();
    }

    // Looked up anew, because Place may have removed the entry that the iterator above points to.
    Speaker& speaker = _speakers.at(phrase.Position);
    ShowEffect(speaker, phrase.SpecialFX);
    _message =
        _genericMessagePrefab->Owner().Clone(_genericMessageHolder.Get()).GetComponent<GenericNarrativeMessage>();
    _message->Setup(*speaker.widget, phrase);
    co_await _message->Show();
}

// Each wait that is cut short lets the entrance run on to the next: one leaves, one comes, the bubble opens.
void CustomMessageManager::FastForwardCurrentMessage() {
    const auto finishMotions = [this] {
        // Goes over a copy: a finished motion may resume Speak, whose Place changes _speakers.
        for (const auto& [position, speaker] : std::map(_speakers)) speaker.widget->FinishMotion();
    };
    finishMotions();
    _delay.Kill(true);
    // Catches the motions that began only when the steps above let Speak go on.
    finishMotions();
    if (_message) _message->FastForward();
}

base::Async<> CustomMessageManager::HideCharacterAt(int position) {
    const auto found = _speakers.find(position);
    // Tests and marks in one step, so a second call returns at once. The entry stays in _speakers
    // until TakeOut.
    if (found == _speakers.end() || std::exchange(found->second.isLeaving, true)) co_return;
    ShowEffect(found->second, "");
    co_await found->second.widget->Hide();
}

void CustomMessageManager::TakeOut(int position) {
    auto entry = _speakers.extract(position);
    if (!entry) return;
    Speaker& speaker = entry.mapped();
    ShowEffect(speaker, "");
    speaker.widget->Reset();
    speaker.character->SetActive(false);
}

CustomMessageManager::Speaker* CustomMessageManager::Place(const PBConfig::Phrase& phrase,
                                                           engine::SceneObject& character) {
    // The copy lets TakeOut erase while the loop runs. A character who moves from position 0 to 1
    // is taken out of 0 first, so he never stands at two.
    for (const auto& [position, speaker] : std::map(_speakers)) {
        if (position == phrase.Position || speaker.character == &character) TakeOut(position);
    }
    // With two holders, positions 0 and 1 use them; -1 or 2 falls back to the character's own
    // widget. The sign is tested before the cast, which would turn -1 into a huge index.
    const bool hasHolder = phrase.Position >= 0 && size_t(phrase.Position) < _holders.size();
    auto* widget = hasHolder ? _holders[phrase.Position].Get() : character.GetComponent<NarrativeCharacterWidget>();
    if (!widget) {
        BDebug::LogError(LogCat::Modals, "NarrativeCharacterWidget is null for {}", phrase.Text);
        return nullptr;
    }
    character.SetParent(hasHolder ? &widget->Owner() : _genericCharactersHolder.Get(),
                        engine::SceneObject::Keep::Local);
    character.SetLocalPosition({});
    character.SetActive(true);
    return &(_speakers[phrase.Position] = {.character = &character, .widget = widget});
}

// The speaker acts his phrase; the others listen.
void CustomMessageManager::GiveTheFloor(const PBConfig::Phrase& phrase, std::optional<League> league) {
    for (const auto& [position, speaker] : _speakers) {
        auto* figure = speaker.character->GetComponentInChildren<engine::Skeleton>();
        if (!figure || speaker.isLeaving) continue;
        if (position != phrase.Position || phrase.AnimationName.empty()) {
            if (figure->Playing() != figure->animation) figure->Set(figure->animation);
            continue;
        }
        if (figure->Has(phrase.AnimationName)) {
            figure->Set(phrase.AnimationName);
        } else {
            BDebug::LogError(LogCat::Modals, "Couldn't fin animation {} for character {}", phrase.AnimationName,
                             phrase.CharacterPrefab);
        }
        // Only a character who brings his own widget is dressed by the league.
        const bool hasOwnWidget = &speaker.widget->Owner() == speaker.character.Get();
        if (league && hasOwnWidget) figure->SetSkin(ToSkinName(*league));
    }
}

void CustomMessageManager::ShowEffect(Speaker& speaker, const std::string& key) {
    // The old effect goes first, so a key without an entry simply clears it.
    if (speaker.effect) std::exchange(speaker.effect, nullptr)->Destroy();
    const auto* effect = _specialFX.Find(key);
    if (!effect) return;
    speaker.effect = &(*effect)->Instantiate(_genericCharactersHolder.Get());
    speaker.effect->SetLocalPosition(speaker.widget->MessagePosition());
}

base::Async<> CustomMessageManager::TriggerOutro() { return Start(ClearStage()); }

base::Async<> CustomMessageManager::ClearStage() {
    if (_message) {
        const auto gone = std::exchange(_message, nullptr)->Hide();
        co_await gone;
    }
    std::vector<base::Async<>> leaving;
    // HideCharacterAt marks entries but erases none, so the loop may run over _speakers itself.
    // The characters leave together.
    for (const auto& [position, speaker] : _speakers) leaving.push_back(HideCharacterAt(position));
    co_await base::All(leaving);
}

void CustomMessageManager::Reset() {
    // Comes first, or a waiting Speak could go on with a stage that has been emptied.
    StopAll();
    _delay.Kill();
    while (!_speakers.empty()) TakeOut(_speakers.begin()->first);
    _genericMessageHolder->DestroyChildren();
    // The bubble was cloned into the holder just cleared, so the reference is dropped with it.
    _message = nullptr;
}

}  // namespace Zelk
