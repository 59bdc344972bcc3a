/*
 * Runs the screen on which a scene stands. What belongs to one visit lives in _showing: the
 * scene's uid, the intro, where the player came from, the holds on the HUD and the construction
 * view. BeginShowing fills it either for a replay, which builds the scene again as a mere picture,
 * or for normal play, where construction can be opened. OnHide and DisposeContext drop it, so
 * handlers that may run later test it first.
 */
#include "meta/episodes/screen/EpisodeScreenController.h"

#include "base/Clock.h"
#include "config/tables/Map.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/downloads/AwaitDownload.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "level/ICityAssetsProvider.h"
#include "meta/episodes/screen/SceneCompletion.h"
#include "meta/flow/MapGreeting.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SCREEN(EpisodeScreen, EpisodeScreenController);

static bool IsActiveSideMap(IContext& context, ScreenType screen) {
    return std::ranges::any_of(base::Registry<ActiveSideMap>::All(),
                               [&](const auto& sideMap) { return sideMap.entry.isActive(context, screen); });
}

static base::Async<> TravelToScene(base::Object& showing, IContext* context, std::string sceneUid) {
    const auto arrival = AwaitLocation(showing, context, sceneUid);
    const bool isThere = co_await arrival;
    // If the location does not arrive, nothing is reloaded and the scene on screen stays.
    if (isThere) context->Resolve<IScreensBuilder>()->ReloadScreen();
}

// --- Coming and going ---

void EpisodeScreenController::OnShow() {
    _scenes = Context->Resolve<EpisodicScenesManager>();
    _tasks = Context->Resolve<IEpisodeTaskManager>();
    _hud = Context->Resolve<GenericHudManager>();
    // ResetAutoPopups reads _showing, so it is made before the base class runs, and after the
    // services it needs.
    BeginShowing();
    FlowActionsScreenController::OnShow();
    Subscribe();
}

void EpisodeScreenController::BeginShowing() {
    _showing = std::make_unique<Showing>();
    _showing->sceneUid = _scenes->SceneToLoad();
    // Taken out of the manager, so that the way back serves this visit and not a later one.
    _showing->openData = std::exchange(_scenes->OpenData, {});
    // Must be read before the mode is set to Default further down.
    _showing->isReplay = _scenes->ScreenMode == EpisodeScreenMode::Replay;
    const std::string& scene = _showing->sceneUid;
    // A replay starts with no completed tasks, so the scene stands unbuilt whatever the player has
    // done; PlayReplay then builds it up.
    View().Setup(Context->Resolve<ICityAssetsProvider>()->GetGenericAsset("scene"), _tasks->GetOrCreateConfigsOf(scene),
                 _showing->isReplay ? std::vector<std::string>{} : _tasks->GetProgressOf(scene));
    if (_showing->isReplay) {
        _showing->intro = _hud->BlockByIntro();
        return View().ShowExitButton();
    }

    _scenes->ScreenMode = EpisodeScreenMode::Default;
    _scenes->EndCelebration();
    _scenes->MarkVisited(scene);
    _showing->construction = std::make_unique<EpisodeConstruction>(*Context, View());
    _showing->construction->SceneCompleted.Add(_showing.get(), [this](const std::string& completed) {
        CelebrateScene(static_cast<base::Object&>(*_showing), Context.get(), completed, View().SnapshotTaskSoundId);
    });
    const auto player = Context->Resolve<IPlayerManager>()->Player();
    // A negative time means that the intro of this scene has not been played to its end yet.
    // PlayIntro writes the time.
    _showing->hasIntro = player->GetLastInteractionTimestamp(EpisodicScenesManager::IntroName + scene) < 0;
    if (_showing->hasIntro) {
        _showing->intro = _hud->BlockByIntro();
        PlayIntro(*_showing, this);
    }
}

void EpisodeScreenController::Subscribe() {
    View().OnExitButtonClicked.Add(this, &EpisodeScreenController::OnExitButtonClicked);
    View().OnLongPress.Add(this, &EpisodeScreenController::OnLongPress);
    _messages->AddListener<EpisodicProgressBarClickEvent>(
        this, [this](const EpisodicProgressBarClickEvent&) { OnBuildRequested({}); });
    _messages->AddListener<EndOfContentClaimedEvent>(this, [this](const EndOfContentClaimedEvent&) {
        // Reloads only if there is a next scene to open; otherwise the finished one stays.
        if (_showing && _scenes->TryOpenNextScene()) ScreensBuilder->ReloadScreen();
    });
}

void EpisodeScreenController::OnTransitionCompleted() {
    PlayMapMusicAndGreeting(*Context, _scenes->ConfigOf(_scenes->SceneToLoad())->BgMusicId);
    // Waits for the transition, so that the first things built are not hidden by it.
    if (_showing && _showing->isReplay) PlayReplay(*_showing, &View());
}

void EpisodeScreenController::OnHide() {
    // Dropping the construction view does not run its Close, so the screen mode it may have set is
    // put back here.
    _showing.reset();
    if (_scenes) _scenes->ScreenMode = EpisodeScreenMode::Default;
    if (_scenes) _scenes->EndCelebration();
    FlowActionsScreenController::OnHide();
}

