/*
 * Draws the store's window: its tabs, the promotion and the scrolling list of tiles. The
 * controller fills the tabs, selects one and then fills the list; taps go back to it through
 * CategorySelected and ItemClicked. FillItems gives the old tiles back to their pools, one pool
 * for each prefab, and takes, binds and measures the new ones before the list is placed. Automatic
 * scrolling goes through _scrollTweener, which is killed before the list is filled or moved again.
 */
#include "store/shop/StoreModalViewPresenter.h"

#include "config/IConfig.h"
#include "core/log/BDebug.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/badges/NotifierWidget.h"
#include "logic/bindings/LuaManager.h"
#include "store/shop/IAPCarousel.h"
#include "store/shop/StoreGrid.h"
#include "store/shop/StoreItemViews.h"
#include "ui/components/Instances.h"
#include "ui/images/AsyncLoadablePrefab.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The tab of a category. Its object is named as that is.
class IapCategoryView : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::Button> SelectButton;

    // A tab without a picture stays hidden.
    void Init(const IAPStoreCategoryConfig& category, INotifierStatus* badge) {
        const bool hasPicture = engine::Assets::Has<engine::Sprite>(category.Icon);
        Owner().SetName(category.Uid);
        Owner().SetActive(hasPicture);
        if (hasPicture) _thumbnailImage->sprite = engine::Asset<engine::Sprite>(category.Icon);
        _tabName->SetTextId(category.TabName);
        _notifierWidget->Owner().SetActive(badge != nullptr);
        if (badge) _notifierWidget->Init(*badge);
    }
    // The active holder is the only record of the selection, so SetSelected must keep the two
    // holders opposite.
    bool IsSelected() const { return _selectedHolder->Active(); }
    void SetSelected(bool isSelected) {
        _selectedHolder->SetActive(isSelected);
        _deselectedHolder->SetActive(!isSelected);
        // Stops the earlier tween, or two would pull at the same scale when tabs change within 0.4
        // seconds.
        _growing.Kill();
        _growing = engine::Tween::Scale(_thumbnailImage->Owner(), isSelected ? 1.2f : 1, 0.4f);
        _growing.SetEase(engine::Ease::OutBack).SetRealTime();
    }

private:
    base::Ref<engine::Image> _thumbnailImage;
    base::Ref<LocalizedText> _tabName;
    base::Ref<engine::SceneObject> _selectedHolder, _deselectedHolder;
    base::Ref<NotifierWidget> _notifierWidget;
    engine::Tween _growing;
};
DESCRIBE(IapCategoryView, BASE(engine::Component), FIELD(SelectButton), FIELD(_thumbnailImage), FIELD(_tabName),
         FIELD(_selectedHolder), FIELD(_deselectedHolder), FIELD(_notifierWidget));

DESCRIBE(StoreModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_scrollRect), FIELD(_storeGrid), FIELD(_itemsHolder),
         FIELD(_seller), FIELD(_titleText), FIELD(_wheelHolder), FIELD(_nonVipHolders), FIELD(_vipHolders),
         FIELD(_walletButton), FIELD(_vipStoreInfo), FIELD(_tabsHolder), FIELD(_categoryTabContainer),
         FIELD(_categoryButtonPrefab), FIELD(_scrollToDuration), FIELD(_scrollToDelay));

void StoreModalViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _vipStoreInfo->Clicked.Add(this, [this] { _vipStoreInfo->Owner().SetActive(false); });
    _walletButton->Clicked.Add(this, [this] { CategorySelected(StoreShelves::CategoryRegular); });
    // A touch ends the automatic scrolling, which would otherwise pull against the finger.
    engine::Touches::TouchStart.Add(this, [this](const engine::Gesture&) { _scrollTweener.Kill(); });
}

// --- Tabs ---

void StoreModalViewPresenter::FillCategories(const std::vector<StoreShelves::Category>& categories, bool areVisible) {
    const auto badges = _services->Resolve<GameNotificationManager>();
    _tabsHolder->SetActive(areVisible);
    SetListItemInstancesExactCount(_tabs, int(categories.size()), *_categoryButtonPrefab, *_categoryTabContainer);
    for (size_t i = 0; i < categories.size(); i++) {
        _tabs[i]->Init(*categories[i], badges->GetNotifierByStoreCategory(categories[i]->Uid));
        // Tabs are reused, so the earlier handler must go, or one tap would also report the
        // category the tab had before.
        _tabs[i]->SelectButton->Clicked.RemoveAll(this);
        _tabs[i]->SelectButton->Clicked.Add(this, [this, tab = _tabs[i], uid = categories[i]->Uid] {
            // A tap on the selected tab does nothing, which spares the list a needless refill.
            if (!tab->IsSelected()) CategorySelected(uid);
        });
    }
}

