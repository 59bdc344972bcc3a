#pragma once

#include "events/core/family/GameEventResourceManager.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// The views that an event brings for the windows of its family: content/settings/events/UID_KEY.json. Each family
// derives its own record, and names the KEY.
struct EventVisualConfig {
    DESCRIBED;
    base::OrderedMap<std::string, std::string> Prefabs;  // views, by the names under which windows ask for them
    std::vector<std::string> ViewOverrides;              // the sprite of each prize, by its place or milestone

    // What is lacking is logged, and empty.
    engine::Asset<engine::Template> FindPrefabByName(const std::string& name) const;
    std::string GetViewOverride(int index) const;
};

// Shows one view of an event's pack at a time, below its own object. Each is made once.
//
//     _picture->RefreshFromConfig<RaceEventVisualConfig>(uid, "karting_event_picture", "race_game_event_settings");
class EventPictureRenderer : public ContextedUiBehaviour {
public:
    DESCRIBED;

    // Both give the picture; null, and logged, if the event has none of that name.
    template <class TConfig>
    engine::SceneObject* RefreshFromConfig(const std::string& eventUid, const std::string& name,
                                           const std::string& settingsKey) {
        if (engine::SceneObject* made = ShowOnly(eventUid, name)) return made;
        const auto config = _resources->GetGenericAsset<TConfig>(eventUid, settingsKey);
        return config ? Make(eventUid, name, config->FindPrefabByName(name)) : Make(eventUid, settingsKey, nullptr);
    }
    engine::SceneObject* Refresh(const std::string& eventUid, const std::string& name);  // the view events/UID_NAME

    void HideEventPicture(const std::string& eventUid, const std::string& name);
    // Lets the figure in that picture do so again and again, if there is one.
    void SetSpineAnimClipIfCan(const std::string& eventUid, const std::string& name, const std::string& animation);

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    engine::SceneObject* Find(const std::string& eventUid, const std::string& name) const;
    engine::SceneObject* ShowOnly(const std::string& eventUid, const std::string& name);
    engine::SceneObject* Make(const std::string& eventUid, const std::string& name,
                              const engine::Asset<engine::Template>& view);

    base::Ref<GameEventResourceManager> _resources;
    base::OrderedMap<std::string, base::Ref<engine::SceneObject>> _eventPictures;
};

}  // namespace Zelk
