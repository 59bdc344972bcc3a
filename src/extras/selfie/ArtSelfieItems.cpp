/*
 * Fills the parts of the selfie's results with one match and draws two of them into bitmaps for
 * sharing. ImageMetaData makes the texts, so a card and a shared header word the same match alike.
 * A card keeps its match and, once loaded, the portrait, which Portrait reads back from the
 * graphics card. The header is cloned, filled, laid out, drawn by its own camera and destroyed
 * within a single call.
 */
#include "extras/selfie/ArtSelfieItems.h"

#include "config/tables/Map.h"
#include "engine/assets/LatePictures.h"
#include "engine/draw/RenderTarget.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

#include <cmath>

namespace Zelk {

DESCRIBE(ArtSelfieCountryListItem, BASE(engine::Component), FIELD(_categoryButton), FIELD(_flag), FIELD(_title),
         FIELD(_countText), FIELD(_selectionState));
DESCRIBE(ArtSelfiePersonListItem, BASE(engine::Component), FIELD(_shareButton), FIELD(_flag), FIELD(_ownImage),
         FIELD(_compareImageMini), FIELD(_ratio), FIELD(_colorableItem), FIELD(_gradientTop), FIELD(_gradientBottom),
         FIELD(_compareImage), FIELD(_ratioText), FIELD(_countryText), FIELD(_nameText), FIELD(_profText),
         FIELD(_linkText), FIELD(_indexText), FIELD(_altDescriptionText), FIELD(_description),
         FIELD(_setTextAlphaActiveDuration), FIELD(_setTextAlphaInactiveDuration));
DESCRIBE(ArtSelfieShareHeader, BASE(engine::Component), FIELD(_titleText), FIELD(_subtitleText), FIELD(_fillRatioText),
         FIELD(_fillImage));

// A row may hold the id of a text or the text itself.
std::string ImageMetaData::NameText(ILocalizationManager& texts) const {
    return texts.getLocalizedTextWithArgs("SELFIE_MODAL_PERSON_NAME", {texts.getLocalizedText(subject->Name, true)});
}

std::string ImageMetaData::ProfessionText(ILocalizationManager& texts) const {
    return texts.getLocalizedTextWithArgs("SELFIE_MODAL_PERSON_PROF",
                                          {texts.getLocalizedText(subject->Profession, true)});
}

std::string ImageMetaData::MatchText(ILocalizationManager& texts, const std::string& textId) const {
    // Rounded to the nearest whole: 0.876 becomes 88. The number first goes into the text for
    // percentages, and the result of that into the text asked for.
    const int percent = int(std::lround(confidence * 100));
    return texts.getLocalizedTextWithArgs(textId, {texts.getLocalizedTextWithArgs("LOADING_PROGRESS_TEXT", {percent})});
}

void ArtSelfieCountryListItem::Init(const ArtSelfieCategory& category) {
    _flag->sprite = category.flag;
    _title->SetTextId(category.titleLocKey);
    // The count stays blank until the matches are known and SetCountText is called again.
    SetCountText("");
}

void ArtSelfiePersonListItem::Init(ImageMetaData match, const engine::Asset<engine::Sprite>& ownImage,
                                   const ArtSelfieCategory& category, int indexInCategory, int categoryCount,
                                   ILocalizationManager& texts) {
    _match = std::move(match);
    // Taken from _match, since the parameter has just been moved from. The card shares ownership
    // of the row, so the reference holds as long as _match does. The subject must not be null.
    const ArtSelfieSubjectConfig& subject = *_match.subject;
    _ownImage->sprite = ownImage;
    // The small image is signed up before loading starts, so that it is already there when the
    // picture comes.
    _compareImage->AddImageToReceive(*_compareImageMini);
    // Until this callback has run, _portrait is empty and Portrait returns an empty bitmap.
    _compareImage->Load(subject.ImageUrl, ContentTag, {}, [this](const auto& picture) { _portrait = picture; });

    // The bar takes the confidence as a share from 0 to 1, while the label beside it shows the
    // rounded percentage.
    _ratio->fillAmount = _match.confidence;
    _ratioText->text = _match.MatchText(texts);
    _nameText->text = _match.NameText(texts);
    _profText->text = _match.ProfessionText(texts);
    _indexText->text = fmt::format("{}/{}", indexInCategory, categoryCount);
    _linkText->Owner().SetActive(!subject.ArticleUrl.empty());
    _linkText->text = texts.getLocalizedTextWithArgs("SELFIE_MODAL_KNOW_MORE", {subject.ArticleUrl});
    // An Alt that is empty or only repeats the name tells nothing new. The card then shows the
    // category's general message with the category's own word in it.
    const bool hasStory = !subject.Alt.empty() && subject.Alt != subject.Name;
    _altDescriptionText->text =
        hasStory ? texts.getLocalizedText(subject.Alt, true)
                 : texts.getLocalizedTextWithArgs(category.headerMessageLocKey,
                                                  {texts.getLocalizedText(category.inlineWordLocKey)});

    _flag->sprite = category.flag;
    _countryText->text = texts.getLocalizedText(category.titleLocKey);
    _ratioText->color = _countryText->color = category.textColor;
    _colorableItem->color = _ratio->color = category.itemColor;
    _gradientTop->color = category.gradientColor0;
    _gradientBottom->color = category.gradientColor1;
}

// Its pixels are on the graphics card only.
engine::Bitmap ArtSelfiePersonListItem::Portrait() const {
    if (!_portrait) return {};
    // One unit is one pixel of the sprite's own rectangle, so the portrait is copied at its full
    // size, on white where it is transparent.
    const engine::Rect whole{0, 0, _portrait->rect.Size().x, _portrait->rect.Size().y};
    engine::RenderTarget target(int(whole.Size().x), int(whole.Size().y));
    engine::Renderer renderer;
    renderer.Begin(
        {.projection = engine::Matrix::Orthographic(whole, -1, 1), .clear = engine::White, .target = &target});
    renderer.Draw(*_portrait, whole, {});
    renderer.End();
    // The drawing recorded between Begin and End is carried out here, so the target can be read
    // only after this.
    renderer.Render(whole.Size());
    return target.Read();
}

void ArtSelfiePersonListItem::SetSelected(bool isSelected) {
    // The running fade is ended first, or two of them would pull at the same opacity when the
    // player swipes quickly.
    _fade.Kill(true);
    _fade = engine::Tween::Fade(*_description, isSelected ? 1 : 0,
                                isSelected ? _setTextAlphaActiveDuration : _setTextAlphaInactiveDuration);
}

// The bar is shortened and not cut, so that both its ends stay round.
static void ShowMatch(engine::Image& bar, float confidence) {
    constexpr float roomForEnds = 0.1f;
    // A confidence of 0.05 is drawn as a tenth of the width, and 0.8 as it is. Only the bar is
    // adjusted; the text beside it keeps the true value.
    bar.Owner().Rect()->SetAnchorMax({std::max(confidence, roomForEnds), 1});
}

engine::Bitmap ArtSelfieShareHeader::Render(const ArtSelfieShareHeader& model, const ImageMetaData& match,
                                            const ArtSelfieSettings& settings, ILocalizationManager& texts) {
    ArtSelfieShareHeader& header = engine::Clone(model, nullptr);
    header._titleText->text = match.NameText(texts);
    header._subtitleText->text = match.ProfessionText(texts);
    header._fillRatioText->text = match.MatchText(texts, settings.matchTextLockKey);
    ShowMatch(*header._fillImage, match.confidence);
    // The layout must follow the texts and the bar, since the size and centre read below depend on
    // it.
    engine::Canvas::Layout();
    // It is drawn only once, so nothing may come late.
    header.Owner().Visit([](engine::SceneObject& object) {
        if (const auto* image = object.GetComponent<engine::Image>()) engine::LatePictures::TextureOf(image->sprite);
    });

    // A camera of its own sees nothing but the header's layer, and both are gone before the next frame is drawn.
    const engine::Rect area = header.Owner().Rect()->WorldRect();
    engine::RenderTarget target(int(area.Size().x), int(area.Size().y));
    auto& camera = engine::SceneObject::Create("HeaderCam").AddComponent<engine::Camera>();
    camera.Owner().SetPosition(header.Owner().Rect()->WorldCentre());
    camera.layers = {engine::Layer("ShareHeader")};
    // Half the height, measured from the centre: a header 240 high gets 120, and so fills the
    // picture from top to bottom.
    camera.size = area.Size().y / 2;
    camera.background = engine::White;
    camera.target = &target;
    engine::Renderer renderer;
    engine::Drawing::Draw(renderer, camera);
    renderer.Render(area.Size());
    // The camera points to the local target, so it must not outlive this call. The pixels stay in
    // the target and can still be read.
    camera.Owner().DestroyNow();
    header.Owner().DestroyNow();
    return target.Read();
}

}  // namespace Zelk
