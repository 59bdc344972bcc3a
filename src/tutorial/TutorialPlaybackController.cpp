/*
 * Decides which tutorial plays and when, and records it as completed. StartTutorial builds three
 * lists: a sorted sequence, tutorials that may come at any moment, and those of the map's flow.
 * OnUpdate plays from the first two, one at a time, through Begin and EndPlaying, with the current
 * one held in _playing. The flow actions below run the third list themselves and do not use
 * _playing. All of them go through Complete, which saves the player.
 */
#include "tutorial/TutorialPlaybackController.h"

#include "config/tables/System.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "hud/flow/FlowController.h"
#include "player/FunnelSteps.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Inventory.h"
#include "player/PlayerProfileLocal.h"
#include "tutorial/lessons/Match3Tutorial.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalsTags.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(TutorialPlaybackController, BASE(engine::Component));

SERVICE(TutorialPlaybackController, ITutorialPlaybackController).MadeBy([](IContext&) {
    return &engine::SceneObject::Create("Tutorial").AddComponent<TutorialPlaybackController>();
});

static void StartTutorials(IContext& context) { context.Resolve<TutorialPlaybackController>()->StartTutorial(); }
GAME_HOOK(PlayerServicesMade, Tutorials, StartTutorials);

void TutorialPlaybackController::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    _profile = context.Resolve<PlayerProfileLocal>();
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        // New tutorial data rebuilds everything, but does not start tutorials that were stopped.
        if (_isRunning && update.Has<TutorialConfig>()) StartTutorial();
    });
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this, &TutorialPlaybackController::OnScreenChanged);
    context.Resolve<IModalsManager>()->HoldBackDelayedWhile(
        [flow = context.Resolve<FlowController>()] { return flow && flow->IsBlockedByTutorial(); });
}

bool TutorialPlaybackController::IsEnabled() const { return _isRunning && _profile->IsTutorialEnabled(); }

// --- What there is to be taught ---

void TutorialPlaybackController::StartTutorial() {
    // Whatever is playing is dropped here without being completed, so the rebuilt lists can offer
    // it again.
    StopTutorial();
    const auto rows = _config->Get<TutorialConfig>();
    if (rows.empty()) BDebug::LogError(LogCat::Tutorial, "TutorialConfig is null");
    for (const auto& [uid, row] : rows) {
        if (row->Enabled) ReadRow(*row);
    }
    // Stable, so rows with the same order keep the order in which the table gave them.
    std::ranges::stable_sort(_sequence, {}, [](const auto& tutorial) { return tutorial->order; });
    for (const auto& [name, order, entry] : base::Registry<JustInTimeTutorial>::All()) {
        const auto* type = base::Registry<TutorialSetupType>::Find(entry.type);
        Play play = FindStep(name);
        // A bad row in the table is logged and skipped, but a registered tutorial without its
        // parts throws, and _isRunning then stays false.
        if (!type || !play) throw base::BadCall("the tutorial " + name + " has no setup or no step");
        _justInTime.push_back(std::make_shared<Tutorial>(
            Tutorial{std::make_unique<TutorialSetup>(*_context, name, ""), *type, std::move(play)}));
    }
    _isRunning = true;
}

void TutorialPlaybackController::StopTutorial() {
    _isRunning = false;
    _playing.reset();
    _sequence.clear();
    _justInTime.clear();
    _flow.clear();
    _tutorialLevelUidByBooster.clear();
}

// A registered step takes precedence over a board lesson of the same name. The result is null if
// there is neither, and both callers check for that.
TutorialPlaybackController::Play TutorialPlaybackController::FindStep(const std::string& name) const {
    if (const auto* step = base::Registry<TutorialStepType>::Find(name)) return step->play;
    if (const auto lesson = Match3Tutorial::Find(name)) {
        return [lesson](TutorialStep& step) { return PlayMatch3Tutorial(step, *lesson); };
    }
    return nullptr;
}

void TutorialPlaybackController::ReadRow(const TutorialConfig& row) {
    // A row without a prefab belongs to the flow, and its type names both its conditions and its
    // step. Otherwise the type gives the conditions and the prefab the step.
    const bool isFlow = row.Prefab.empty();
    const auto* type = base::Registry<TutorialSetupType>::Find(row.Type);
    if (!type) {
        return BDebug::LogError(LogCat::Tutorial, "Couldn't find tutorial {} of type: {}",
                                isFlow ? "flow step" : "step setup", row.Type);
    }
    Play play = FindStep(isFlow ? row.Type : row.Prefab);
    if (!play) {
        return BDebug::LogError(LogCat::Tutorial, "Couldn't find tutorial step setup prefab with name: {}", row.Prefab);
    }
    const auto lesson = Match3Tutorial::Find(row.Prefab);
    auto tutorial = std::make_shared<Tutorial>(
        Tutorial{std::make_unique<TutorialSetup>(*_context, row.Name, row.LevelUid), *type, std::move(play),
                 float(row.Order), row.ShouldRestart && !isFlow, lesson && lesson->ShowsMoves()});
    if (lesson) tutorial->requiredBoosters = lesson->RequiredBoosters;
    for (const auto& booster : tutorial->requiredBoosters) {
        // The first row that teaches a booster keeps it, in the order of the table, since the
        // sequence is not yet sorted.
        if (!_tutorialLevelUidByBooster.contains(booster)) _tutorialLevelUidByBooster[booster] = row.LevelUid;
    }
    (isFlow ? _flow : _sequence).push_back(std::move(tutorial));
}

