/*
 * Builds a scrolling column of posts for one sight, a few in each frame, and places them by hand.
 * OnShow gathers the posts and hands them to ShowPosts, which stops what is running and destroys
 * the old items before Build clones new ones. Build then starts the loading from the chosen post
 * outwards and scrolls to it. PlaceItems also answers each item's Resized, so that the posts below
 * follow a description that unfolds.
 */
#include "meta/sights/feed/POIZereruvorevScreen.h"

#include "config/IConfig.h"
#include "config/tables/System.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/scene/Template.h"
#include "meta/sights/POIManager.h"
#include "meta/sights/film/POIFullScreenPlayer.h"

namespace Zelk {

DESCRIBE(POIZereruvorevScreen, BASE(POITab), FIELD(_autoScrollSpeed), FIELD(_spaceBetweenItems), FIELD(_scroll),
         FIELD(_cullController), FIELD(_itemTemplate), FIELD(_textView), FIELD(_imageView), FIELD(_videoView),
         FIELD(_webVideoView), FIELD(_artSelfieView), FIELD(_endButton), FIELD(_rewardsPanel),
         FIELD(_noConnectionTopPanel));

void POIZereruvorevScreen::OnShow(bool allowNavigation) {
    _context->Resolve<POIManager>()->ForgetNewSights();
    _screenSystem->SetBackButtonActive(allowNavigation);
    _endButton->Clicked.Add(_screenSystem.Get(), &POIScreensSystem::Exit);
    _noConnectionTopPanel->SetActive(!Connectivity::Reachable);
    _rewardsPanel->SetActive(Connectivity::Reachable);

    const auto entity = _screenSystem->Entity();
    if (!entity) return BDebug::LogError(LogCat::Poi, "Entity {} is not found", _screenSystem->EntityUid());
    std::vector<POIContent> contents = entity->AllContentInstances();
    // Offline only the first post is kept. An empty list is left alone, as resizing it would add a
    // blank post.
    if (!Connectivity::Reachable && !contents.empty()) contents.resize(1);
    _context->Resolve<POILikesManager>()->GetAllLikeInfo(entity->AllContentUids());
    ShowPosts(std::move(contents), _screenSystem->TakeSelectedContent());
}

void POIZereruvorevScreen::ShowPosts(std::vector<POIContent> contents, std::string selectedUid) {
    // A Build that waits for its next frame has to end first, or it would go on adding its posts
    // to the list that is emptied here.
    StopAll();
    for (const auto& item : std::exchange(_spawnedItems, {})) item->Owner().DestroyNow();
    Start(Build(std::move(contents), std::move(selectedUid)));
}

// The posts stay until the next feed, so that they are still there while the curtain closes.
void POIZereruvorevScreen::OnHide() {
    _screenSystem->FullScreenPlayer().ForceAbandon();
    _autoScroll.Kill();
    _cullController->Clear();
    _context->Resolve<POILikesManager>()->StoreLikeState();
}

base::Async<> POIZereruvorevScreen::Build(std::vector<POIContent> contents, std::string selectedUid) {
    constexpr size_t postsInAFrame = 2;
    _scroll->StopMoving();
    _scroll->content->SetAnchoredPosition({});
    // ScrollToItem turns this off, and one that was stopped midway has not turned it on again.
    _scroll->scrollable = true;
    // If no post has the wanted uid, this stays at the first one and nothing scrolls.
    size_t selected = 0;
    for (const POIContent& content : contents) {
        // The item is not in the list yet, so the list's size is the index that it will get.
        if (content.Uid == selectedUid) selected = _spawnedItems.size();
        auto& item = engine::Clone(*_itemTemplate, &_scroll->content->Owner());
        item.Setup(*_context, content, ViewTemplateOf(content.Kind), _scroll->content->Size().x);
        item.Resized.Add(this, &POIZereruvorevScreen::PlaceItems);
        _cullController->RegisterTargetListItem(*item.Owner().Rect());
        _spawnedItems.push_back(&item);
        // Five posts pause after the second and the fourth. Four pause only after the second,
        // since the end of the list needs no further frame.
        if (_spawnedItems.size() % postsInAFrame != 0 || _spawnedItems.size() == contents.size()) continue;
        // Placed before the pause, so that the new posts are not drawn on top of each other in the
        // meantime.
        PlaceItems();
        co_await base::NextFrame();
    }
    PlaceItems();
    // Waits until all the items exist, because the order of loading goes by their distance from
    // the chosen one.
    StartLoadingFrom(selected);
    if (selected > 0) Start(ScrollToItem(selected));
}

const PostView& POIZereruvorevScreen::ViewTemplateOf(POIContentKind kind) const {
    if (kind == POIContentKind::Text) return *_textView;
    if (kind == POIContentKind::Image) return *_imageView;
    if (kind == POIContentKind::ArtSelfie) return *_artSelfieView;
    // Each kind not handled above is shown by a video view, and the config names its player. An
    // unknown name is logged and gets the web view.
    const std::string player = _context->Resolve<IConfig>()->GetDefault<SystemConfig>()->ZereruvorevVideoView;
    if (player != "UMP" && player != "WebView") BDebug::LogError(LogCat::Poi, "Zereruvorev view type is None");
    return player == "UMP" ? *_videoView : *_webVideoView;
}

// No layout does this: it would close the gaps of the posts that are culled.
void POIZereruvorevScreen::PlaceItems() {
    constexpr float roomBelow = 60;
    // Counts downwards from the top, hence the minus signs. Heights of 400 and 300 with a space of
    // 20 put the posts at 0 and -420, and y ends at 740. An end button 100 high then sits at -790,
    // and the content is 900 high.
    float y = 0;
    for (const auto& item : _spawnedItems) {
        item->Owner().Rect()->SetAnchoredPosition({0, -y});
        y += item->Height() + _spaceBetweenItems;
    }
    engine::RectTransform& end = *_endButton->Owner().Rect();
    end.SetAnchoredPosition({0, -y - end.Size().y / 2});
    _scroll->content->SetSize({_scroll->content->Size().x, y + end.Size().y + roomBelow});
}

// The post that the player came for is first, then its neighbours.
void POIZereruvorevScreen::StartLoadingFrom(size_t selected) {
    // With five posts and index 2 chosen the order is 2, 3, 1, 4, 0. The check for a distance
    // above zero keeps the chosen one from being started twice.
    for (size_t distance = 0; distance < _spawnedItems.size(); distance++) {
        if (selected + distance < _spawnedItems.size()) _spawnedItems[selected + distance]->StartLoading();
        if (distance > 0 && distance <= selected) _spawnedItems[selected - distance]->StartLoading();
    }
}

base::Async<> POIZereruvorevScreen::ScrollToItem(size_t index) {
    const float room = _scroll->content->Size().y - _scroll->Owner().Rect()->Size().y;
    // Content that fits into the view cannot scroll, and a room of zero would break the division
    // below.
    if (room <= 0) co_return;
    const float top = -_spawnedItems[index]->Owner().Rect()->AnchoredPosition().y;
    // The last post goes to the very end, which brings the end button into view. Others stop with
    // their top at the view's top, or at the end if that comes first.
    const float way = index + 1 == _spawnedItems.size() ? room : std::min(top, room);
    _scroll->scrollable = false;
    // The time is in proportion to the way: with a room of 3000 and a speed of 3, a way of 1000
    // takes one second.
    _autoScroll = engine::Tween::MoveAnchored(_scroll->content->Owner(), {0, way}, _autoScrollSpeed * way / room);
    co_await _autoScroll.SetEase(engine::Ease::InOutQuad).Done();
    co_await base::Seconds(0.5f);
    _scroll->scrollable = true;
}

}  // namespace Zelk
