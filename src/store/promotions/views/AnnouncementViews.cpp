// The windows that tell of something new.
#include "core/device/IUrlOpener.h"
#include "core/device/PlatformUtil.h"
#include "engine/ui/Image.h"
#include "services/IExternalLinksOpener.h"
#include "store/promotions/views/PromotionView.h"
#include "store/promotions/views/RewardView.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The view holds this as a described field, so the reward, the texts and the destination are all
// data of the announcement.
struct AnnouncementPromotionConfig : PromotionRewardConfig {
    DESCRIBED;
    std::string Uid, Title, ImageText, Link;
    OwnPage Page{};  // in place of a link
    engine::Asset<engine::Sprite> Image;
};
DESCRIBE(AnnouncementPromotionConfig, BASE(PromotionRewardConfig), FIELD(Uid), FIELD(Title), FIELD(ImageText),
         FIELD(Link), FIELD(Page), FIELD(Image));

// Its button gives the reward, if there is one, and then opens the link, if there is one.
class AnnouncementPromotionView : public PromotionView {
public:
    DESCRIBED;

protected:
    bool OnSetup() override {
        _titleText->SetTextId(_config.Title);
        _imageText->SetTextId(_config.ImageText);
        _image->sprite = _config.Image;
        // The reward view is optional; a template without it still pays the reward on the click.
        if (_rewardView) _rewardView->SetupReward(_config.Reward);
        _rewardButton->Clicked.Add(this, &AnnouncementPromotionView::RewardButtonHandler);
        return true;
    }
    // A page of the game's own wins over the link: if both are set, Link is ignored. Subclasses
    // override this to lead elsewhere.
    virtual std::string Link() const {
        if (_config.Page == OwnPage::None) return _config.Link;
        return _services->Resolve<IExternalLinksOpener>()->AddressOf(_config.Page);
    }

    void RewardButtonHandler() {
        // The reward must be paid once, though the button may be tapped twice and a subclass also
        // sends its close button here.
        if (std::exchange(_isTaken, true)) return;
        LogTapEvent();
        const Granted reward = PayForAnswer(_config, "whats_new", _config.Uid);
        // The base is named on purpose. A virtual call would, in EpisodeAnnouncementPromotionView,
        // come back to this method, stop at _isTaken and leave the window open.
        PromotionView::CloseButtonHandler();
        // Link() is read now, while the view is at hand, but the address is opened after the
        // reward has been shown.
        OpenAfter(ShowReward(reward, _config, ShowMode::Immediate), _services->Resolve<IUrlOpener>(), Link());
    }

private:
    // Static and with its parameters by value, so the coroutine can outlive the view that has just
    // been closed. The result of the showing is not looked at: the link opens either way.
    static base::Async<> OpenAfter(base::Async<bool> showing, base::Ref<IUrlOpener> opener, std::string link) {
        co_await showing;
        if (opener && !link.empty()) opener->OpenUrl(link);
    }

    AnnouncementPromotionConfig _config;
    base::Ref<LocalizedText> _titleText, _imageText;
    base::Ref<engine::Image> _image;
    base::Ref<engine::Button> _rewardButton;
    base::Ref<RewardView> _rewardView;
    bool _isTaken = false;
};
DESCRIBE(AnnouncementPromotionView, BASE(PromotionView), FIELD(_config), FIELD(_titleText), FIELD(_imageText),
         FIELD(_image), FIELD(_rewardButton), FIELD(_rewardView));

// Closing it is as good as its button.
class EpisodeAnnouncementPromotionView : public AnnouncementPromotionView {
public:
    DESCRIBED;

protected:
    void CloseButtonHandler() override { RewardButtonHandler(); }
};
DESCRIBE(EpisodeAnnouncementPromotionView, BASE(AnnouncementPromotionView));

// It leads to the game's page in the store of this platform.
class SoftUpdateAnnouncementView : public AnnouncementPromotionView {
public:
    DESCRIBED;

protected:
    // The config's Link and Page play no part here. On a platform other than these two there is no
    // link, and OpenAfter opens nothing.
    std::string Link() const override {
        const std::string& platform = PlatformUtil::Facts().platform;
        if (platform == "Android") return _androidUpdateLink;
        return platform == "iOS" ? _iosUpdateLink : "";
    }

private:
    std::string _androidUpdateLink, _iosUpdateLink;
};
DESCRIBE(SoftUpdateAnnouncementView, BASE(AnnouncementPromotionView), FIELD(_androidUpdateLink), FIELD(_iosUpdateLink));

}  // namespace Zelk
