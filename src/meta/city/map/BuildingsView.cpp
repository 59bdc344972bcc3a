/*
 * Veils the wonders that are not yet restored and lights up the one that is due, by setting
 * numbered properties on the materials of the map's background strips. UpdateBuildingMasks
 * repaints every strip from the config and the state of the wonders, and PaintMask notes in which
 * slot of which strip a wonder was painted. The fades and impacts find their materials through
 * these notes, so they do nothing for a wonder that has not been painted. _currentHighlightedUid
 * names the wonder to which they apply.
 */
#include "meta/city/map/BuildingsView.h"

#include "base/Clock.h"
#include "config/tables/City.h"
#include "core/device/IVibrationsWrapper.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/assets/LatePictures.h"
#include "engine/motion/Tween.h"
#include "hud/wallet/IUIWalletManager.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

DESCRIBE(BuildingsView::GlowFade, FIELD(time), FIELD(delay), FIELD(blend), FIELD(color));
DESCRIBE(BuildingsView::Pulse, FIELD(time), FIELD(delay), FIELD(size));
DESCRIBE(BuildingsView, BASE(engine::Component), FIELD(_mapCamera), FIELD(_fabricTexture), FIELD(_defaultGlowColor),
         FIELD(_glowColorAlpha), FIELD(_fadeIn), FIELD(_fadeOut), FIELD(_impactFade), FIELD(_curtainFadeOutCurve),
         FIELD(_impactZoom), FIELD(_impactScale), FIELD(_impactHapticDelay), FIELD(_hapticType));

