/*
 * Keeps a level's background below an object that can move between two parents, and looks up flags
 * and portraits by name in atlases. The controller needs its getter before InitializeByContext;
 * Refresh does nothing without one.
 */
#include "ui/components/ViewUtilities.h"

#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

SERVICE(CharactersIconsLoader);
SERVICE(FlagsLoader);

using engine::Asset, engine::Sprite;

DESCRIBE(BackgroundImageController, BASE(engine::Component));
DESCRIBE(EpisodeSpeechBubble, BASE(engine::Component), FIELD(_text));

namespace {

constexpr int backgroundOrder = -3;  // behind the other canvases of its screen

Asset<Sprite> FromAtlas(const char* atlas, const std::string& name) {
    // Without the atlas the result is an empty asset.
    return engine::Assets::Has<engine::Atlas>(atlas) ? Asset<engine::Atlas>(atlas)->Find(name) : Asset<Sprite>();
}

}  // namespace

void BackgroundImageController::OnCreate() {
    // Remembered once, since later moves change the parent.
    _defaultParent = Owner().Parent();
    _defaultParentParent = _defaultParent ? _defaultParent->Parent() : nullptr;
    if (auto* canvas = GetComponent<engine::Canvas>()) {
        canvas->overrideSorting = true;
        canvas->order = backgroundOrder;
    }
}

void BackgroundImageController::Refresh() {
    if (!BackgroundImageGetter || !BackgroundImageGetter->ShouldRefreshBg()) return;
    // The old picture goes even if the getter then gives no prefab.
    if (_imageGo) _imageGo->DestroyNow();
    if (const auto prefab = BackgroundImageGetter->GetPrefab()) _imageGo = &prefab->Instantiate(&Owner());
}

void BackgroundImageController::MoveUpInHierarchy() {
    if (!Owner().Parent()) return BDebug::LogError(LogCat::Match3, "BG Image is already at the root of hierarchy");
    MoveBelow(_defaultParentParent.Get());
}

void BackgroundImageController::MoveBelow(engine::SceneObject* parent) {
    Owner().SetParent(parent, engine::SceneObject::Keep::Local);
    // Comes after SetParent, for the order counts among the new siblings.
    Owner().MoveToBack();
}

Asset<Sprite> FlagsLoader::GetSmallCountryFlag(const std::string& countryCode) {
    // "de" becomes "small_de"; an empty code gives the flag of the United States.
    return FromAtlas("flags", countryCode.empty() ? "small_us" : "small_" + countryCode);
}

Asset<Sprite> CharactersIconsLoader::GetCharacterSprite(const std::string& uid) { return FromAtlas("avatars", uid); }

}  // namespace Zelk
