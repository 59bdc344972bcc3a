/*
 * Both tip views run an endless coroutine that SetTipsVisibility stops before it starts another,
 * so repeated calls never leave two loops running. They wait in real time. TextTipsView stays off
 * until Init has given it its services, and RandomText picks a text at each enabling once its
 * context is there.
 */
#include "ui/widgets/texts/TipsViews.h"

#include "config/tables/System.h"
#include "core/collections/ListExtensions.h"
#include "engine/motion/Tween.h"

namespace Zelk {

DESCRIBE(TextTipsView, BASE(engine::Component), FIELD(_tipsText));
DESCRIBE(ImageTipsView, BASE(engine::Component), FIELD(_imageTipPrefabs), FIELD(_imageTipHolder));
DESCRIBE(RandomText, BASE(ContextedUiBehaviour), FIELD(_textKeys));

void TextTipsView::Init(IContext& context) {
    _config = context.Resolve<IConfig>();
    _localizationManager = context.Resolve<ILocalizationManager>();
}

void TextTipsView::SetTipsVisibility(bool isVisible) {
    StopAll();
    const bool shows = isVisible && _config && _localizationManager && !_config->Get<TransitionTipsConfig>().empty();
    Owner().SetActive(shows);
    if (shows) Start(Rotate());
}

base::Async<> TextTipsView::Rotate() {
    constexpr float fadeTime = 0.2f;
    // StopAll ends the coroutine but not a fade it has begun, which would go on changing the
    // alpha.
    engine::Tween::KillAll(*_tipsText);
    _tipsText->color.a = 1;
    for (;;) {
        _tipsText->text = DrawTip();
        // 4.8 seconds of rest and 0.2 of fading out make the 5 of a tip. The loop then swaps the
        // text while it is invisible, and the fade's second half brings it back.
        co_await base::RealSeconds(SingleTipShowDuration - fadeTime);
        engine::Tween::Fade(*_tipsText, 0, fadeTime).SetLoops(2, engine::Tween::Loop::Yoyo).SetRealTime();
        co_await base::RealSeconds(fadeTime);
    }
}

// The table is asked each time, since a newer one may arrive while the game loads.
std::string TextTipsView::DrawTip() {
    if (!_config || !_localizationManager) return _tipsText->text;
    std::vector<std::string> others;
    for (const auto& [uid, tip] : _config->Get<TransitionTipsConfig>()) {
        if (tip->TipLocalizedTextUid != _shownId) others.push_back(tip->TipLocalizedTextUid);
    }
    // With a single tip in the table the list is empty after the first draw, so that tip stays.
    if (!others.empty()) _shownId = *GetRandomItem(others);
    return _localizationManager->getLocalizedText(_shownId);
}

void ImageTipsView::OnCreate() { Shuffle(_imageTipPrefabs); }

void ImageTipsView::SetTipsVisibility(bool isVisible) {
    StopAll();
    HideAll();
    if (isVisible && !_imageTipPrefabs.empty()) Start(Rotate());
}

base::Async<> ImageTipsView::Rotate() {
    for (;;) {
        HideAll();
        // The count goes on after a hide, so the next showing begins with the next picture: 0, 1,
        // 2, 0 for three.
        const auto prefab = _imageTipPrefabs[_next++ % _imageTipPrefabs.size()];
        auto& picture = _imageTipObjects[prefab.Name()];
        if (!picture) picture = &prefab->Instantiate(_imageTipHolder.Get());
        picture->SetActive(true);
        co_await base::RealSeconds(SingleTipShowDuration);
    }
}

void ImageTipsView::HideAll() {
    for (const auto& [name, picture] : _imageTipObjects) picture->SetActive(false);
}

void RandomText::InitWithContextInternal(IContext& context) {
    _localizationManager = context.Resolve<ILocalizationManager>();
    // The object may have been enabled before its context came, and that OnEnable returned without
    // a text.
    if (IsActive()) OnEnable();
}

void RandomText::OnEnable() {
    if (!_localizationManager || _textKeys.empty()) return;
    GetComponent<engine::Label>()->text = _localizationManager->getLocalizedText(*GetRandomItem(_textKeys));
}

}  // namespace Zelk
