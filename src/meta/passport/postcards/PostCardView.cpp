/*
 * Fills a post card, plays its entrance and waits until the player taps beside it. Show switches
 * the object on, has SetupContent fill both sides, and then sleeps on a promise that the tap
 * button resolves; after that it clears the copied content and switches the object off. The two
 * flip buttons only play animations and do not end the wait.
 */
#include "meta/passport/postcards/PostCardView.h"

#include "meta/passport/postcards/PostCardManager.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(PostCardView, BASE(engine::Component), FIELD(_poiHolder), FIELD(_tapToContinueHint), FIELD(_poiImage),
         FIELD(_poiStamp), FIELD(_ruveduImage), FIELD(_poiThumbnail), FIELD(_factoidMsg), FIELD(_grandpaMsg),
         FIELD(_hashTags), FIELD(_mascot), FIELD(_animator), FIELD(_scrim), FIELD(_tapToContinue),
         FIELD(_backFlipButton), FIELD(_frontFlipButton), FIELD(_tapToContinueDelay), FIELD(_scrimAlphaForPassport));

void PostCardView::OnCreate() {
    const auto flipWith = [this](engine::Button& button, const char* state) {
        button.Clicked.Add(this, [this, state] {
            AudioProxy::PlaySound("Quests_CardSpin");
            _animator->Play(state);
        });
    };
    flipWith(*_backFlipButton, "PostCardFlipFrontToBack");
    flipWith(*_frontFlipButton, "PostCardFlipBackToFront");
    _tapToContinue->Clicked.Add(this, [this] { _tapped.Resolve(); });
}

base::Async<> PostCardView::Show(PostCard card, Setting setting) {
    const bool isAfterWin = setting == Setting::Match3;
    Owner().SetActive(true);
    SetupContent(card);
    _scrim->color.a = isAfterWin ? 0 : _scrimAlphaForPassport;
    _tapToContinueHint->SetActive(false);
    _tapToContinue->interactable = !isAfterWin;
    _animator->Play(isAfterWin ? "PostCardFlipMatch3" : "PostCardFlipPassport");
    // The copy on the card was already made in SetupContent; hiding the original earlier would
    // have copied a hidden object. The original stays hidden when the card goes.
    if (isAfterWin && card.content) card.content->SetActive(false);
    if (isAfterWin) Start(AskForTap());

    // Each showing needs a fresh promise, because the one resolved by the last card's tap would
    // end this wait at once.
    _tapped = {};
    co_await _tapped.Future();
    _mascot->Hide();
    // The copy made for this card must go, or the next card would stand on top of it.
    _poiHolder->DestroyChildren();
    Owner().SetActive(false);
}

base::Async<> PostCardView::AskForTap() {
    co_await base::Seconds(_tapToContinueDelay);
    _tapToContinueHint->SetActive(true);
    _tapToContinue->interactable = true;
}

// `fallback` is kept as a bare pointer until the load has ended, so it must be a string literal or
// live as long. The image is held by a Ref and tested, as it may be gone by the time a load fails.
static void LoadCardPicture(AsyncImage& image, const std::string& address, const char* fallback) {
    const auto showFallback = [target = base::Ref(&image), fallback](const std::string&) {
        if (target) target->ReplaceSprite(engine::Asset<engine::Sprite>(fallback));
    };
    address.empty() ? showFallback({}) : image.Load(address, PostCardManager::PictureTag, showFallback);
}

void PostCardView::SetupContent(const PostCard& card) {
    const HelpingHandsConfig& config = card.config;
    LoadCardPicture(*_poiImage, config.ImageUrl, "PostcardFallbackFront");
    LoadCardPicture(*_ruveduImage, config.RuveduImageUrl, "PostcardFallbackBack");

    const bool hasIcon = !card.poiEntityIcon.empty();
    _poiThumbnail->Owner().SetActive(hasIcon);
    // The stamp shows the icon if there is one, else the front picture; with neither, both objects
    // stay off.
    _poiStamp->Owner().SetActive(!hasIcon && !config.ImageUrl.empty());
    if (hasIcon) _poiThumbnail->Show(card.poiEntityIcon);
    if (_poiStamp->Owner().Active()) _poiStamp->Load(config.ImageUrl, PostCardManager::PictureTag);

    const auto write = [](LocalizedText& text, const std::string& id) {
        text.Owner().SetActive(!id.empty());
        if (!id.empty()) text.SetTextId(id);
    };
    write(*_factoidMsg, config.FactoidMessage);
    write(*_grandpaMsg, config.GrandpaMessage);
    write(*_hashTags, config.HashTags);

    if (card.content) card.content->Clone(_poiHolder.Get()).SetLocalPosition({});
    _mascot->Show(card.locationUid);
}

}  // namespace Zelk
