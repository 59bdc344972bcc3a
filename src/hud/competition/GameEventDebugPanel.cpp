/*
 * Gives testers buttons that add to or set an event's score, or release the event, through
 * IGameEventDebugging; it switches its own object off without that service or the debug flag.
 */
#include "hud/competition/GameEventDebugPanel.h"

#include "base/Numbers.h"
#include "core/device/GameFacts.h"

namespace Zelk {

DESCRIBE(GameEventDebugPanel, BASE(engine::Component), FIELD(_debugButton), FIELD(_addScoreButton),
         FIELD(_setScoreButton), FIELD(_resetEventButton), FIELD(_tools), FIELD(_scoreInputField));

void GameEventDebugPanel::Init(IContext& context) { Init(context, context.Find<IGameEventDebugging>()); }

void GameEventDebugPanel::Init(IContext& context, base::Ref<IGameEventDebugging> events) {
    const bool isOffered = events && context.Resolve<GameFacts>()->flags.ZelkDebug;
    Owner().SetActive(isOffered);
    if (!isOffered) return;
    _debugButton->Clicked.Add(this, [this] { _tools->SetActive(!_tools->Active()); });
    // The handlers read _eventUid when clicked, so they act on the event last passed to Refresh.
    // Input that is no number parses to -1 and is dropped, as is 0; a score of 1 is the least that
    // gets through.
    _addScoreButton->Clicked.Add(this, [this, events] {
        if (const int score = ParseScoreInputField(); score >= 1) events->IncrementScores(_eventUid, score);
    });
    _setScoreButton->Clicked.Add(this, [this, events] {
        if (const int score = ParseScoreInputField(); score >= 1) events->DebugSetScore(_eventUid, score);
    });
    _resetEventButton->Clicked.Add(this, [this, events] { events->DebugReleaseEvent(_eventUid); });
}

int GameEventDebugPanel::ParseScoreInputField() const { return base::ToNumber(_scoreInputField->Text()).value_or(-1); }

}  // namespace Zelk
