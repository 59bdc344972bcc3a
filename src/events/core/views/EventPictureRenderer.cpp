/*
 * Looks up an event's views by name and keeps each picture it makes in a map, so that a second
 * request only switches it on again. A request goes through ShowOnly first, which turns off the
 * other pictures, and reaches Make only when the wanted one is not there yet. ShowOnly also calls
 * LazyInit, so it has to run before _resources is read.
 */
#include "events/core/views/EventPictureRenderer.h"

#include "core/log/BDebug.h"
#include "engine/motion/Skeleton.h"

namespace Zelk {

DESCRIBE(EventVisualConfig, FIELD(Prefabs), FIELD(ViewOverrides));
DESCRIBE(EventPictureRenderer, BASE(ContextedUiBehaviour));

engine::Asset<engine::Template> EventVisualConfig::FindPrefabByName(const std::string& name) const {
    if (const std::string* view = Prefabs.Find(name)) return engine::Asset<engine::Template>(*view);
    // The known names are gathered only after a miss, to make the log entry useful.
    std::string names;
    for (const auto& [known, view] : Prefabs) names += (names.empty() ? "" : ", ") + known;
    BDebug::LogError(LogCat::General, "No view {} among {}", name, names);
    return nullptr;
}

std::string EventVisualConfig::GetViewOverride(int index) const {
    // With three overrides, the indices 0 to 2 are answered; 3 or -1 is logged and gives an empty
    // string.
    if (index >= 0 && index < int(ViewOverrides.size())) return ViewOverrides[index];
    BDebug::LogError(LogCat::Events, "No view override found for place index {}", index);
    return {};
}

void EventPictureRenderer::InitWithContextInternal(IContext& context) {
    _resources = context.Resolve<GameEventResourceManager>();
}

engine::SceneObject* EventPictureRenderer::Refresh(const std::string& eventUid, const std::string& name) {
    if (engine::SceneObject* made = ShowOnly(eventUid, name)) return made;
    return Make(eventUid, name, _resources->GetGenericAsset<engine::Template>(eventUid, name));
}

void EventPictureRenderer::HideEventPicture(const std::string& eventUid, const std::string& name) {
    if (engine::SceneObject* picture = Find(eventUid, name)) picture->SetActive(false);
}

void EventPictureRenderer::SetSpineAnimClipIfCan(const std::string& eventUid, const std::string& name,
                                                 const std::string& animation) {
    const engine::SceneObject* picture = Find(eventUid, name);
    auto* figure = picture ? picture->GetComponentInChildren<engine::Skeleton>() : nullptr;
    // Setting the clip only when it differs lets callers repeat the request without restarting the
    // animation.
    if (figure && figure->Playing() != animation) figure->Set(animation);
}

engine::SceneObject* EventPictureRenderer::Find(const std::string& eventUid, const std::string& name) const {
    // Make stores under this same key, so the two must change together.
    const auto* picture = _eventPictures.Find(eventUid + "_" + name);
    return picture ? picture->Get() : nullptr;
}

engine::SceneObject* EventPictureRenderer::ShowOnly(const std::string& eventUid, const std::string& name) {
    LazyInit();
    engine::SceneObject* wanted = Find(eventUid, name);
    // When nothing is found, wanted is null and the pictures made so far are all switched off, so
    // a failed Make leaves none of them showing.
    for (const auto& [id, picture] : _eventPictures) picture->SetActive(picture == wanted);
    return wanted;
}

engine::SceneObject* EventPictureRenderer::Make(const std::string& eventUid, const std::string& name,
                                                const engine::Asset<engine::Template>& view) {
    if (!view) {
        // Nothing is stored on failure, so the next request tries again and logs again.
        BDebug::LogError(LogCat::General, "{} not found for event {}", name, eventUid);
        return nullptr;
    }
    engine::SceneObject& picture = view->Instantiate(&Owner());
    picture.MoveToBack();
    _eventPictures[eventUid + "_" + name] = &picture;
    return &picture;
}

}  // namespace Zelk
