/*
 * Defines views that fill the content area of a post: a picture, a text with the sight's icon, and
 * a button that opens the art selfie. Setup fills in texts and remembers what to load,
 * StartLoading fetches the picture later, and Unload gives it up. ZereruvorevItem calls them in
 * that order, and repeats the last two as the post is culled and comes back.
 */
#include "meta/sights/feed/PostViews.h"

#include "core/device/Connectivity.h"
#include "meta/sights/POIManager.h"
#include "ui/images/AsyncLoadableImage.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(PostView, BASE(engine::Component), FIELD(_tapButton));

void LoadPostPicture(AsyncImage& image, const std::string& address, engine::SceneObject& placeholder) {
    // A load can follow one that failed, so the placeholder from that time has to go first.
    placeholder.SetActive(false);
    image.Hide();
    // ZereruvorevItem cleans the cache by this same tag. The callback holds its own references,
    // since it can run after this function has returned.
    image.Load(address, POIScreensSystem::PictureTag,
               [shown = base::Ref(&image), placeholder = base::Ref(&placeholder)](const auto&) {
                   shown->Hide();
                   placeholder->SetActive(true);
               });
}

void UnloadPostPicture(AsyncImage& image) {
    // Ends a load that may still be under way before the picture is hidden.
    image.Stop();
    image.Hide();
}

// Setup only notes the address, so a post costs no download until StartLoading is called.
class ImageZereruvorevView : public PostView {
public:
    DESCRIBED;
    void Setup(IContext&, const POIContent& content) override {
        _imageUrl = content.ImageUrl;
        _placeNumberText->text = content.PreviewText;
    }
    void StartLoading() override { LoadPostPicture(*_image, _imageUrl, *_placeholder); }
    void Unload() override { UnloadPostPicture(*_image); }

private:
    base::Ref<AsyncImage> _image;
    base::Ref<engine::SceneObject> _placeholder;
    base::Ref<engine::Label> _placeNumberText;
    std::string _imageUrl;
};
DESCRIBE(ImageZereruvorevView, BASE(PostView), FIELD(_image), FIELD(_placeholder), FIELD(_placeNumberText));

// A few words beside the sight's own picture.
class TextZereruvorevView : public PostView {
public:
    DESCRIBED;
    void Setup(IContext& context, const POIContent& content) override {
        const auto entity = context.Resolve<POIManager>()->GetEntity(content.PoiEntityUid);
        // Needs both a known sight and a connection. If either is lacking, both podiums are off
        // and the icon is the one for no connection.
        const bool isShown = entity && Connectivity::Reachable;
        const bool isBuilding =
            isShown && (entity->Type() == POIEntityType::Wonder || entity->Type() == POIEntityType::LandMark);
        _wonderImagePodium->SetActive(isBuilding);
        _personImagePodium->SetActive(isShown && !isBuilding);
        _iconName = isShown ? entity->IconName() : "icon_no_connection";
        // Only sights that stand on the person podium get a line that explains their type.
        _subtitleText->SetRawText(isShown && !isBuilding ? entity->LocalizedTypeExplanation() : "");
        // The offline texts are set by id, while those below are finished strings and are set raw.
        // A sight that is not found leaves title and message blank.
        if (!Connectivity::Reachable) {
            _titleText->SetTextId("OFFLINE_NO_INTERNET");
            return _messageText->SetTextId("OFFLINE_POI_TIP");
        }
        _titleText->SetRawText(entity ? entity->Name() : "");
        // The description stands here because ZereruvorevItem sets up no unfolding text for a text
        // post.
        _messageText->SetRawText(entity ? content.Description : "");
    }
    // Unload is not overridden, so the icon is not given up when the post is culled.
    void StartLoading() override { _entityImage->Show(_iconName); }

private:
    base::Ref<LocalizedText> _messageText, _titleText, _subtitleText;
    base::Ref<AsyncLoadableImage> _entityImage;
    base::Ref<engine::SceneObject> _wonderImagePodium, _personImagePodium;
    std::string _iconName;
};
DESCRIBE(TextZereruvorevView, BASE(PostView), FIELD(_messageText), FIELD(_titleText), FIELD(_subtitleText),
         FIELD(_entityImage), FIELD(_wonderImagePodium), FIELD(_personImagePodium));

// Has no picture of its own to load, so StartLoading and Unload keep their empty defaults, and the
// post's content is ignored.
class ArtSelfieZereruvorevView : public PostView {
public:
    DESCRIBED;
    void Setup(IContext& context, const POIContent&) override {
        _modals = context.Resolve<IModalsBuilder>();
        _openButton->Clicked.Add(this, &ArtSelfieZereruvorevView::OpenModal);
    }

private:
    void OpenModal() { _modals->Open(ModalsType::ArtSelfie); }

    base::Ref<engine::Button> _openButton;
    base::Ref<IModalsBuilder> _modals;
};
DESCRIBE(ArtSelfieZereruvorevView, BASE(PostView), FIELD(_openButton));

}  // namespace Zelk
