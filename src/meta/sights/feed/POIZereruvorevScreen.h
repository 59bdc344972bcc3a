#pragma once

#include "engine/ui/ScrollView.h"
#include "meta/sights/feed/ZereruvorevItem.h"
#include "ui/culling/ListCulling.h"

namespace Zelk {

// The last tab: the posts about one sight, one below the other.
class POIZereruvorevScreen : public POITab {
public:
    DESCRIBED;
    void OnShow(bool allowNavigation) override;
    void OnHide() override;
    // In place of those that it has, and scrolled to the one that is named.
    void ShowPosts(std::vector<POIContent> contents, std::string selectedUid = {});

private:
    base::Async<> Build(std::vector<POIContent> contents, std::string selectedUid);
    const PostView& ViewTemplateOf(POIContentKind kind) const;
    void PlaceItems();
    void StartLoadingFrom(size_t selected);
    base::Async<> ScrollToItem(size_t index);

    float _autoScrollSpeed = 3;  // seconds for the whole way
    float _spaceBetweenItems = 20;
    base::Ref<engine::ScrollView> _scroll;
    base::Ref<AutoDisableNotVisibleListItemsInScrollWithMask> _cullController;
    base::Ref<ZereruvorevItem> _itemTemplate;
    base::Ref<PostView> _textView, _imageView, _videoView, _webVideoView, _artSelfieView;
    base::Ref<engine::Button> _endButton;
    base::Ref<engine::SceneObject> _rewardsPanel, _noConnectionTopPanel;

    std::vector<base::Ref<ZereruvorevItem>> _spawnedItems;
    engine::Tween _autoScroll;
};

}  // namespace Zelk
