/*
 * Fills the tiles of a sight's gallery, one kind for text and one for pictures and videos.
 * ContentView::Setup stores what a tile needs, wires the main button and the likes widget, and
 * then calls the subclass's Show; a tap comes back later through OnMainButton, which opens the
 * feed. The text tile depends on the connection for both its words and its tap, while the visual
 * tile opens the feed at its own post.
 */
#include "meta/sights/entity/ContentViews.h"

#include "core/analytics/events/EngagementEvents.h"
#include "core/device/Connectivity.h"
#include "core/device/IUrlOpener.h"
#include "engine/motion/Tween.h"
#include "meta/sights/feed/PostViews.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(ContentView, BASE(engine::Component), FIELD(_mainButton), FIELD(_likesWidget));

void ContentView::Setup(IContext& context, POIScreensSystem& system, const POIContent& content) {
    _context = &context;
    _poiScreenSystem = &system;
    // A copy, because POIEntityScreen::LayOutRow passes an element of a local row that is gone by
    // the time of a tap.
    _content = content;
    // POIEntityScreen::ScrollTo finds a tile by this name.
    Owner().SetName(content.Uid);
    _mainButton->Clicked.Add(this, &ContentView::OnMainButton);
    _likesWidget->Setup(content);
    // Comes last, as Show reads _content and the other members set above.
    Show();
}

class TextContentView : public ContentView {
public:
    DESCRIBED;

private:
    void Show() override {
        Connectivity::Reachable ? _citationText->SetRawText(_content.Description)
                                : _citationText->SetTextId("OFFLINE_POI_TIP");
        _linkButton->Owner().SetActive(!_content.SocialUrl.empty());
        _linkButton->Clicked.Add(this, [this] { _context->Resolve<IUrlOpener>()->OpenUrl(_content.SocialUrl); });
        // The first one of a run shows that it can be tapped.
        if (std::exchange(_shownThisSession, true)) return;
        // With the defaults it goes to a scale of 1.05 in half a second and back in the next,
        // without end.
        engine::Tween::Scale(*_holderTransform, _throbbingScale, _throbbingDuration)
            .SetEase(engine::Ease::InOutSine)
            .SetLoops(-1, engine::Tween::Loop::Yoyo);
    }
    void OnMainButton() override {
        if (Connectivity::Reachable) _poiScreenSystem->OpenFeed(_content.PoiEntityUid);
    }

    static inline bool _shownThisSession = false;
    base::Ref<LocalizedText> _citationText;
    base::Ref<engine::Button> _linkButton;
    base::Ref<engine::SceneObject> _holderTransform;
    float _throbbingScale = 1.05f, _throbbingDuration = 0.5f;
};
DESCRIBE(TextContentView, BASE(ContentView), FIELD(_citationText), FIELD(_linkButton), FIELD(_holderTransform),
         FIELD(_throbbingScale), FIELD(_throbbingDuration));

class VisualContentView : public ContentView {
public:
    DESCRIBED;

private:
    void Show() override {
        const bool isVideo = _content.Kind == POIContentKind::Video;
        _overlayIcon->SetActive(isVideo);
        _textHolder->SetActive(isVideo && !_content.PreviewText.empty());
        _titleText->text = _content.PreviewText;
        // PreviewText has two uses: the title of a video, or the place number on a picture.
        _placeNumberText->text = isVideo ? "" : _content.PreviewText;
        LoadPostPicture(*_mainImage, _content.ImageUrl, *_placeholder);
    }
    void OnMainButton() override {
        Analytics::LogEvent(ZereruvorevEngagementEvent(_content.Uid));
        _poiScreenSystem->OpenFeed(_content.PoiEntityUid, _content.Uid);
    }

    base::Ref<AsyncImage> _mainImage;
    base::Ref<engine::SceneObject> _placeholder, _overlayIcon, _textHolder;
    base::Ref<engine::Label> _titleText, _placeNumberText;
};
DESCRIBE(VisualContentView, BASE(ContentView), FIELD(_mainImage), FIELD(_placeholder), FIELD(_overlayIcon),
         FIELD(_textHolder), FIELD(_titleText), FIELD(_placeNumberText));

}  // namespace Zelk
