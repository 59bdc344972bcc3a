#pragma once

#include "engine/motion/GoPool.h"
#include "engine/ui/ScrollView.h"
#include "store/shop/StoreShelves.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

class AsyncLoadablePrefab;
class IAPCarousel;
class IapCategoryView;
class LocalizedText;
class StoreGrid;

// The store's tabs and its list. Tiles are kept for the next fill, in one pool for each view.
class StoreModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<const std::string&> CategorySelected;   // by its tab, or by the counters above
    base::Event<const StoreItem&, size_t> ItemClicked;  // with the number of the offer

    void FillCategories(const std::vector<StoreShelves::Category>& categories, bool areVisible);
    void SelectCategory(const IAPStoreCategoryConfig& category);
    // `visitOf` says what a tile of another feature is told.
    void FillItems(const std::vector<StoreItem>& items, bool keepsPosition,
                   const std::function<StoreTileVisit(const StoreItem&)>& visitOf);
    // A carousel also turns to a tile of its own.
    void ScrollToItem(const std::string& uid, bool atOnce);
    float Scrolled() const;
    void ScrollTo(float distance);
    void RefreshPrices();
    void ShowVipInfo() { _vipStoreInfo->Owner().SetActive(true); }

protected:
    void OnContextInitialized(IContext& context) override { _services = &context; }
    void OnCreate() override;

private:
    struct TilePool {
        engine::Asset<engine::Template> view;
        std::unique_ptr<engine::GoPool> pool;
    };

    void ShowPromotionOf(const IAPStoreCategoryConfig& category);
    engine::SceneObject* CreateTile(const StoreItem& item);
    bool Bind(engine::SceneObject& tile, const StoreItem& item, const StoreTileVisit& visit);
    void Release(engine::SceneObject& tile);
    void LetTilesAppear();
    void ShowSeller();
    engine::Vec2 PositionAt(float distance) const;

    base::Ref<engine::ScrollView> _scrollRect;
    base::Ref<StoreGrid> _storeGrid;
    base::Ref<engine::SceneObject> _itemsHolder;  // of the tiles that are not in use
    base::Ref<engine::SceneObject> _seller;       // shown where the list leaves as much room as his rectangle is high
    base::Ref<LocalizedText> _titleText;
    base::Ref<AsyncLoadablePrefab> _wheelHolder;
    std::vector<base::Ref<engine::SceneObject>> _nonVipHolders, _vipHolders;
    base::Ref<engine::Button> _walletButton, _vipStoreInfo;
    base::Ref<engine::SceneObject> _tabsHolder, _categoryTabContainer;
    base::Ref<IapCategoryView> _categoryButtonPrefab;
    float _scrollToDuration = 0.5f, _scrollToDelay = 0.4f;

    base::Ref<IContext> _services;
    std::vector<base::Ref<IapCategoryView>> _tabs;
    base::OrderedMap<std::string, TilePool> _pools;
    std::vector<base::Ref<engine::SceneObject>> _tiles;  // each is named as its item
    engine::Tween _scrollTweener;
};

}  // namespace Zelk
