#pragma once

#include "ui/views/ScreenType.h"

#include <string>

// What the HUD and the screens under it tell each other, through the MessageDispatcher.
namespace Zelk {

// --- From the HUD ---
// The player wants to play the next level.
struct LevelFlowRequestedEvent {
    bool fromLevelButton = false;
};
// The player wants to spend stars.
struct BuildEpisodicSceneEvent {
    std::string sceneUid = {};
    bool openedFromJournal = false;
    ScreenType sentFrom = ScreenType::None;
};
struct EpisodicProgressBarClickEvent {};
struct EpisodicProgressBarAnimationFinishEvent {};

// --- To the HUD ---
// A task is paid for: the progress bar fills up to what IHudStory says now.
struct EpisodicTaskCompletedEvent {
    std::string taskUid = {};
};
// One star leaves the counter, which shows one less.
struct StarFlyEvent {};
// The player has collected the reward of an event or a scene.
struct OnClaimDone {};

}  // namespace Zelk
