/*
 * Fills the labels of two curtains when they are initialised. The episode board asks the player's
 * facts for scenes, turns each scene into the capitals of its localized city name, and writes the
 * former as one string and the current one letter by letter. The event curtain takes the short
 * name of the current side map event, and keeps its text if there is none.
 */
#include "ui/screens/CurtainsWithNames.h"

#include "base/Utf8.h"
#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "core/text/ILocalizationManager.h"
#include "core/text/TextUtility.h"
#include "ui/themes/IEventLooks.h"
#include "ui/views/IPlayerFacts.h"

namespace Zelk {

DESCRIBE(TransitionPrefabEpisode, BASE(TransitionPrefab), FIELD(_sourceText), FIELD(_targetCharacters));
DESCRIBE(NPCTransitionPrefab, BASE(TransitionPrefab), FIELD(cityName));

namespace {

// The letters of a scene's name, all of them capitals.
std::vector<std::string> OnTheBoard(const IContext& context, const std::string& scene) {
    const auto city = context.Resolve<IConfig>()->Get<LocationConfig>(scene);
    if (!city) return {};
    std::vector<std::string> letters;
    for (const char32_t letter :
         base::FromUtf8(context.Resolve<ILocalizationManager>()->getLocalizedText(city->LocationName))) {
        // One entry for each code point, not each byte, so a letter of several bytes still fills a
        // single label.
        letters.push_back(FirstCharToUpper(base::ToUtf8({&letter, 1})));
    }
    return letters;
}

}  // namespace

void TransitionPrefabEpisode::Init(const IContext& context) {
    const auto player = context.Find<IPlayerFacts>();
    if (!player) return;
    const auto opened = player->OpenedEpisodeScenes();
    _sourceText->text.clear();
    // Of the opened scenes A, B and C, index 3 - 2 = 1 gives B. With fewer than two the
    // subtraction would wrap round, and the source stays blank.
    if (opened.size() > 1) {
        for (const std::string& letter : OnTheBoard(context, opened[opened.size() - 2])) _sourceText->text += letter;
    }
    const std::vector<std::string> target = OnTheBoard(context, player->CurrentEpisodeScene());
    for (size_t i = 0; i < _targetCharacters.size(); i++) {
        // With 8 labels and a name of 5 letters, labels 0 to 4 are filled and the parents of 5 to
        // 7 are switched off.
        const bool isUsed = i < target.size();
        _targetCharacters[i]->text = isUsed ? target[i] : "";
        _targetCharacters[i]->Owner().Parent()->SetActive(isUsed);
    }
}

void NPCTransitionPrefab::Init(const IContext& context) {
    const auto events = context.Find<IEventLooks>();
    if (const auto event = events ? events->GetCurrentSideMapEvent() : std::nullopt) cityName->text = event->shortName;
}

}  // namespace Zelk