// --- One after the other ---

void TutorialPlaybackController::OnUpdate() {
    if (!_isRunning) return;
    if (_playing) {
        // A reload of its screen while it runs starts everything afresh, and the tutorial is not
        // completed. Leaving the screen, in contrast, ends it below.
        if (!_playing->run.IsDone() && _playing->step->IsScreenReloaded()) return StartTutorial();
        if (!_playing->run.IsDone() && !_playing->step->HasLeftItsScreen()) return;
        EndPlaying();
    }
    // The sequence gets its turn in the same frame unless one of the others has just begun.
    if (!PlayJustInTime()) PlaySequence();
}

// One of them is asked in each frame: some have to look far for their answer.
bool TutorialPlaybackController::PlayJustInTime() {
    if (_justInTime.empty()) return false;
    // Moves the first to the end and examines it there: A, B, C becomes B, C, A, and A is asked.
    // The next frame asks B, and removing the one examined is a plain pop_back.
    std::ranges::rotate(_justInTime, _justInTime.begin() + 1);
    const auto tutorial = _justInTime.back();
    const bool isOver = tutorial->MustExit();
    // One that is over is completed even while tutorials are disabled; one that can neither end
    // nor begin stays in the list for another round.
    if (!isOver && !(IsEnabled() && tutorial->MayEnter())) return false;
    _justInTime.pop_back();
    isOver ? Complete(*tutorial->setup) : Begin(tutorial);
    // False after a mere completion, so that this does not cost the sequence its frame.
    return !isOver;
}

// One that waits and may then both begin and end still plays.
void TutorialPlaybackController::PlaySequence() {
    // The first that can neither begin nor end holds up all behind it, while those that are over
    // are cleared away in the same frame.
    while (!_sequence.empty()) {
        const auto tutorial = _sequence.front();
        const bool mayEnter = IsEnabled() && tutorial->MayEnter();
        // At the first look an end wins, even if it might also begin. After it has waited for at
        // least one look, the beginning wins. If it may not begin, it ends in either case.
        if (tutorial->MustExit() && !(mayEnter && std::exchange(tutorial->wasExamined, true))) {
            _sequence.erase(_sequence.begin());
            Complete(*tutorial->setup);
            continue;
        }
        tutorial->wasExamined = true;
        if (!mayEnter) return;
        _sequence.erase(_sequence.begin());
        return Begin(tutorial);
    }
}

void TutorialPlaybackController::Report(const TutorialSetup& setup) {
    LogFunnelStepOnce(*_playerManager->Player(), FunnelEvent("nux", "tutorial", setup.Name));
}

void TutorialPlaybackController::Begin(std::shared_ptr<Tutorial> tutorial) {
    Report(*tutorial->setup);
    // Asked before the step plays, since that may open its window at once.
    _context->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::Tutorial);
    auto step = std::make_unique<TutorialStep>(*_context, *tutorial->setup);
    TutorialStep& begun = *step;
    // Stored before play is called, so that code run by the step already finds a tutorial playing.
    _playing = {tutorial, std::move(step), {}};
    auto run = tutorial->play(begun);
    // The call may have stopped or restarted the tutorials. The run is kept only if this very step
    // is still the current one; the address is compared and not followed.
    if (_playing && _playing->step.get() == &begun) _playing->run = std::move(run);
}

// Also one that has failed, or whose screen was left: it is not tried again.
void TutorialPlaybackController::EndPlaying() {
    // Empties _playing before anything else, and keeps the tutorial alive until its name has been
    // logged and its completion saved.
    const Playing played = std::move(*std::exchange(_playing, std::nullopt));
    if (const auto error = played.run.Error()) {
        base::LogException(error, "the tutorial " + played.tutorial->setup->Name);
    }
    Complete(*played.tutorial->setup);
}

void TutorialPlaybackController::Complete(const TutorialSetup& setup) {
    // A repeated completion neither changes the player nor saves again.
    if (setup.IsCompleted()) return;
    _playerManager->Player()->CompleteTutorialStep(setup.Name);
    _playerManager->Save();
}

// --- Within the flow of a map screen ---

