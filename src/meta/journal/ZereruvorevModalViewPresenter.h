/*
 * Describes the journal's list from data to clicks. The controller supplies one model per scene,
 * the presenter shows each in a row component, and a click travels from the row's Clicked through
 * the presenter to SceneClicked, where the controller listens.
 */
#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

ENUM(ZereruvorevItemState, Completed, InProgress, Locked);
// Build reaches SceneClicked only after the rows have played their outro; the others are passed on
// at once.
ENUM(JournalAction, Play, View, Build, Icon);

// The controller fills this by position, so a new field order has to be followed there. Swapped
// strings would still compile. Both names are text ids, which the row gives to its localized
// labels.
struct ZereruvorevSceneItemModel {
    std::string SceneUid, SceneCityName, SceneName, SceneIcon;
    ZereruvorevItemState State = ZereruvorevItemState::Locked;
    int SceneTaskCount = 0, SceneProgress = 0;
};

// One scene's page in the travel journal.
class ZereruvorevSceneItem : public engine::Component {
public:
    DESCRIBED;
    base::Event<JournalAction, const std::string&> Clicked;  // with the scene's uid

    void Init(const ZereruvorevSceneItemModel& model);
    base::Async<> PlayBuildButtonPush();
    void PlayOutroAnimation() { _animator->Play("SceneItem_Outro"); }

protected:
    void OnCreate() override;

private:
    base::Ref<engine::SceneObject> _completedRoot, _inProgressRoot, _lockImage;
    base::Ref<engine::Image> _snapshotImage;
    base::Ref<engine::CanvasGroup> _greyed;
    base::Ref<engine::Button> _playButton, _viewButton, _buildButton, _iconButton;
    base::Ref<LocalizedText> _cityTitle, _sceneTitle;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::Animator> _animator;
    engine::Asset<engine::Sprite> _lockedSprite;
    // Set by Init and sent with each click, so a row has to be initialised before it can be
    // clicked.
    std::string _sceneUid;
};

class ZereruvorevModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<JournalAction, const std::string&> SceneClicked;
    base::Ref<engine::Button> _globeButton, _sightsButton;

    // Scrolls to the scene in progress, or else to the end.
    void Setup(const std::vector<ZereruvorevSceneItemModel>& scenes);

private:
    void ScrollTo(const engine::SceneObject& row);
    void OnScroll(engine::Vec2);
    void OnRowClicked(JournalAction action, const std::string& sceneUid);
    base::Async<> LeaveForBuilding(std::string sceneUid);

    base::Ref<engine::ScrollView> _scrollView;
    base::Ref<ZereruvorevSceneItem> _itemTemplate;
    base::Ref<engine::SceneObject> _lockedSceneItem;  // stands after all scenes, for those that are to come
    base::Ref<engine::SceneObject> _lockedSpeechBubble;
    // Runs while the rows leave for building, and blocks further clicks for that time.
    base::Async<> _leaving;
    // Keyed by scene uid. Rows are never erased, so an entry may belong to a scene that is hidden
    // now.
    base::OrderedMap<std::string, base::Ref<ZereruvorevSceneItem>> _activeSceneItems;
};

}  // namespace Zelk
