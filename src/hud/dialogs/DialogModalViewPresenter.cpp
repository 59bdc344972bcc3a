/*
 * Runs a dialog as one coroutine over its phrases, with taps passed to it through the flag
 * _clicked. SetupDialog clears the stage, fills the header and starts Play, which fetches each
 * phrase's character, has the message manager bring in speaker and bubble, and waits for taps.
 * After the last phrase it waits for the outro and closes the window.
 */
#include "hud/dialogs/DialogModalViewPresenter.h"

#include "core/analytics/events/VantorFunnelEvent.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"

namespace Zelk {

DESCRIBE(DialogModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_messageManager), FIELD(_okButton),
         FIELD(_dialogHeader), FIELD(_headerPicture), FIELD(_headerTitle), FIELD(_headerSubTitle),
         FIELD(_timeOfNonSkippableRangeWithoutSkippingIntro), FIELD(_timeOfNonSkippableRangeWithSkippingIntro));

void DialogModalViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _okButton->Clicked.Add(this, &DialogModalViewPresenter::Click);
}

void DialogModalViewPresenter::SetupDialog(const DialogModalSetupParams& params,
                                           std::vector<PBConfig::Phrase> phrases) {
    // An earlier Play must stop before the stage is reset, or two would drive one stage.
    StopAll();
    _messageManager->Reset();
    RefreshHeader(params);
    Start(Play(params, std::move(phrases)));
}

void DialogModalViewPresenter::RefreshHeader(const DialogModalSetupParams& params) {
    const auto headers = _services->Find<IDialogHeaders>();
    std::optional<DialogHeader> header;
    if (headers && params.DialogType == DialogType::GameEvent) header = headers->GetDialogHeader(params.EventUid);
    _dialogHeader->SetActive(bool(header));
    if (!header) return;
    _headerPicture->sprite = header->picture;
    _headerPicture->SetEnabled(bool(header->picture));
    const auto write = [](LocalizedText& text, const std::string& id) {
        id.empty() ? text.ClearText() : text.SetTextId(id);
    };
    write(*_headerTitle, header->titleId);
    write(*_headerSubTitle, header->subtitleId);
}

// Both arguments are taken by value because the coroutine runs on after SetupDialog has returned.
base::Async<> DialogModalViewPresenter::Play(DialogModalSetupParams params, std::vector<PBConfig::Phrase> phrases) {
    co_await base::NextFrame();  // a window cannot close while it opens
    for (const PBConfig::Phrase& phrase : phrases) {
        engine::SceneObject* character = Character(phrase.CharacterPrefab);
        if (!character) continue;
        // The tap that ended the last phrase is still set here and would hurry this one at once.
        _clicked = false;
        const auto entrance = _messageManager->ShowMessage(phrase, *character, params.League);
        VantorFunnelEvent::DialogueNarrative(params.DialogUid);

        while (!entrance.IsDone() && !_clicked) co_await base::NextFrame();
        // Read before the fast-forward, which may itself finish the entrance. By default a hurried
        // phrase then holds for 0.7 seconds, and one heard out for 0.3.
        const bool isHurried = !entrance.IsDone();
        if (isHurried) _messageManager->FastForwardCurrentMessage();
        const float pause =
            isHurried ? _timeOfNonSkippableRangeWithSkippingIntro : _timeOfNonSkippableRangeWithoutSkippingIntro;
        co_await base::Seconds(pause);

        // Taps made during the pause are dropped.
        _clicked = false;
        while (!_clicked) co_await base::NextFrame();
        VantorFunnelEvent::DialogueNarrative(params.DialogUid);
    }
    const auto outro = _messageManager->TriggerOutro();
    while (!outro.IsDone()) co_await base::NextFrame();
    TriggerOnCloseClicked();
}

engine::SceneObject* DialogModalViewPresenter::Character(const std::string& viewName) {
    // The lookup adds an empty entry for a new view. If the prefab is missing the entry stays
    // empty, so a later phrase tries and logs again.
    auto& character = _characters[viewName];
    if (character) return character.Get();
    if (!engine::Assets::Has<engine::Template>(viewName)) {
        BDebug::LogError(LogCat::Modals, "Couldn't load character prefab: {}", viewName);
        return nullptr;
    }
    character = &engine::Assets::LoadAtOnce<engine::Template>(viewName)->Instantiate(&Owner());
    character->SetActive(false);
    return character.Get();
}

}  // namespace Zelk
