#pragma once

#include "meta/sights/feed/LikesWidget.h"
#include "meta/sights/feed/PostViews.h"
#include "meta/sights/feed/ShareButton.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/widgets/texts/ExpandableTextController.h"

namespace Zelk {

// A post: its author, the view of its content, heart, share and link, and a description that unfolds.
class ZereruvorevItem : public engine::Component, public IExpandableTextParent {
public:
    DESCRIBED;
    base::Event<> Resized;  // in each frame in which its description moves

    void Setup(IContext& context, const POIContent& content, const PostView& viewTemplate, float width);
    // From then on it has its pictures while it is near the screen, and lets go of them while it is culled.
    void StartLoading();
    const std::string& ContentUid() const { return _content.Uid; }
    float Height() const { return Owner().Rect()->Size().y; }
    void ChangeSize(float delta) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSocialButton();

    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Label> _titleText, _subTitleText;
    base::Ref<engine::RectTransform> _holderTransform, _bottomBar;
    base::Ref<LikesWidget> _likesWidget;
    base::Ref<ShareButton> _shareButton;
    base::Ref<engine::Button> _socialUrlButton;
    base::Ref<ExpandableTextController> _expandableTextController;
    ExpandableTextParams _descriptionParams;
    std::vector<base::Ref<engine::SceneObject>> _toggleableObjects;  // a text post has none of them
    engine::Vec2 _regularBars, _textBars;                            // heights above and below the content
    float _margin = 0;                                               // beside it
    std::string _defaultAvatar;

    base::Ref<IContext> _context;
    base::Ref<PostView> _view;
    POIContent _content;
    bool _mayLoad = false;
};

}  // namespace Zelk
