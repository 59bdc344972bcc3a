#pragma once

#include "core/context/IContext.h"
#include "meta/passport/postcards/PostCardView.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class ScreensController;

// Shows the post card of a sight, and fetches the pictures of a city's cards while its levels open.
class PostCardManager : public base::Service, public IContextInitializable {
public:
    static constexpr const char* PictureTag = "HelpingHand";
    static constexpr int MaxDownloadPerScreenChange = 2;

    void InitializeByContext(IContext& context) override;
    std::shared_ptr<const HelpingHandsConfig> TryGetHelpingHandsConfigForEntity(const std::string& poiEntityUid) const;

    // Both are done when the card has gone; at once while another is shown.
    base::Async<> SetupAfterLevelWin(PostCard card) { return Show(std::move(card), PostCardView::Setting::Match3); }
    base::Async<> SetupForPassport(PostCard card);
    bool IsPostCardAnimating() const { return _view && _view->Owner().Active(); }

private:
    base::Async<> Show(PostCard card, PostCardView::Setting setting);
    void OnScreenChangingStartedHandler(ScreenType, ScreensController*);

    base::Ref<IContext> _context;
    base::Ref<PostCardView> _view;
};

}  // namespace Zelk
