/*
 * Brings the player to a city's map once the city's bundles are there. OpenScreen waits for
 * Prepare, which settles the city, records it as current, has missing bundles fetched and may set
 * up a replay of its scene; Show runs only if Prepare agrees. While bundles are missing,
 * ShowItCome opens a window whose presenter draws the progress and whose controller decides how
 * the visit ends. That result travels through a shared End value, written by the window and read
 * after it has closed.
 */
#include "meta/locations/SafeMapOpener.h"

#include "assets/bundles/LocationBundleManager.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "config/tables/Map.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowController.h"
#include "logic/locks/ILockManager.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "meta/locations/LocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/connection/AskServer.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/ScreensController.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A bar that follows a city's download at an easy pace.
class CityLoadingModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _goButton;

    void Setup(std::function<float()> progress) {
        _progress = std::move(progress);
        _animTimer = base::Random::Shared().Range(_minAnimTime, _maxAnimTime);
        _moveTimer = 0;
        // No real percentage equals -1, so the call below writes the texts even at 0 percent and
        // when the window is shown again.
        _percent = -1;
        SetLoadingProgress(_target = _progress());
    }
    // The percentage is truncated, so 0.999 still counts as 99. Only a progress of 1 finishes,
    // which is why OnUpdate has to jump to it at the end.
    bool IsFinished() const { return _percent == 100; }

protected:
    void OnUpdate() override {
        if (!_progress || IsFinished()) return;
        _moveTimer += base::Clock::Delta();
        // Asks for the real progress every half second by default and restarts the timer. Once the
        // target is 1 it is left alone, so the timer runs on.
        if (_target < 1 && _moveTimer > _progressUpdateRate) {
            _moveTimer = 0;
            _target = engine::Clamp01(_progress());
        }
        // The share of the remaining way grows with the timer. With an _animTimer of 5 it stays
        // near 0.1 while the download runs; after completion it climbs to 1 within those 5
        // seconds.
        const float shown = engine::Lerp(_progressBar->Progress(), _target, engine::Clamp01(_moveTimer / _animTimer));
        // The bar does not move back if the reported progress drops. Near the end it snaps to
        // exactly 1, without which truncation could hold it at 99 percent.
        if (_target > _progressBar->Progress()) SetLoadingProgress(_target >= 1 && shown > 0.995f ? 1 : shown);
    }

private:
    void SetLoadingProgress(float progress) {
        _progressBar->SetProgress(progress);
        // The bar moves each time, but the texts change only with the whole percentage. The
        // exchange stores the new value first, so IsFinished below already judges by it.
        if (const int percent = int(engine::Clamp01(progress) * 100); std::exchange(_percent, percent) == percent)
            return;
        _progressText->text = Localization->getLocalizedTextWithArgs("LOADING_PROGRESS_TEXT", {_percent});
        _headerText->SetTextId(IsFinished() ? "READY_TO_GO" : "GETTING_READY_DOTS");
        _descriptionText->SetTextId(IsFinished() ? "CITY_LOADING_MODAL_FINISHED"
                                                 : "CITY_LOADING_MODAL_BEING_PROCESSED");
        _buttonText->SetTextId(IsFinished() ? "LEVEL_START_GO_BTN" : "GO_NOW");
    }

    base::Ref<LocalizedText> _headerText, _descriptionText, _buttonText;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::Label> _progressText;
    float _progressUpdateRate = 0.5f, _minAnimTime = 5, _maxAnimTime = 7;

    std::function<float()> _progress;
    float _target = 0, _moveTimer = 0, _animTimer = 1;
    int _percent = -1;
};
DESCRIBE(CityLoadingModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_goButton), FIELD(_headerText),
         FIELD(_descriptionText), FIELD(_buttonText), FIELD(_progressBar), FIELD(_progressText),
         FIELD(_progressUpdateRate), FIELD(_minAnimTime), FIELD(_maxAnimTime));

// Go before the end only closes it, and the download goes on.
class CityLoadingModalController : public BaseModalsController<CityLoadingModalViewPresenter>, public ITickable {
public:
    enum class End { Left, GoesOn, Failed };
    // The caller keeps the other reference to end, so the result can still be read after the
    // window is gone.
    void SetVisit(std::string locationUid, std::shared_ptr<End> end) {
        _locationUid = std::move(locationUid);
        _end = std::move(end);
    }

protected:
    void OnContextInitialized() override { _tickables = {base::Ref<ITickable>(this)}; }
    void OnShow() override {
        ModalsController::OnShow();
        // Time spent offline before this showing must not count towards the limit.
        _offlineFor = 0;
        // The lambda holds its own copies of the manager and the uid and does not reach back into
        // this controller.
        View().Setup([bundles = _services->Resolve<LocationBundleManager>(), uid = _locationUid] {
            return bundles->GetLocationLoadingProgress(uid);
        });
        View()._goButton->Clicked.Add(this, &CityLoadingModalController::OnGo);
    }
    void OnHide() override { _services->Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::CityLoading); }
    void Tick() override {
        constexpr float NetworkFailedDelay = 15;
        if (!IsVisible()) return;
        // Only an unbroken time offline counts: after 10 seconds, one frame with a connection
        // starts again from 0. A finished bar also stops the count, since nothing is left to
        // fetch.
        _offlineFor = Connectivity::Reachable || View().IsFinished() ? 0 : _offlineFor + base::Clock::Delta();
        if (_offlineFor >= NetworkFailedDelay || HasDownloadFailed()) EndWith(End::Failed);
    }

