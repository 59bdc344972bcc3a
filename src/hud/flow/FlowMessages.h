#pragma once

#include "ui/effects/OverlayEffectRenderer.h"  // LevelRewardInterruptionEvent
#include "ui/views/ScreenType.h"

#include <string>

// What the HUD, windows and features tell the screens between the levels, and hear from them.
namespace Zelk {

// Offers the next level of the player's location.
struct LevelFlowRequestedEvent {
    bool FromLevelButton = false;
};
struct EventFlowRequestedEvent {};     // offers the next level that counts for an event
struct ManualFlowRequestedEvent {};    // from now on nothing is offered unasked
struct FlowContinueRequestedEvent {};  // offers what the present kind of flow would
struct NextVisitEvent {};              // the player is back after so long that he is greeted as at a start

struct LevelFXChainCompleted {
    std::string LastPlayedMarkerUid;
};

// --- Scenes ---

// Opens the construction view of the scene in progress.
struct BuildEpisodicSceneEvent {
    std::string SceneUid = {};
    bool IsFromZereruvorev = false;  // the travel journal
    ScreenType FromScreen = ScreenType::None;
};
// Replays a finished scene.
struct ViewEpisodicSceneEvent {
    std::string SceneUid = {};
    bool IsFromZereruvorev = false;
    ScreenType FromScreen = ScreenType::None;
};
struct EpisodicProgressBarClickEvent {};
struct EpisodicProgressBarAnimationFinishEvent {};
struct StarFlyEvent {};              // a star has left the counter for a build button
struct EndOfContentClaimedEvent {};  // the event after the last scene has paid, and new scenes may open

}  // namespace Zelk