void StoreModalViewPresenter::SelectCategory(const IAPStoreCategoryConfig& category) {
    const bool isVip = category.Uid == StoreShelves::CategoryVip;
    // Tabs are matched by the object name that Init gave them, so nothing else may rename them.
    for (const auto& tab : _tabs) tab->SetSelected(tab->Owner().Name() == category.Uid);
    for (const auto& part : _vipHolders) part->SetActive(isVip);
    for (const auto& part : _nonVipHolders) part->SetActive(!isVip);
    _vipStoreInfo->Owner().SetActive(false);
    _titleText->SetTextId(category.Title);
    ShowPromotionOf(category);
}

// What a purchase in this tab brings besides, such as a spin of the wheel.
void StoreModalViewPresenter::ShowPromotionOf(const IAPStoreCategoryConfig& category) {
    const auto promotion = _services->Resolve<IConfig>()->Get<IAPPromotionConfig>(category.PromotionUid);
    // The expression is evaluated only if there is a promotion; without one the wheel is hidden.
    const bool isOn = promotion && _services->Resolve<LuaManager>()->CachedEvaluateExpression(promotion->Expression);
    isOn ? _wheelHolder->Show(promotion->Prefab) : _wheelHolder->Hide();
}

// --- The list ---

void StoreModalViewPresenter::FillItems(const std::vector<StoreItem>& items, bool keepsPosition,
                                        const std::function<StoreTileVisit(const StoreItem&)>& visitOf) {
    // Its goal was worked out from the old list and may not suit the new one.
    _scrollTweener.Kill();
    // From the end, so that each pool hands its tiles out in their old order and has little to change.
    for (; !_tiles.empty(); _tiles.pop_back()) {
        // An entry can be empty if its tile has been destroyed meanwhile; it is then just dropped.
        if (_tiles.back()) Release(*_tiles.back());
    }

    std::vector<IAPCarousel*> carousels;
    IAPCarousel* carousel = nullptr;
    for (const StoreItem& item : items) {
        const bool startsCarousel = item.Uid == StoreShelves::StartCarouselUid;
        // Either marker ends the open carousel. In start, A, B, end, C the pages are A and B,
        // while C stands in the list itself; the end marker makes no tile.
        if (startsCarousel || item.Uid == StoreShelves::EndCarouselUid) carousel = nullptr;
        engine::SceneObject* tile = item.Uid == StoreShelves::EndCarouselUid ? nullptr : CreateTile(item);
        if (!tile) continue;
        if (!Bind(*tile, item, visitOf(item))) {
            // A tile that could not be bound goes straight back and never enters _tiles. If it was
            // to start a carousel, the items after it become ordinary tiles.
            Release(*tile);
            continue;
        }
        _tiles.push_back(tile);
        if (carousel) carousel->AddChild(*tile, _storeGrid->Owner().Rect()->Size().x);
        if (!startsCarousel) continue;
        carousel = tile->GetComponent<IAPCarousel>();
        if (carousel) {
            carousels.push_back(carousel);
        } else {
            BDebug::LogError(LogCat::Store, "Couldn't get IAPCarousel from prefab: {}, uid={}", item.Prefab, item.Uid);
        }
    }
    // The order matters: the grid reads the heights that the carousels set here, and ShowSeller
    // needs the height of the finished grid.
    for (IAPCarousel* filled : carousels) filled->FinishSetup();
    _storeGrid->Refresh();
    ShowSeller();
    if (keepsPosition) return;
    // Any movement left over from the previous tab would carry the list away from its top again.
    _scrollRect->StopMoving();
    _storeGrid->Owner().Rect()->SetAnchoredPosition({});
    LetTilesAppear();
}

engine::SceneObject* StoreModalViewPresenter::CreateTile(const StoreItem& item) {
    if (item.Prefab.empty()) {
        BDebug::LogError(LogCat::Store, "Store item have no prefab assigned. itemUid={}", item.Uid);
        return nullptr;
    }
    if (!engine::Assets::Has<engine::Template>(item.Prefab)) {
        BDebug::LogError(LogCat::Store, "Couldn't create instance from prefab {}, uid={}", item.Prefab, item.Uid);
        return nullptr;
    }
    // The first use of a prefab makes an empty entry, filled below. The asset is kept beside the
    // pool that was made from it.
    TilePool& tiles = _pools[item.Prefab];
    if (!tiles.pool) {
        tiles.view = engine::Asset<engine::Template>(item.Prefab);
        tiles.pool = std::make_unique<engine::GoPool>(*tiles.view, _itemsHolder.Get());
    }
    engine::SceneObject& tile = tiles.pool->Spawn();
    tile.SetName(item.Uid);
    // Tiles are attached in the order of the items, and StoreGrid places its children in their
    // order.
    tile.SetParent(&_storeGrid->Owner(), engine::SceneObject::Keep::Local);
    return &tile;
}

