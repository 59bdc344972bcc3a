#include "ui/screens/CurtainsWithNames.h"

#include "ui/themes/IEventLooks.h"
#include "ui/views/IPlayerFacts.h"

namespace Zelk {

DESCRIBE(TransitionPrefabEpisode, BASE(TransitionPrefab), FIELD(_sourceText), FIELD(_targetCharacters));
DESCRIBE(NPCTransitionPrefab, BASE(TransitionPrefab), FIELD(cityName));

namespace {

// The ids of scenes are plain letters, such as "new_york".
std::string OnTheBoard(std::string scene) {
    for (char& letter : scene) letter = letter == '_' ? ' ' : char(std::toupper(static_cast<unsigned char>(letter)));
    return scene;
}

}  // namespace

void TransitionPrefabEpisode::Init(const IContext& context) {
    const auto player = context.Find<IPlayerFacts>();
    if (!player) return;
    const auto opened = player->OpenedEpisodeScenes();
    _sourceText->text = opened.size() < 2 ? "" : OnTheBoard(opened[opened.size() - 2]);
    const std::string target = OnTheBoard(player->CurrentEpisodeScene());
    for (size_t i = 0; i < _targetCharacters.size(); i++) {
        _targetCharacters[i]->text = i < target.size() ? target.substr(i, 1) : "";
    }
}

void NPCTransitionPrefab::Init(const IContext& context) {
    const auto events = context.Find<IEventLooks>();
    if (const auto event = events ? events->GetCurrentSideMapEvent() : std::nullopt) cityName->text = event->shortName;
}

}  // namespace Zelk