bool TutorialPlaybackController::WantsMap() const {
    const auto wantsIt = [](const auto& tutorial) { return !tutorial->MustExit() && tutorial->MayEnter(); };
    // Of the sequence only the first is asked, because those behind it cannot begin before it. The
    // others are all asked, as any of them may come next.
    return IsEnabled() && (_playing || (!_sequence.empty() && wantsIt(_sequence.front())) ||
                           std::ranges::any_of(_justInTime, wantsIt));
}

// Hands back both the step and its run, since the run works on the step by reference: the caller
// must keep the step until the run is done.
std::unique_ptr<TutorialStep> TutorialPlaybackController::TryToPlayFlowTutorial(base::Async<>& run) {
    const auto isOver = [](const auto& tutorial) { return tutorial->MustExit() || tutorial->setup->IsWon(); };
    std::erase_if(_flow, isOver);
    for (const auto& tutorial : _flow) {
        if (!IsEnabled() || !tutorial->setup->IsPreviousWon() || !tutorial->MayEnter()) continue;
        Report(*tutorial->setup);
        // Completed before it plays, unlike those of the sequence, so one that is broken off still
        // counts as done.
        Complete(*tutorial->setup);
        auto step = std::make_unique<TutorialStep>(*_context, *tutorial->setup);
        run = tutorial->play(*step);
        return step;
    }
    return nullptr;
}

// A tutorial that is due at home has it to itself: no window opens by itself, and no level is offered.
static base::Async<FlowNext> GiveWayToTutorial(Flow& flow) {
    const auto tutorials = flow.Context.Resolve<TutorialPlaybackController>();
    const auto screens = flow.Context.Resolve<IScreensManager>();
    if (!tutorials->IsEnabled()) co_return FlowNext::GoOn;
    while (screens->IsTransitionInProgress()) co_await base::NextFrame();
    // Asked after the transition, when the new screen is in place for the conditions. A stop here
    // ends the flow before it offers anything more.
    co_return tutorials->WantsMap() ? FlowNext::Stop : FlowNext::GoOn;
}
FLOW_ACTION(GiveWayToTutorial, ScreenType::Map, FlowOrder::Tutorial - 50);

static base::Async<FlowNext> PlayFlowTutorial(Flow& flow) {
    base::Async<> run;
    // Held in this coroutine across the wait below, as the run still uses it.
    const auto step = flow.Context.Resolve<TutorialPlaybackController>()->TryToPlayFlowTutorial(run);
    if (step) co_await run;
    co_return FlowNext::GoOn;
}
FLOW_ACTION(PlayFlowTutorial, ScreenType::Map, FlowOrder::Tutorial);

// --- Levels and their boosters ---

bool TutorialPlaybackController::IsLevelBusyWithTutorial(const std::string& levelUid, int stage) const {
    // Stages above 0 are never busy: a level whose first stage is won is free, even if its lesson
    // is still listed.
    if (!IsEnabled() || stage > 0 || levelUid.empty()) return false;
    const auto teaches = [&](const auto& tutorial) {
        return tutorial->needsBoard && tutorial->setup->LevelUid == levelUid && !tutorial->MustExit();
    };
    // The one that plays has already been taken out of the sequence, so it is asked separately.
    return std::ranges::any_of(_sequence, teaches) || (_playing && teaches(_playing->tutorial));
}

std::string TutorialPlaybackController::TutorialLevelUidByBooster(const std::string& booster) const {
    const std::string* levelUid = _tutorialLevelUidByBooster.Find(booster);
    const bool isStillTaught =
        IsEnabled() && levelUid && _context->Resolve<ILocationManager>()->GetLevelStage(*levelUid) < 1;
    // Empty if no row teaches the booster, if tutorials are off, or once the level has reached
    // stage 1.
    return isStillTaught ? *levelUid : "";
}

void TutorialPlaybackController::OnScreenChanged(ScreenType screen, ScreensController*) {
    if (screen == ScreenType::EpisodeScreen && IsEnabled()) TopUpBoosters();
}

// Whoever comes home before a lesson has enough of what it teaches.
void TutorialPlaybackController::TopUpBoosters() {
    constexpr int enough = 3;
    for (const auto& tutorial : _sequence) {
        if (tutorial->requiredBoosters.empty() || tutorial->MustExit()) continue;
        // Limited to lessons that come next: the previous level must be won and the lesson's own
        // not yet.
        if (!tutorial->setup->IsPreviousWon() || tutorial->setup->IsWon()) continue;
        Inventory& things = _playerManager->PlayerInventory();
        for (const auto& booster : tutorial->requiredBoosters) {
            if (const int amount = things.GetBoosterAmount(booster); amount < enough) {
                // Fills up to three and no further: one becomes three by adding two, and five stay
                // five. Coming home again without using any adds nothing.
                things.AddBooster(booster, enough - amount);
            }
        }
    }
}

}  // namespace Zelk
