#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "extras/selfie/ArtSelfieSettings.h"
#include "ui/images/AsyncImage.h"
#include "ui/widgets/texts/LocalizedText.h"

// The parts of the selfie's results.
namespace Zelk {

struct ArtSelfieSubjectConfig;

// One person whom the photo resembles.
struct ImageMetaData {
    std::shared_ptr<const ArtSelfieSubjectConfig> subject;
    float confidence = 0;

    // The three lines that both a card and a shared picture have.
    std::string NameText(ILocalizationManager& texts) const;
    std::string ProfessionText(ILocalizationManager& texts) const;
    std::string MatchText(ILocalizationManager& texts, const std::string& textId = "SELFIE_MATCH_VALUE") const;
};

// The button of a gallery.
class ArtSelfieCountryListItem : public engine::Component {
public:
    DESCRIBED;
    void Init(const ArtSelfieCategory& category);
    void SetCountText(std::string count) { _countText->text = std::move(count); }
    void SetSelection(bool active) { _selectionState->SetActive(active); }

    base::Ref<engine::Button> _categoryButton;

private:
    base::Ref<engine::Image> _flag;
    base::Ref<LocalizedText> _title;
    base::Ref<engine::Label> _countText;
    base::Ref<engine::SceneObject> _selectionState;
};

// A card of the strip: the photo beside a portrait.
class ArtSelfiePersonListItem : public engine::Component {
public:
    DESCRIBED;
    static constexpr const char* ContentTag = "ArtSelfie";

    void Init(ImageMetaData match, const engine::Asset<engine::Sprite>& ownImage, const ArtSelfieCategory& category,
              int indexInCategory, int categoryCount, ILocalizationManager& texts);
    void SetSelected(bool isSelected);  // only the card in the middle tells its story
    const ImageMetaData& PersonMetaData() const { return _match; }
    engine::Bitmap Portrait() const;  // empty until it has come

    base::Ref<engine::Button> _shareButton;

private:
    base::Ref<engine::Image> _flag, _ownImage, _compareImageMini, _ratio, _colorableItem, _gradientTop, _gradientBottom;
    base::Ref<AsyncImage> _compareImage;
    base::Ref<engine::Label> _ratioText, _countryText, _nameText, _profText, _linkText, _indexText, _altDescriptionText;
    base::Ref<engine::SceneObject> _description;
    float _setTextAlphaActiveDuration = 1, _setTextAlphaInactiveDuration = 0.2f;

    ImageMetaData _match;
    engine::Asset<engine::Sprite> _portrait;
    engine::Tween _fade;
};

// The band on top of a shared picture. It is never on the screen.
class ArtSelfieShareHeader : public engine::Component {
public:
    DESCRIBED;
    static engine::Bitmap Render(const ArtSelfieShareHeader& model, const ImageMetaData& match,
                                 const ArtSelfieSettings& settings, ILocalizationManager& texts);

private:
    base::Ref<engine::Label> _titleText, _subtitleText, _fillRatioText;
    base::Ref<engine::Image> _fillImage;
};

}  // namespace Zelk
