#pragma once

// What the picture above the board of a helping-hands level tells the rest of the level, and the tutorial.
namespace Zelk {

struct HelpingHandsContentRevealFinishedEvent {};   // it has come in
struct HelpingHandsAnimateGridEvent {};             // it is complete, and takes the board's place
struct HelpingHandsContentButtonsRevealedEvent {};  // the way back to the map is offered

}  // namespace Zelk