namespace {

// The material's properties are numbered 0 to 2, so one strip can show at most three wonders.
constexpr int slotsOfStrip = 3;
constexpr std::string_view glowSuffix = "_blur";

// "_GlowMaskTex" and 1 give "_GlowMaskTex1".
engine::Property OfSlot(std::string_view name, int slot) { return fmt::format("{}{}", name, slot); }
engine::Vec4 AsVector(const engine::Rect& rect) { return {rect.x, rect.y, rect.width, rect.height}; }

// A veil and its glow share a slot.
std::string SlotNameOf(std::string maskRowUid) {
    // Lower case first, so that the suffix is found however the row spells it: "Tower_Blur" and
    // "tower" both give "tower".
    std::ranges::transform(maskRowUid, maskRowUid.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return maskRowUid.substr(0, maskRowUid.find(glowSuffix));
}

// The part of a place that a picture fills whose clear edges were cut off.
engine::Rect Trimmed(const engine::Rect& place, const engine::Sprite& picture) {
    // The trim is in pixels of the full picture, and dividing by its size gives shares of the
    // place. If a picture 200 wide keeps only 50 to 150, a place from 0.2 to 0.6 shrinks to 0.3 to
    // 0.5.
    return engine::Rect::FromCorners(place.At(picture.trim.Min() / picture.size),
                                     place.At(picture.trim.Max() / picture.size));
}

engine::Rect FabricPartOf(const PBConfig::MaskData& placement, const engine::Sprite& fabric) {
    const engine::Rect all = fabric.Uv();
    // Placements without a full pair in both get the whole fabric, which also keeps the reads
    // below within the vectors.
    if (placement.Offset.size() < 2 || placement.Scale.size() < 2) return all;
    const engine::Vec2 corner{placement.Offset[0], placement.Offset[1]}, size{placement.Scale[0], placement.Scale[1]};
    // The shares are taken within the fabric's own part of its texture. An offset of 0.25 and a
    // scale of 0.5 give its middle half.
    return engine::Rect::FromCorners(all.At(corner), all.At(corner + size));
}

}  // namespace

void BuildingsView::Init(IContext& context, CityView& city) {
    _context = &context;
    _city = &city;
    _wondersManager = context.Resolve<WondersManager>();
    // The noted slots point to strips of the city shown before, so they must not outlive it.
    _slotsByWonderAndStrip.clear();
    _currentHighlightedUid.clear();
    context.Resolve<IConfig>()->OnConfigUpdated.Add(this, &BuildingsView::OnConfigUpdated);
    context.Resolve<IUIWalletManager>()->CurrenciesVisualizationStartedEvent.Add(
        this, &BuildingsView::OnCurrenciesVisualizationStarted);
    const auto messages = context.Resolve<MessageDispatcher>();
    // Init may run again for another city; without this the view could listen twice and fade twice
    // for one event.
    messages->Unsubscribe(this);
    messages->AddListener(this, &BuildingsView::OnMonumentFadeEvent);
}

void BuildingsView::OnConfigUpdated(const ConfigUpdate& update) {
    // Other tables don't change what is painted here.
    if (update.Has<MapBackgroundMaskConfig>()) UpdateBuildingMasks();
}

// --- Painting ---

void BuildingsView::UpdateBuildingMasks() {
    for (auto* strip : _city->Views()) ShowBuilding(*strip);
}

// Brings a strip back to a state without masks. The textures are emptied, and the blends and
// scales return to 1, which also undoes what earlier fades have left there.
void BuildingsView::ResetAllMasks(engine::Material& material) const {
    material.Set("_GradientColor", *engine::Color::Parse("#082B79"));
    material.Set("_GlowColor", _defaultGlowColor.WithAlpha(_glowColorAlpha));
    for (int slot = 0; slot < slotsOfStrip; slot++) {
        for (const char* texture : {"_GlowMaskTex", "_VailMaskTex", "_FabricTex"}) {
            material.Set(OfSlot(texture, slot), std::shared_ptr<engine::Texture>());
        }
        for (const char* value : {"_GlowBlendValue", "_VailBlendValue", "_Scale"}) {
            material.Set(OfSlot(value, slot), 1.0f);
        }
    }
}

// Slots are handed out by name in the order of the table, whether or not a mask is due. With the
// rows "bridge", "tower" and "tower_blur" the bridge has slot 0, and the tower and its glow share
// slot 1, even after the bridge has lost its veil.
void BuildingsView::ShowBuilding(CityBackgroundSpriteView& strip) {
    ResetAllMasks(strip.Material());
    std::vector<std::string> slotNames;
    for (const auto& [uid, mask] : _context->Resolve<IConfig>()->Get<MapBackgroundMaskConfig>()) {
        if (std::ranges::count(mask->MaskData, strip.GetSpriteName(), &PBConfig::MaskData::FragmentUid) == 0) continue;
        // For a name not yet seen this is the length of the list, which is just the next free
        // slot.
        const auto slot = size_t(std::ranges::find(slotNames, SlotNameOf(uid)) - slotNames.begin());
        if (slot == slotNames.size()) slotNames.push_back(SlotNameOf(uid));
        // A fourth name is still counted but not painted, as the material has no properties for
        // it.
        if (slot < slotsOfStrip) PaintMask(*mask, strip, int(slot));
    }
}

void BuildingsView::PaintMask(const MapBackgroundMaskConfig& mask, CityBackgroundSpriteView& strip, int slot) {
    const bool isGlow = mask.MaskUid.ends_with(glowSuffix);
    const std::string& wonder = mask.PlaceableUid;
    const bool isDue = isGlow ? _wondersManager->ShouldShowGlow(wonder) : _wondersManager->ShouldShowVail(wonder);
    // The slot then stays as ResetAllMasks left it, without a texture.
    if (!isDue || !engine::Assets::Has<engine::Sprite>(mask.MaskUid)) return;
    if (isGlow) _currentHighlightedUid = wonder;
    // A veil and its glow write the same entry, as they share both strip and slot.
    _slotsByWonderAndStrip[wonder][strip.GetSpriteName()] = {&strip, slot};

    // The search can't fail, because ShowBuilding passes on only masks that have a placement for
    // this strip.
    const auto& place = *std::ranges::find(mask.MaskData, strip.GetSpriteName(), &PBConfig::MaskData::FragmentUid);
    const engine::Asset<engine::Sprite> shape(mask.MaskUid);
    const std::string kind = isGlow ? "_Glow" : "_Vail";
    engine::Material& material = strip.Material();
    material.Set(OfSlot(kind + "MaskTex", slot), engine::LatePictures::TextureOf(shape));
    material.Set(OfSlot(kind + "UVInfo", slot), AsVector(Trimmed({place.X, place.Y, place.Z, place.W}, *shape)));
    // Tells where the shape lies in its texture, while the line before tells where it lies on the
    // strip.
    material.Set(OfSlot(kind + "UVRange", slot), AsVector(shape->Uv()));
    // Only a veil is covered with fabric.
    if (isGlow) return;
    material.Set(OfSlot("_FabricTex", slot), engine::LatePictures::TextureOf(_fabricTexture));
    material.Set(OfSlot("_FabricUVInfo", slot), AsVector(FabricPartOf(place, *_fabricTexture)));
}

// --- Fading ---

base::Async<> BuildingsView::Animate(std::string wonderUid, float seconds, float delay, Paint paint) {
    // The slots are copied, because a repaint may change the notes while this waits between
    // frames. The uid is taken by value for the same reason: the caller's string may be gone or
    // changed by then.
    std::vector<Slot> slots;
    for (const auto& [stripName, slot] : _slotsByWonderAndStrip[wonderUid]) {
        if (slot.strip) slots.push_back(slot);
    }
    // A wonder without a painted slot ends here, before the delay.
    if (slots.empty()) co_return;
    if (delay > 0) co_await base::Seconds(delay);
    for (float time = 0;; time += base::Clock::Delta()) {
        // The last call gets exactly 1, however uneven the frames were. With a duration of 0 the
        // end state is painted at once, without a division by zero.
        const float share = time < seconds ? time / seconds : 1;
        for (const Slot& slot : slots) {
            // Asked again on each frame, since a strip may vanish during the fade.
            if (slot.strip) paint(slot.strip->Material(), slot.number, share);
        }
        if (share >= 1) co_return;
        co_await base::NextFrame();
    }
}

base::Async<> BuildingsView::FadeWonderGlow(const std::string& wonderUid, const GlowFade& fade, float delay) {
    return Animate(wonderUid, fade.time, fade.delay + delay, [this, fade](auto& material, int slot, float share) {
        // The colour belongs to the whole material and the blend to one slot, so a fade tints
        // every glow on that strip.
        material.Set("_GlowColor", fade.color.At(share).WithAlpha(_glowColorAlpha));
        material.Set(OfSlot("_GlowBlendValue", slot), fade.blend.At(share));
    });
}

base::Async<> BuildingsView::FadeInWonderGlow() {
    // Comes first, so that the glow now due is painted and its slot noted before the fade looks
    // for it. Painting also sets the highlighted uid, which is why that is settled only
    // afterwards.
    UpdateBuildingMasks();
    const auto next = _wondersManager->GetFirstNotRestoredWonderOnLocation();
    // Empty once every wonder here is restored; PlayImpact then does nothing.
    _currentHighlightedUid = next ? next->Uid : "";
    return FadeWonderGlow(_currentHighlightedUid, _fadeIn);
}

// Not awaited: the fade runs on by itself, alongside that of the veil.
void BuildingsView::FadeOutWonderGlow() { FadeWonderGlow(_currentHighlightedUid, _fadeOut); }

void BuildingsView::FadeOutWonderVail() {
    Animate(_currentHighlightedUid, _fadeOut.time, _fadeOut.delay, [this](auto& material, int slot, float share) {
        // Ends at exactly 0 whatever the curve gives at its end, so no trace of the veil remains.
        // Time and delay are those of the glow, which keeps the two together.
        material.Set(OfSlot("_VailBlendValue", slot), share < 1 ? _curtainFadeOutCurve.At(share) : 0.0f);
    });
}

void BuildingsView::OnMonumentFadeEvent(const MonumentFadeEvent& fade) {
    // Only the event with Arg0 unset takes glow and veil away.
    if (fade.Arg0) return;
    FadeOutWonderGlow();
    FadeOutWonderVail();
}

// --- When stars land ---

void BuildingsView::OnCurrenciesVisualizationStarted(const CurrencyDictionary& currencies, float secondsToLanding) {
    const auto isStars = [](const auto& amount) { return amount.first == WalletResources::HardCurrency; };
    // The dictionary may hold several currencies, and one matching entry is enough. A hidden view
    // plays nothing.
    if (IsActive() && std::any_of(currencies.begin(), currencies.end(), isStars)) PlayImpact(secondsToLanding);
}

// Each effect adds its own delay to the time until landing, so all keep their rhythm around that
// moment: with 0.8 seconds to go, an own delay of 0.1 starts at 0.9.
void BuildingsView::PlayImpact(float delay) {
    if (_currentHighlightedUid.empty()) return;
    FadeWonderGlow(_currentHighlightedUid, _impactFade, delay);
    engine::Tween::Wait(_impactHapticDelay + delay).OnComplete(this, [this] {
        // The wrapper is looked up when the moment comes and may be absent, in which case there is
        // no haptic.
        if (const auto vibrations = _context->Find<IVibrationsWrapper>()) vibrations->PlayHaptic(_hapticType);
    });
    // The last step sets the zoom to exactly 1, so the camera returns to where it was even if the
    // curve ends elsewhere.
    const auto zoom = [this](float share) { _mapCamera->ZoomRelatively(share < 1 ? _impactZoom.size.At(share) : 1); };
    engine::Tween::Value(this, 0.0f, 1.0f, _impactZoom.time, zoom)
        .SetEase(engine::Ease::Linear)
        .SetDelay(_impactZoom.delay + delay);
    Animate(_currentHighlightedUid, _impactScale.time, _impactScale.delay + delay,
            [this](auto& material, int slot, float share) {
                // Scales the mask within its slot only, so other wonders on the same strip keep
                // their size.
                material.Set(OfSlot("_Scale", slot), _impactScale.size.At(share));
            });
}

}  // namespace Zelk
