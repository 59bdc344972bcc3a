#pragma once

#include "meta/sights/entity/ContentViews.h"
#include "ui/culling/ListCulling.h"
#include "ui/widgets/lists/PagedScroll.h"
#include "ui/widgets/navigation/BulletsController.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

using POIEntities = std::vector<std::shared_ptr<POIEntity>>;

// The head of a sight's gallery.
class TopPanelEntityView : public engine::Component {
public:
    DESCRIBED;
    void Setup(const POIEntity& entity, const POIEntities& allEntities);

private:
    base::Ref<engine::Image> _poiImage;
    base::Ref<engine::SceneObject> _poiNoInternet, _podium;
    base::Ref<LocalizedText> _poiName, _poiTitle;
    base::Ref<BulletsController> _bullets;
};

// A tab that only developers reach: a city's visited sights side by side, and below them the posts of the chosen one,
// in rows that fill the width.
class POIEntityScreen : public POITab {
public:
    DESCRIBED;
    void OnShow(bool allowNavigation) override;
    void OnHide() override;
    void ScrollTo(const std::string& contentUid);

private:
    void OnEntityPageChanged(int page);
    void UpdateContent(const POIEntity& entity);
    float LayOutRow(std::vector<POIContent> row, float y);  // returns its height

    float _autoScrollSpeed = 3, _horizontalSpaceSize = 20, _verticalSpaceSize = 20;
    base::Ref<PagedScroll> _entityScroll;
    base::Ref<engine::SceneObject> _pagesRoot;
    base::Ref<TopPanelEntityView> _topPanelTemplate;
    base::Ref<engine::ScrollView> _contentScroll;
    base::Ref<AutoDisableNotVisibleListItemsInScrollWithMask> _cullController;
    base::Ref<ContentView> _textView, _visualView;
    base::Ref<engine::Button> _endButton;

    POIEntities _entitiesList;
    std::vector<base::Ref<TopPanelEntityView>> _topPanelEntityViews;
    std::vector<base::Ref<engine::SceneObject>> _spawnedViews;
};

}  // namespace Zelk