private:
    void OnGo() { EndWith(View().IsFinished() ? End::GoesOn : End::Left); }
    // It may have failed while this window still waited for its turn.
    bool HasDownloadFailed() const {
        const auto bundles = _services->Resolve<LocationBundleManager>();
        // Neither loading nor complete means that the download has stopped short.
        return !bundles->IsLocationBeingLoaded(_locationUid) && bundles->NeedsDownload(_locationUid);
    }
    // The result is written before hiding, because ShowItCome reads it as soon as the window is
    // over.
    void EndWith(End end) {
        *_end = end;
        Hide();
    }

    std::string _locationUid;
    std::shared_ptr<End> _end;
    float _offlineFor = 0;
};
MODAL(CityLoading, CityLoadingModalController);

// Whether the player goes on; nothing if the city cannot come now.
static base::Async<std::optional<bool>> ShowItCome(IContext& context, std::string uid) {
    using End = CityLoadingModalController::End;
    // The uid is a parameter by value, since it is used again after the wait. The context is only
    // referenced and has to outlive the coroutine.
    const auto bundles = context.Resolve<LocationBundleManager>();
    if (!bundles->NeedsDownload(uid)) co_return true;
    if (Connectivity::Reachable) {
        // Starts before the window opens, so the download already runs while the window waits for
        // its turn.
        bundles->TryLoadSingleLocationBundles(uid);
        // Left is the starting value, so a window closed in any way that sets no result does not
        // take the player to the city.
        const auto end = std::make_shared<End>(End::Left);
        const auto window = context.Resolve<IModalsBuilder>()->Open<CityLoadingModalController>(
            [uid, end](auto& modal) { modal.SetVisit(uid, end); }, {.mode = ShowMode::Delayed});
        co_await window;
        if (*end != End::Failed) co_return *end == End::GoesOn;
    }
    // Reached when there was no connection at the start and when the window ended as Failed.
    context.Resolve<MessageDispatcher>()->TriggerEvent(FailedToLoadLocationBecauseOfNoConnection{uid});
    co_return std::nullopt;
}

base::Async<bool> SafeMapOpener::Prepare(IContext& context, std::string uid) {
    const auto players = context.Resolve<IPlayerManager>();
    // The special uid stands for wherever the player is now. If that is empty too, the next line
    // supplies the default.
    if (uid == LocationConstants::SpecialLocation) uid = players->CurrentLocationUid();
    if (uid.empty()) uid = LocationConstants::DefaultLocation;
    // Set before the download, so the city stays the current one even if the player does not go
    // on.
    players->SetCurrentLocation(uid);
    const bool isLocked = context.Resolve<ILockManager>()->IsLocked(uid, LockItemType::Location);
    // An open city clears the value, so an earlier preview does not linger.
    context.Resolve<LocationManager>()->PreviewedLocation = isLocked ? uid : "";
    // A city that is still closed shows how its scene will be built, one that is finished how that was. Both lead home.
    const auto scenes = context.Resolve<EpisodicScenesManager>();
    const auto arrival = AskServer(context, &context, [&context, uid] { return ShowItCome(context, uid); });
    const std::optional<bool> goesOn = co_await arrival;
    // No answer and a plain no both end the visit here, before any replay is prepared.
    if (!goesOn.value_or(false)) co_return false;
    // A city without a scene, or whose scene is the current one, needs no replay and can be
    // entered as it is.
    if (scenes->ConfigOf(uid)->Uid.empty() || uid == scenes->CurrentScene()) co_return true;
    if (isLocked || context.Resolve<IEpisodeTaskManager>()->IsSceneCompleted(uid)) scenes->PrepareReplay(uid, {});
    co_return true;
}

void SafeMapOpener::Show(IContext& context, ScreenType map, std::string source) {
    const auto offerNothing = [](ScreensController& screen) {
        // Screens that do not offer flow actions fail the cast and are left alone.
        if (auto* flow = dynamic_cast<IFlowActionsScreenController*>(&screen)) flow->Setup({});
    };
    context.Resolve<IScreensBuilder>()->Show({.type = map, .setup = offerNothing, .source = std::move(source)});
}

base::Async<> SafeMapOpener::OpenScreen(IContext& context, std::string locationUid, ScreenType map) {
    // Prepare must finish first, as it sets the current location and any replay before the screen
    // is built.
    const bool isThere = co_await Prepare(context, locationUid);
    if (isThere) Show(context, map);
}

}  // namespace Zelk
