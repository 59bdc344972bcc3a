/*
 * Builds the journal's rows from the scene, task and player services, and turns the clicks that
 * its view reports into requests. OnShow makes one model for each scene, in the order of
 * OrderedScenes, and the view answers with an action and a uid. Play, View and Build close the
 * journal and send a message, while Icon opens the photograph without closing it. Init has to run
 * first, since it resolves the services that the rest relies on.
 */
#include "config/tables/Map.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/WindowDoor.h"
#include "meta/globe/EarthScreen.h"
#include "meta/journal/ZereruvorevModalViewPresenter.h"
#include "meta/journal/ZereruvorevSnapshotModalController.h"
#include "meta/sights/POIManager.h"
#include "player/IEpisodes.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

// The travel journal lists all scenes. It changes nothing itself: it closes, and asks the screen below.
class ZereruvorevModalController : public BaseModalsController<ZereruvorevModalViewPresenter> {
public:
    void Init(IContext& context) override;
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnShow() override;

private:
    ZereruvorevItemState StateOf(const std::string& sceneUid) const;
    void OnSceneClicked(JournalAction action, const std::string& sceneUid);
    void OnGlobeClicked() { ShowGlobe(*_services); }
    void OnSightsClicked() { _services->Resolve<POIManager>()->ShowScreen(); }
    template <class Message>
    void Leave(const char* item, Message request);

    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IEpisodicScenesManager> _scenes;
    base::Ref<IEpisodeTaskManager> _tasks;
    base::Ref<MessageDispatcher> _messages;
};
MODAL(ZereruvorevModal, ZereruvorevModalController);

// At once, since a lesson may wait for it.
static base::Async<> OpenJournal(IContext& context) {
    const auto journal = context.Resolve<IModalsBuilder>()->Open(ModalsType::ZereruvorevModal);
    co_await journal;
}
WINDOW_DOOR(ZereruvorevModal, {.open = OpenJournal});

void ZereruvorevModalController::Init(IContext& context) {
    ModalsController::Init(context);
    _playerManager = context.Resolve<IPlayerManager>();
    _scenes = context.Resolve<IEpisodicScenesManager>();
    _tasks = context.Resolve<IEpisodeTaskManager>();
    _messages = context.Resolve<MessageDispatcher>();
}

// The current scene is in progress only until its tasks are completed. After that it is judged
// like the others, by whether it is among the opened scenes. Completed therefore means no more
// than opened, and says nothing certain about the tasks.
ZereruvorevItemState ZereruvorevModalController::StateOf(const std::string& sceneUid) const {
    if (sceneUid == _scenes->CurrentScene() && !_tasks->IsSceneCompleted(sceneUid))
        return ZereruvorevItemState::InProgress;
    const bool isOpened = std::ranges::count(_playerManager->Player()->PlayerDO().OpenedEpisodeScenes, sceneUid) > 0;
    return isOpened ? ZereruvorevItemState::Completed : ZereruvorevItemState::Locked;
}

void ZereruvorevModalController::OnShow() {
    ModalsController::OnShow();
    std::vector<ZereruvorevSceneItemModel> rows;
    for (const auto& scene : _scenes->OrderedScenes()) {
        const std::string& uid = scene->Uid;
        // Filled by position: scene->Name becomes SceneCityName, and the number of tasks comes
        // before the progress. A scene with 8 task configs and 3 entries of progress ends in 8, 3.
        rows.push_back({uid, scene->Name, scene->SceneName, IEpisodicScenesManager::IconOf(uid), StateOf(uid),
                        int(_tasks->GetOrCreateConfigsOf(uid).size()), int(_tasks->GetProgressOf(uid).size())});
    }
    View().Setup(rows);
    View()._globeButton->Clicked.Add(this, &ZereruvorevModalController::OnGlobeClicked);
    View()._sightsButton->Clicked.Add(this, &ZereruvorevModalController::OnSightsClicked);
    View()._sightsButton->Owner().SetActive(_services->Resolve<POIManager>()->IsPOIScreenMetaEnabled());
    View().SceneClicked.Add(this, &ZereruvorevModalController::OnSceneClicked);
}

// Being a template, it hands the dispatcher each request under its own type. The window is told to
// close before the request goes out, so whoever handles the message doesn't find the journal still
// untouched.
template <class Message>
void ZereruvorevModalController::Leave(const char* item, Message request) {
    View().HideFromCloseButton();
    LogInteraction("tap_on_hud", "travel_journal", item);
    _messages->TriggerEvent(request);
}

void ZereruvorevModalController::OnSceneClicked(JournalAction action, const std::string& sceneUid) {
    if (!IsVisible()) return;  // closed while its rows were leaving
    // Read before Leave starts to close the window, and sent along with the View and Build
    // requests.
    const ScreenType screen = ScreensManager->TargetScreen();
    switch (action) {
    case JournalAction::Play:
        return Leave("play", LevelFlowRequestedEvent{});
    case JournalAction::View:
        return Leave("view", ViewEpisodicSceneEvent{sceneUid, true, screen});
    case JournalAction::Build:
        return Leave("build", BuildEpisodicSceneEvent{sceneUid, true, screen});
    case JournalAction::Icon:
        // Both tests are needed, as StateOf also gives Completed for an opened scene with tasks
        // left. A click on the icon of such a scene, or of a locked one, does nothing.
        if (StateOf(sceneUid) != ZereruvorevItemState::Completed || !_tasks->IsSceneCompleted(sceneUid)) return;
        // The config is looked up now and captured, so the setup doesn't depend on the sceneUid
        // reference whenever it runs.
        ModalsBuilder->Open<ZereruvorevSnapshotModalController>(
            [scene = _scenes->ConfigOf(sceneUid)](auto& photo) { photo.Setup(scene); });
    }
}

}  // namespace Zelk
