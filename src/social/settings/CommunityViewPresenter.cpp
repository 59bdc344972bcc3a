/*
 * Connects five buttons to the links of the community pages. The address is looked up in the
 * config at the moment of the tap, so that a handler holds which field to read and not a copy of
 * its text.
 */
#include "config/IConfig.h"
#include "config/tables/Social.h"
#include "core/device/IUrlOpener.h"
#include "engine/ui/Button.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Five buttons, each for an address of the table of links.
class CommunityViewPresenter : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void OnCreate() override { LazyInit(); }
    void InitWithContextInternal(IContext& context) override {
        const auto link = [&](engine::Button& button, std::string SocialConfig::* address) {
            // Clears this object's earlier handler, so that a repeated initialization does not
            // open the page twice for one tap.
            button.Clicked.RemoveAll(this);
            // The services are captured by value, because the context reference and the locals
            // here do not outlive this call.
            button.Clicked.Add(this, [config = context.Resolve<IConfig>(), opener = context.Resolve<IUrlOpener>(),
                                      address] { opener->OpenUrl(*config->GetDefault<SocialConfig>().*address); });
        };
        link(*_fbButton, &SocialConfig::FacebookUrl);
        link(*_forumButton, &SocialConfig::ForumUrl);
        link(*_twitterButton, &SocialConfig::TwitterUrl);
        link(*_instaButton, &SocialConfig::InstagramUrl);
        link(*_youtubeButton, &SocialConfig::YoutubeUrl);
    }

private:
    base::Ref<engine::Button> _fbButton, _forumButton, _twitterButton, _instaButton, _youtubeButton;
};
DESCRIBE(CommunityViewPresenter, BASE(ContextedUiBehaviour), FIELD(_fbButton), FIELD(_forumButton),
         FIELD(_twitterButton), FIELD(_instaButton), FIELD(_youtubeButton));

}  // namespace Zelk
