#include "hud/competition/GameEventDebugPanel.h"

#include "core/device/GameFacts.h"

#include <charconv>

namespace Zelk {

DESCRIBE(GameEventDebugPanel, BASE(engine::Component), FIELD(_debugButton), FIELD(_addScoreButton),
         FIELD(_setScoreButton), FIELD(_resetEventButton), FIELD(_tools), FIELD(_scoreInputField));

void GameEventDebugPanel::Init(IContext& context) { Init(context, context.Find<IGameEventDebugging>()); }

void GameEventDebugPanel::Init(IContext& context, base::Ref<IGameEventDebugging> events) {
    const bool isOffered = events && context.Resolve<GameFacts>()->flags.ZelkDebug;
    Owner().SetActive(isOffered);
    if (!isOffered) return;
    _debugButton->Clicked.Add(this, [this] { _tools->SetActive(!_tools->Active()); });
    _addScoreButton->Clicked.Add(this, [this, events] {
        if (const int score = ParseScoreInputField(); score >= 1) events->IncrementScores(_eventUid, score);
    });
    _setScoreButton->Clicked.Add(this, [this, events] {
        if (const int score = ParseScoreInputField(); score >= 1) events->DebugSetScore(_eventUid, score);
    });
    _resetEventButton->Clicked.Add(this, [this, events] { events->DebugReleaseEvent(_eventUid); });
}

int GameEventDebugPanel::ParseScoreInputField() const {
    const std::string& typed = _scoreInputField->Text();
    int score = 0;
    const auto [end, error] = std::from_chars(typed.data(), typed.data() + typed.size(), score);
    return error == std::errc() && end == typed.data() + typed.size() ? score : -1;
}

}  // namespace Zelk
