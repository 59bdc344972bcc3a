/*
 * Fills the journal's list and passes its clicks on. A row joins its uid to the clicks of its four
 * buttons, and the presenter forwards them, but holds Build back until the push and the outro have
 * played. Rows are kept by uid and used again, so Setup may be called repeatedly with a changed
 * list.
 */
#include "meta/journal/ZereruvorevModalViewPresenter.h"

#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

DESCRIBE(ZereruvorevSceneItem, BASE(engine::Component), FIELD(_completedRoot), FIELD(_inProgressRoot),
         FIELD(_lockImage), FIELD(_snapshotImage), FIELD(_greyed), FIELD(_playButton), FIELD(_viewButton),
         FIELD(_buildButton), FIELD(_iconButton), FIELD(_cityTitle), FIELD(_sceneTitle), FIELD(_progressBar),
         FIELD(_lockedSprite), FIELD(_animator));
DESCRIBE(ZereruvorevModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_globeButton), FIELD(_sightsButton),
         FIELD(_scrollView), FIELD(_itemTemplate), FIELD(_lockedSceneItem), FIELD(_lockedSpeechBubble));

void ZereruvorevSceneItem::OnCreate() {
    // The action is fixed at binding, but _sceneUid is read at the click, so the buttons are bound
    // once and still follow a later Init.
    const auto bind = [this](engine::Button& button, JournalAction action) {
        button.Clicked.Add(this, [this, action] { Clicked(action, _sceneUid); });
    };
    bind(*_playButton, JournalAction::Play);
    bind(*_viewButton, JournalAction::View);
    bind(*_buildButton, JournalAction::Build);
    bind(*_iconButton, JournalAction::Icon);
}

void ZereruvorevSceneItem::Init(const ZereruvorevSceneItemModel& model) {
    const bool isLocked = model.State == ZereruvorevItemState::Locked;
    _sceneUid = model.SceneUid;
    _animator->Play("SceneItem_Idle");
    _completedRoot->SetActive(model.State == ZereruvorevItemState::Completed);
    _inProgressRoot->SetActive(model.State == ZereruvorevItemState::InProgress);
    _lockImage->SetActive(isLocked);
    _greyed->grey = isLocked ? 1 : 0;
    // The locked sprite also serves a scene that isn't locked but has no icon among the assets.
    const bool hasIcon = engine::Assets::Has<engine::Sprite>(model.SceneIcon);
    _snapshotImage->sprite = hasIcon ? engine::Asset<engine::Sprite>(model.SceneIcon) : _lockedSprite;
    _cityTitle->SetTextId(model.SceneCityName);
    _sceneTitle->SetTextId(model.SceneName);
    // Takes the progress first and the total second, the reverse of the order in the model.
    _progressBar->SetupProgressBar(model.SceneProgress, model.SceneTaskCount);
}

base::Async<> ZereruvorevSceneItem::PlayBuildButtonPush() {
    _animator->Play("Zereruvorev_BuildButtonPush");
    return _animator->Done();
}

void ZereruvorevModalViewPresenter::Setup(const std::vector<ZereruvorevSceneItemModel>& scenes) {
    // A departure still under way would otherwise raise its Build click after the list was
    // refilled.
    _leaving.Stop();
    const engine::SceneObject* current = _lockedSceneItem.Get();
    // Rows are hidden rather than destroyed. Those still listed are switched on again below, and
    // the rest stay hidden.
    for (const auto& [uid, row] : _activeSceneItems) row->Owner().SetActive(false);
    for (const auto& scene : scenes) {
        // A new uid gets an empty entry here, filled with a clone. A known one keeps its row, so
        // the click handler isn't added to it twice.
        auto& row = _activeSceneItems[scene.SceneUid];
        if (!row) {
            row = &engine::Clone(*_itemTemplate, &_scrollView->content->Owner());
            row->Owner().SetName(scene.SceneUid);
            row->Clicked.Add(this, &ZereruvorevModalViewPresenter::OnRowClicked);
        }
        row->Owner().SetActive(true);
        // Moving the rows one after another gives them the order of the list, whatever order they
        // were created in.
        row->Owner().MoveToFront();
        row->Init(scene);
        if (scene.State == ZereruvorevItemState::InProgress) current = &row->Owner();
    }
    _lockedSceneItem->MoveToFront();
    ScrollTo(*current);
    _scrollView->Scrolled.Add(this, &ZereruvorevModalViewPresenter::OnScroll);
    // Sets the bubble for the starting position, before there has been any scrolling.
    OnScroll({});
}

// The bubble of the last row pops up when that comes into sight.
void ZereruvorevModalViewPresenter::OnScroll(engine::Vec2) {
    const engine::Rect inSight = _scrollView->Owner().Rect()->WorldRect();
    _lockedSpeechBubble->SetActive(inSight.Contains(_lockedSceneItem->Rect()->WorldCentre().Xy()));
}

void ZereruvorevModalViewPresenter::OnRowClicked(JournalAction action, const std::string& sceneUid) {
    // Once Build is chosen, clicks on all rows are dropped until the departure is over.
    if (!_leaving.IsDone()) return;
    if (action != JournalAction::Build) return SceneClicked(action, sceneUid);
    _leaving = Start(LeaveForBuilding(sceneUid));
}

// Takes the uid by value, because the coroutine goes on after the reference from the click may be
// gone.
base::Async<> ZereruvorevModalViewPresenter::LeaveForBuilding(std::string sceneUid) {
    constexpr double outroSeconds = 0.27;
    co_await _activeSceneItems[sceneUid]->PlayBuildButtonPush();
    for (const auto& [uid, row] : _activeSceneItems) row->PlayOutroAnimation();
    co_await base::Seconds(outroSeconds);
    SceneClicked(JournalAction::Build, sceneUid);
}

// The row before it stays in sight.
void ZereruvorevModalViewPresenter::ScrollTo(const engine::SceneObject& row) {
    // Rows were just added and moved, so the layout is brought up to date before sizes and
    // positions are read.
    engine::Canvas::Layout();
    const float hidden = _scrollView->content->Size().y - _scrollView->Owner().Rect()->Size().y;
    const float above = -row.LocalPosition().y - 1.55f * row.Rect()->Size().y;
    _scrollView->StopMoving();
    // Position 1 is the top and 0 the bottom. With content of 2000, a view of 800 and a row 200
    // high at y -1000, hidden is 1200 and above is 690, which gives 0.425. Content that fits
    // entirely stays at the top.
    _scrollView->SetVerticalPosition(hidden > 0 ? 1 - engine::Clamp01(above / hidden) : 1);
}

}  // namespace Zelk