// A tile that fails must not keep the store from opening.
bool StoreModalViewPresenter::Bind(engine::SceneObject& tile, const StoreItem& item, const StoreTileVisit& visit) {
    try {
        if (auto* own = tile.GetComponent<BaseStoreItemView>()) {
            // A pooled tile still has the handler of its last use, and a second one would report
            // each tap twice.
            own->OnClick.RemoveAll(this);
            own->OnClick.Add(this, [this](const StoreItem& clicked, size_t offer) { ItemClicked(clicked, offer); });
            if (!own->SetStoreItem(item)) return false;
        }
        if (auto* foreign = tile.GetComponent<IStoreTile>()) foreign->ShowInStore(visit);
        // A tile with neither component counts as bound too, since it has nothing to fill.
        return true;
    } catch (...) {
        base::LogException(std::current_exception(), "the tile " + item.Prefab);
        // False makes FillItems release this tile and go on with the next item.
        return false;
    }
}

void StoreModalViewPresenter::Release(engine::SceneObject& tile) {
    // A tween left running would go on scaling the tile in its pool or in its next place.
    engine::Tween::KillAll(tile);
    engine::GoPool::ReleaseToPool(&tile);
    // Moved out of the grid, so that Refresh and LetTilesAppear no longer meet it among the
    // children.
    tile.SetParent(_itemsHolder.Get(), engine::SceneObject::Keep::Local);
    // The appearing tween may have been killed halfway, with the scale still near 0.9.
    tile.SetLocalScale({1, 1, 1});
}

void StoreModalViewPresenter::LetTilesAppear() {
    constexpr float step = 0.04f, smaller = 0.9f;
    float delay = 0;
    // Only direct children are scaled, so a carousel grows as one tile. Each starts 0.04 seconds
    // after the one before, the third at 0.08.
    for (engine::SceneObject* tile : _storeGrid->Owner().Children()) {
        tile->SetLocalScale({smaller, smaller, 1});
        engine::Tween::Scale(*tile, 1, 0.3f).SetEase(engine::Ease::OutBack).SetDelay(delay).SetRealTime();
        delay += step;
    }
}

void StoreModalViewPresenter::ShowSeller() {
    // The seller needs her whole height free: a view of 1000 and a list of 700 leave 300, enough
    // for 250 but not for 350.
    const float free = _scrollRect->Owner().Rect()->Size().y - _storeGrid->Owner().Rect()->Size().y;
    _seller->SetActive(free >= _seller->Rect()->Size().y);
}

void StoreModalViewPresenter::ScrollToItem(const std::string& uid, bool atOnce) {
    constexpr float margin = 152;  // clear of the awning and its sign, as the first tile is
    const auto tile = std::ranges::find_if(_tiles, [&](const auto& one) { return one && one->Name() == uid; });
    if (tile == _tiles.end()) return;
    // From a page inside a carousel, the loop climbs to the carousel, the entry that stands in the
    // list. It ends because tiles in _tiles are below the list.
    engine::SceneObject &list = _storeGrid->Owner(), *entry = tile->Get();
    while (entry->Parent() != &list) entry = entry->Parent();
    // The page must be turned to as well, and its place among its siblings is its number.
    if (entry != tile->Get()) entry->GetComponent<IAPCarousel>()->ShowPage((*tile)->SiblingIndex());

    // The position is that of the entry's middle, negative downwards: at -900 with a height of
    // 400, the goal is 900 - 200 - 152 = 548.
    const float top = -entry->Rect()->AnchoredPosition().y - entry->Rect()->Size().y / 2 - margin;
    if (atOnce) return ScrollTo(top);
    _scrollTweener.Kill();
    _scrollTweener = engine::Tween::MoveAnchored(list, PositionAt(top), _scrollToDuration);
    _scrollTweener.SetEase(engine::Ease::InOutQuad).SetDelay(_scrollToDelay).SetRealTime();
}

engine::Vec2 StoreModalViewPresenter::PositionAt(float distance) const {
    const float room = _storeGrid->Owner().Rect()->Size().y - _scrollRect->Owner().Rect()->Size().y;
    // With a list of 1500 in a view of 1000, 700 becomes 500 and -80 becomes 0. A list shorter
    // than the view has negative room, which the inner max raises to 0 so that the bounds stay in
    // order.
    return {0, std::clamp(distance, 0.0f, std::max(room, 0.0f))};
}

// The same measure that ScrollTo takes, so a stored value can be handed back to it.
float StoreModalViewPresenter::Scrolled() const { return _storeGrid->Owner().Rect()->AnchoredPosition().y; }

void StoreModalViewPresenter::ScrollTo(float distance) {
    _scrollTweener.Kill();
    _storeGrid->Owner().Rect()->SetAnchoredPosition(PositionAt(distance));
}

void StoreModalViewPresenter::RefreshPrices() {
    for (const auto& tile : _tiles) {
        // Tiles without this view, such as those that are only an IStoreTile, are passed over.
        if (auto* own = tile ? tile->GetComponent<BaseStoreItemView>() : nullptr) own->RefreshPrices();
    }
}

}  // namespace Zelk
