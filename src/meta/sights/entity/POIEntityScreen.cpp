/*
 * Shows the gallery of one sight at a time, with a page for each visited sight that belongs with
 * it. OnShow chooses the sights, builds the top panels and jumps to the selected page. From then
 * on OnEntityPageChanged drives the rest: it records the sight in the screen system, asks for its
 * likes and has UpdateContent rebuild the tiles. UpdateContent stacks the rows that LayOutRow
 * sizes and fills _spawnedViews, which ScrollTo needs. OnHide stops listening to pages and has
 * pending likes sent.
 */
#include "meta/sights/entity/POIEntityScreen.h"

#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/motion/Tween.h"
#include "meta/sights/POIManager.h"
#include "ui/components/Instances.h"

namespace Zelk {

DESCRIBE(TopPanelEntityView, BASE(engine::Component), FIELD(_poiImage), FIELD(_poiNoInternet), FIELD(_podium),
         FIELD(_poiName), FIELD(_poiTitle), FIELD(_bullets));
DESCRIBE(POIEntityScreen, BASE(POITab), FIELD(_autoScrollSpeed), FIELD(_horizontalSpaceSize), FIELD(_verticalSpaceSize),
         FIELD(_entityScroll), FIELD(_pagesRoot), FIELD(_topPanelTemplate), FIELD(_contentScroll),
         FIELD(_cullController), FIELD(_textView), FIELD(_visualView), FIELD(_endButton));

void TopPanelEntityView::Setup(const POIEntity& entity, const POIEntities& allEntities) {
    const bool isShown = Connectivity::Reachable || entity.IsOffline();
    isShown ? _poiName->SetRawText(entity.Name()) : _poiName->SetTextId("OFFLINE_NO_INTERNET");
    isShown ? _poiTitle->SetRawText(entity.LocalizedTypeExplanation())
            : _poiTitle->SetTextId("OFFLINE_NO_INTERNET_SUBTITLE");
    _poiNoInternet->SetActive(!isShown);
    _poiImage->Owner().SetActive(isShown);
    _poiImage->sprite = engine::Asset<engine::Sprite>(entity.IconName());
    _poiImage->Owner().SetLocalScale({entity.IsPerson() && !entity.LocationUid().empty() ? -1.0f : 1.0f, 1, 1});
    _podium->SetActive(!entity.IsPerson() && entity.Type() != POIEntityType::DailyEvent &&
                       entity.Type() != POIEntityType::WeeklyStory);

    std::vector<bool> visited;
    for (const auto& other : allEntities) visited.push_back(other->IsVisited());
    _bullets->SetBullets(visited,
                         int(std::ranges::find(allEntities, entity.Uid(), &POIEntity::Uid) - allEntities.begin()));
}

void POIEntityScreen::OnShow(bool) {
    const auto selected = _screenSystem->Entity();
    _screenSystem->SetBackButtonActive(!selected->IsIsolated());
    // OnShow can run more than once, and a second subscription would open the feed twice for one
    // tap.
    _endButton->Clicked.RemoveAll(this);
    // Asks for the uid at the tap, since paging changes it.
    _endButton->Clicked.Add(this, [this] { _screenSystem->OpenFeed(_screenSystem->EntityUid()); });

    // People go with people, and all else together.
    POIEntities all{selected};
    if (selected->IsConnectedToLocation())
        all = _context->Resolve<POIManager>()->GetLocation(selected->LocationUid()).AllEntities;
    std::erase_if(all, [&](const auto& entity) { return entity->IsPerson() != selected->IsPerson(); });
    _entitiesList = all;
    // Pages hold the visited sights and the selected one, while the bullets cover all. Of five
    // sights with two visited and a third selected, there are three pages and five bullets.
    std::erase_if(_entitiesList, [&](const auto& entity) { return entity != selected && !entity->IsVisited(); });

    SetListItemInstancesExactCount(_topPanelEntityViews, int(_entitiesList.size()), *_topPanelTemplate, *_pagesRoot);
    for (size_t i = 0; i < _entitiesList.size(); i++) _topPanelEntityViews[i]->Setup(*_entitiesList[i], all);
    const int page = int(std::ranges::find(_entitiesList, selected) - _entitiesList.begin());
    _entityScroll->JumpToPage(page);
    // Called by hand because the listener is added after the jump. The first page is thus laid out
    // once, whether or not the jump raises PageChanged.
    OnEntityPageChanged(page);
    _entityScroll->PageChanged.Add(this, &POIEntityScreen::OnEntityPageChanged);
}

void POIEntityScreen::OnHide() {
    _entityScroll->PageChanged.RemoveAll(this);
    _context->Resolve<POILikesManager>()->StoreLikeState();
}

void POIEntityScreen::OnEntityPageChanged(int page) {
    const POIEntity& entity = *_entitiesList[size_t(page)];
    _screenSystem->SetEntityUid(entity.Uid());
    _screenSystem->RefreshNavigationBar();
    _context->Resolve<POILikesManager>()->GetAllLikeInfo(entity.AllContentUids());
    UpdateContent(entity);
}

void POIEntityScreen::UpdateContent(const POIEntity& entity) {
    // Cleared first, because the rects registered with it belong to the views destroyed next.
    _cullController->Clear();
    for (const auto& view : std::exchange(_spawnedViews, {})) view->DestroyNow();
    float y = 0;
    for (const auto& row : entity.ContentCollection()) {
        if (const float height = LayOutRow(row, y); height > 0) y += height + _verticalSpaceSize;
        if (!Connectivity::Reachable && !entity.IsOffline()) break;
    }
    engine::RectTransform &end = *_endButton->Owner().Rect(), &content = *_contentScroll->content;
    end.Owner().SetActive(Connectivity::Reachable);
    end.SetAnchoredPosition({0, -y - end.Size().y / 2});
    // After the rows, y ends with a gap. Rows of 200 and 300 with gaps of 10 give 520; online a
    // button 80 high makes that 600, and offline the last gap goes, which leaves 510.
    content.SetSize({content.Size().x, y + (Connectivity::Reachable ? end.Size().y : -_verticalSpaceSize)});
    content.SetAnchoredPosition({});
}

float POIEntityScreen::LayOutRow(std::vector<POIContent> row, float y) {
    std::erase_if(row, [](const POIContent& content) { return content.Kind == POIContentKind::ArtSelfie; });
    // Also keeps row.size() - 1 below from wrapping round.
    if (row.empty()) return 0;
    float aspects = 0;
    for (const POIContent& content : row) aspects += content.AspectRatio;
    // With width 620, gap 20 and aspects 1 and 2, (620 - 20) / 3 gives a height of 200. The tiles
    // are then 200 and 400 wide, start at 0 and 220, and end exactly at 620.
    const float height = (_contentScroll->content->Size().x - _horizontalSpaceSize * float(row.size() - 1)) / aspects;

    float x = 0;
    for (const POIContent& content : row) {
        auto& view = engine::Clone(content.Kind == POIContentKind::Text ? *_textView : *_visualView,
                                   &_contentScroll->content->Owner());
        view.Owner().Rect()->SetSize({height * content.AspectRatio, height});
        view.Owner().Rect()->SetAnchoredPosition({x, -y});
        view.Setup(*_context, *_screenSystem, content);
        _cullController->RegisterTargetListItem(*view.Owner().Rect());
        _spawnedViews.push_back(&view.Owner());
        x += height * content.AspectRatio + _horizontalSpaceSize;
    }
    return height;
}

void POIEntityScreen::ScrollTo(const std::string& contentUid) {
    engine::RectTransform& content = *_contentScroll->content;
    const engine::SceneObject* view = content.Owner().Find(contentUid);
    if (!view) return base::LogError("Item {} not found on scroll attempt", contentUid);
    const float room = content.Size().y - _contentScroll->Owner().Rect()->Size().y;
    // The last tile scrolls to the very end, past its own top, so that what lies below it shows
    // too. Others stop at the top of their row, unless the end of the content comes first.
    const float way = view == _spawnedViews.back().Get() ? room : std::min(room, -view->Rect()->AnchoredPosition().y);
    // Content that fits the view leaves no room and does not move, which also keeps the division
    // from a zero room. The time shrinks with the way: a quarter of the room takes a quarter of
    // _autoScrollSpeed.
    if (way > 0)
        engine::Tween::MoveAnchored(content.Owner(), {0, way}, _autoScrollSpeed * way / room)
            .SetEase(engine::Ease::InOutQuad);
}

}  // namespace Zelk
