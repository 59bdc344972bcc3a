#pragma once

#include "engine/scene/Template.h"
#include "hud/competition/League.h"
#include "hud/dialogs/GenericNarrativeMessage.h"

#include <map>

namespace Zelk {

// The stage of a dialog: who stands where, and the one bubble. The positions 0 to 3 are its own places; at any other a
// character stands by his own NarrativeCharacterWidget.
class CustomMessageManager : public engine::Component {
public:
    DESCRIBED;

    // Ends when the speaker is there and has said it all.
    base::Async<> ShowMessage(const PBConfig::Phrase& phrase, engine::SceneObject& character,
                              std::optional<League> league);
    void FastForwardCurrentMessage();
    base::Async<> TriggerOutro();  // the bubble goes, and then everybody
    void Reset();

private:
    struct Speaker {
        base::Ref<engine::SceneObject> character, effect;
        base::Ref<NarrativeCharacterWidget> widget;
        bool isLeaving = false;
    };

    base::Async<> Speak(PBConfig::Phrase phrase, base::Ref<engine::SceneObject> character,
                        std::optional<League> league);
    base::Async<> ClearStage();
    base::Async<> HideCharacterAt(int position);
    void TakeOut(int position);
    Speaker* Place(const PBConfig::Phrase& phrase, engine::SceneObject& character);
    void GiveTheFloor(const PBConfig::Phrase& phrase, std::optional<League> league);
    void ShowEffect(Speaker& speaker, const std::string& key);

    std::vector<base::Ref<NarrativeCharacterWidget>> _holders;
    base::Ref<engine::SceneObject> _genericCharactersHolder, _genericMessageHolder;
    base::Ref<GenericNarrativeMessage> _genericMessagePrefab;
    base::OrderedMap<std::string, engine::Asset<engine::Template>> _specialFX;
    float _delayBeforeFirstBubble = 0.1f;

    std::map<int, Speaker> _speakers;  // by position
    base::Ref<GenericNarrativeMessage> _message;
    engine::Tween _delay;
};

}  // namespace Zelk
