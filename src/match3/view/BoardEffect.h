#pragma once

#include "engine/motion/GoPool.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// Where an effect lies: between floor and tiles, over the tiles, or over the other effects too.
ENUM(ContainerType, UnderFX, FX, OverlayFx)

// What the one who asks for an effect may say about it.
struct FxOptionalParameters {
    engine::Color col = engine::White;
    int skin = 0;
    float scale = 1;
    float angle = 0;                        // degrees
    float duration = 0;                     // of what it shows before it fades; its own clip is stretched to that
    std::string_view picture = {};          // a sprite that it carries
    std::string_view text = {}, note = {};  // what it says, large and small
};

// The top of every view that FxRenderer spawns: how long it stays, and which of its parts follow the parameters.
class BoardEffect : public engine::Component, public engine::IPoolItem {
public:
    DESCRIBED;
    ContainerType container = ContainerType::FX;
    float lifetime = 0.6f;                               // after its duration
    int stock = 1;                                       // made ahead, when a level that needs it begins
    bool turns = false;                                  // to where it flies; it is drawn flying to the right
    std::vector<base::Ref<engine::SceneObject>> tinted;  // their pictures, particles and trails take the colour
    std::vector<base::Ref<engine::SceneObject>> skins;   // one of them shows
    base::Ref<engine::Image> picture;
    base::Ref<engine::Label> text, note;
    base::Ref<engine::SceneObject> body;  // goes when the duration is over; trails and sparks fade by themselves

    void Begin(const FxOptionalParameters& parameters);
    // Its duration is over.
    void Fade();

private:
    void OnInstantiate() override { Owner().SetActive(false); }
    void OnRelease() override { Owner().SetActive(false); }
};

}  // namespace Zelk
