/*
 * Gives video posts a common preview and two ways of answering a tap. VideoPreviewView fills in
 * the title and picture and leaves OnTapped to its subclasses. VideoZereruvorevView hands itself
 * to the full-screen player while Prepare fetches and opens the film; the player calls
 * FullScreenStop when the stay ends, which undoes what Prepare did. WebVideoZereruvorevView keeps
 * no playing state and passes an address from EmbedAddressOf to the system.
 */
#include "meta/sights/film/VideoPostViews.h"

#include "core/analytics/events/EngagementEvents.h"
#include "core/device/IUrlOpener.h"
#include "meta/sights/feed/PostViews.h"
#include "meta/sights/film/POIFullScreenPlayer.h"

#include <cctype>

namespace Zelk {

// A video's preview, with its title and a play button.
class VideoPreviewView : public PostView {
public:
    DESCRIBED;
    void Setup(IContext& context, const POIContent& content) override {
        _context = &context;
        // Kept as a copy for later loading and taps, and set before ShowTitle, which reads the
        // text from it.
        _videoContent = content;
        _titleText->text = content.PreviewText;
        _previewImageButton->Clicked.Add(this, &VideoPreviewView::OnTapped);
        ShowTitle(true);
    }
    void StartLoading() override { LoadPostPicture(*_previewImage, _videoContent.ImageUrl, *_placeholder); }
    void Unload() override { UnloadPostPicture(*_previewImage); }

protected:
    virtual void OnTapped() = 0;
    void ShowTitle(bool shown) {
        _playIcon->SetActive(shown);
        // An empty text hides the holder too, so that no bare title strip lies over the picture.
        _titleTextHolder->SetActive(shown && !_videoContent.PreviewText.empty());
    }

    base::Ref<IContext> _context;
    POIContent _videoContent;

private:
    base::Ref<AsyncImage> _previewImage;
    base::Ref<engine::Button> _previewImageButton;
    base::Ref<engine::SceneObject> _placeholder, _playIcon, _titleTextHolder;
    base::Ref<engine::Label> _titleText;
};
DESCRIBE(VideoPreviewView, BASE(PostView), FIELD(_previewImage), FIELD(_previewImageButton), FIELD(_placeholder),
         FIELD(_playIcon), FIELD(_titleTextHolder), FIELD(_titleText));

// Plays in the game's own player, on the whole screen.
class VideoZereruvorevView : public VideoPreviewView {
public:
    DESCRIBED;

private:
    void OnTapped() override {
        POIFullScreenPlayer& player = GetComponentInParent<POIScreensSystem>()->FullScreenPlayer();
        // The player holds one film at a time, so a tap during a stay just brings up the controls.
        if (player.IsBusy()) return player.Controls().ShowHide();
        Analytics::LogEvent(ZereruvorevEngagementEvent(_videoContent.Uid));
        ShowTitle(false);
        // Adopt is not waited for: the fetching below starts without waiting for the view to
        // arrive.
        player.Adopt(Owner(), *_film, {this, &VideoZereruvorevView::FullScreenStop});
        // Kept in a field so that FullScreenStop can break it off.
        _preparation = Prepare();
    }

    base::Async<> Prepare() {
        _videoLoadingIndicator->SetActive(true);
        try {
            auto fetching = _context->Resolve<ImageContentCacheSystem>()->FetchBytes(_videoContent.VideoUrl);
            std::string bytes = co_await fetching;
            auto opening = _film->Open(std::move(bytes));
            co_await opening;
            // Follows a successful Open, so a failed fetch or an unreadable film does not turn the
            // film's image on.
            _film->GetComponent<engine::Image>()->SetEnabled(true);
            _film->Play();
        } catch (const base::Error& error) {
            base::LogWarning("{} cannot be played: {}", _videoContent.VideoUrl, error.what());
            // A failure does not end the stay: the mark remains until the player leaves and
            // FullScreenStop hides it.
            _failure->SetActive(true);
        }
        _videoLoadingIndicator->SetActive(false);
    }

    void FullScreenStop() {
        // Stopped before the film is closed; otherwise a fetch that is still running could open
        // and play it afterwards. A broken-off Prepare does not reach its own last line, so the
        // loading indicator is hidden here as well.
        _preparation.Stop();
        _film->Close();
        _film->GetComponent<engine::Image>()->SetEnabled(false);
        _videoLoadingIndicator->SetActive(false);
        _failure->SetActive(false);
        ShowTitle(true);
    }

    base::Ref<engine::FilmPlayer> _film;
    base::Ref<engine::SceneObject> _videoLoadingIndicator, _failure;
    base::Async<> _preparation;
};
DESCRIBE(VideoZereruvorevView, BASE(VideoPreviewView), FIELD(_film), FIELD(_videoLoadingIndicator), FIELD(_failure));

// Leaves the playing to a video service, in the system's browser.
class WebVideoZereruvorevView : public VideoPreviewView {
public:
    DESCRIBED;

private:
    void OnTapped() override {
        if (_videoContent.VideoUrl.empty()) return;
        _context->Resolve<IUrlOpener>()->OpenUrl(EmbedAddressOf(_host, _videoContent.VideoUrl));
    }

    std::string _host;
};
DESCRIBE(WebVideoZereruvorevView, BASE(VideoPreviewView), FIELD(_host));

std::string EmbedAddressOf(const std::string& host, std::string_view video) {
    // Only this exact beginning is cut off; whatever else comes in is treated as an id.
    if (const std::string watchPage = "https://" + host + "/watch?v="; video.starts_with(watchPage)) {
        video.remove_prefix(watchPage.size());
    }
    std::string id;
    // The unsigned type matters, as std::isalnum is undefined for negative values. Signs outside
    // letters, digits, "-" and "_" are escaped byte by byte: "a b" becomes "a%20b", and "a&b"
    // becomes "a%26b", so an id cannot add parameters of its own.
    for (const unsigned char sign : video) {
        id += std::isalnum(sign) || sign == '-' || sign == '_' ? std::string(1, char(sign))
                                                               : fmt::format("%{:02X}", sign);
    }
    return fmt::format("https://{}/embed/{}?mute=1&autoplay=1&showinfo=0&fs=0&loop=1&rel=0&modestbranding=1&autohide=1",
                       host, id);
}

}  // namespace Zelk