void EpisodeScreenController::DisposeContext() {
    // The construction view keeps a reference to the context and must be gone before it.
    _showing.reset();
    FlowActionsScreenController::DisposeContext();
}

void EpisodeScreenController::ResetAutoPopups(Flow& flow) {
    // The mark is used up by the first flow: that one skips popups and levels, later ones in the
    // same visit do not. A replay skips them every time.
    const bool isFirstLook = std::exchange(_showing->hasIntro, false);
    flow.SkipAutoPopups = flow.SkipLevelFlow = isFirstLook || _showing->isReplay;
}

// --- Intro and replay ---

base::Async<> EpisodeScreenController::PlayIntro(Showing& showing, EpisodeScreenController* screen) {
    const base::Hold speaking = screen->Context->Resolve<FlowController>()->Speak();
    EpisodeScreenViewPresenter& view = screen->View();
    const auto config = screen->_scenes->ConfigOf(showing.sceneUid);
    view.ShowIntro(config->Name, config->SceneName);
    co_await base::Seconds(view.IntroShowHudTime);
    // The HUD comes back while the title is still playing.
    showing.intro.LetGo();
    co_await view.IntroDone();

    const auto players = screen->Context->Resolve<IPlayerManager>();
    const double now = std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count();
    // Written only when the title is done, so a player who leaves earlier sees the intro again
    // next time.
    players->Player()->UpdateLastInteractionTimestamp(EpisodicScenesManager::IntroName + showing.sceneUid, now);
    players->Save();
    // A new player's first coins fly across the very place where the two speak.
    const auto wallet = screen->Context->Resolve<IUIWalletManager>();
    while (wallet->IsVisualizing()) co_await base::NextFrame();
    co_await view.Scene().ShowIntroSpeechBubbles();
}

base::Async<> EpisodeScreenController::PlayReplay(Showing&, EpisodeScreenViewPresenter* view) {
    for (size_t task = 0; task < view->Scene().Tasks().size(); task++) {
        // Nothing is paid or saved here; the tasks are built in the view alone.
        co_await base::Seconds(task == 0 ? view->DelayBetweenTasks : view->BuildButtonsShowDelay);
        AudioProxy::PlaySound(view->SceneTaskCompleteSoundId);
        view->Scene().Build(task);
    }
}

// --- What the player asks for ---

void EpisodeScreenController::OnBuildRequested(const BuildEpisodicSceneEvent& request) {
    // Turns away replays, which have no construction view, and requests made while construction is
    // open or building.
    if (!Construction() || _scenes->ScreenMode != EpisodeScreenMode::Default) return;
    // A save from the server, or a new table, may have moved the story on since the scene was set up.
    _scenes->TryOpenNextScene();
    const std::string scene = _scenes->CurrentScene();
    // If the view shows 3 tasks built and the progress says 4, or the story is in another scene,
    // the right scene is fetched and the screen reloaded instead of opening construction on an old
    // picture.
    if (!View().Scene().Shows(_tasks->GetOrCreateConfigsOf(scene), _tasks->GetProgressOf(scene))) {
        return void(TravelToScene(*_showing, Context.get(), scene));
    }
    if (_tasks->IsSceneCompleted(scene)) return void(ModalsBuilder->Open(ModalsType::EndOfContentInfo));
    // A request from elsewhere leaves an earlier way back as it was.
    if (request.IsFromZereruvorev) _showing->openData = {true, request.FromScreen};
    if (Flow* flow = CurrentFlow()) flow->SkipAutoPopups = flow->SkipLevelFlow = true;
    // Once construction is open, OnLongPress ignores the end of the press, so its hold on the HUD
    // has to go now.
    _showing->longPress.LetGo();
    Construction()->Show();
}

// Leads back to where the journal was open, and opens it again.
void EpisodeScreenController::OnExitButtonClicked() {
    if (!_showing || ScreensManager->IsTransitionInProgress()) return;
    // Taken out, so that the way back is used once.
    const EpisodicSceneOpenData from = std::exchange(_showing->openData, {});
    base::Delegate<ScreenType> reopenJournal;
    if (from.IsFromZereruvorev) reopenJournal = {this, [this](ScreenType) { _hud->ShowZereruvorev(); }};
    const bool returnsToSideMap = from.IsFromZereruvorev && IsActiveSideMap(*Context, from.FromScreen);

    if (Construction()) {
        Construction()->Hide();
        // Leaving construction normally stays on this screen. It goes on only to a side map, and
        // not while the view is still open because buttons are appearing or something is being
        // built.
        if (!returnsToSideMap || Construction()->IsOpen()) return;
    }
    _scenes->ScreenMode = EpisodeScreenMode::Default;
    // A replay ends here too: with the mode back at Default, the same screen is shown again for
    // normal play.
    ScreensBuilder->ShowScreen(returnsToSideMap ? from.FromScreen : ScreenType::EpisodeScreen, reopenJournal);
}

void EpisodeScreenController::OnLongPress(bool isPressed) {
    if (!Construction() || Construction()->IsOpen()) return;
    // The empty hold replaces the one taken at the press, which gives the HUD back.
    _showing->longPress = isPressed ? _hud->Hide("looking at the scene") : base::Hold();
}

}  // namespace Zelk
