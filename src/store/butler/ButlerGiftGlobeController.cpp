/*
 * Serves the gifts of a streak on a tray and hands the boosters over to the board. Play fills the
 * slots, lifts the globe and sets a timer for leaving; OnBoosterPlaced then sends a slot's gift to
 * its cell as the level reports it placed. They share _slotOfGift, which a gift leaves when it has
 * risen as moves or has been reported. Init has to run first, since it finds the board and the
 * game and adds the listeners.
 */
#include "store/butler/ButlerGiftGlobeController.h"

#include "level/GameController.h"
#include "match3/view/GridController.h"
#include "match3/view/M3Settings.h"
#include "match3/view/TileController.h"
#include "player/InventoryIds.h"
#include "store/butler/ButlerGiftManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(ButlerGiftView, BASE(engine::Component), FIELD(_icon), FIELD(_amount));
DESCRIBE(ButlerGiftGlobeController, BASE(engine::Component), FIELD(_tray), FIELD(_topPart), FIELD(_bottomPart),
         FIELD(_slots));

// For boosters that find no room, and so never ask for their flight.
static constexpr float longestStayOfGlobe = 2.5f;

void ButlerGiftView::Setup(const std::string& gift, int amount) {
    Owner().SetActive(true);
    _icon->sprite = CurrencyIcon(gift);
    // Only moves show a number, so 3 becomes "+3". The text is cleared for boosters because a slot
    // may be filled again with another gift.
    _amount->text = gift == InventoryBoosters::ExtraMovesButler ? "+" + std::to_string(amount) : "";
}

void ButlerGiftGlobeController::Init(IContext& level) {
    _game = level.Resolve<GameController>();
    _board = level.Resolve<GridController>();
    level.Resolve<MessageDispatcher>()->AddListener(this, &ButlerGiftGlobeController::OnBoosterPlaced);
    _game->Player().Events.ButlerGiftIntro.Add(this, &ButlerGiftGlobeController::ComeBack);
}

base::Async<> ButlerGiftGlobeController::Play(RewardDict gifts, int streak) {
    SetupBoosterData(gifts);
    _topPart->sprite = engine::Asset<engine::Sprite>(ButlerGlobeSprite(streak) + "_top");
    _bottomPart->sprite = engine::Asset<engine::Sprite>(ButlerGlobeSprite(streak) + "_bottom");
    _tray->SetActive(true);
    AudioProxy::PlaySound("ClaimPopupAppearing");
    // The lift waits until the tray has been served. The lift itself is not awaited, so the moves
    // rise 0.2 seconds into it.
    co_await engine::Tween::Play(*_tray, "butler/serve").Done();

    AudioProxy::PlaySound("UmbrellaOpen");
    engine::Tween::Play(_topPart->Owner(), "butler/lift");
    co_await base::Seconds(0.2);
    // Moves have no cell to fly to, so they rise and leave the map here. If they were the only
    // gift, the map is now empty and the globe stays 0.6 seconds instead of 2.5.
    if (const auto* moves = _slotOfGift.Find(InventoryBoosters::ExtraMovesButler)) {
        engine::Tween::Play((*moves)->Owner(), "butler/rise");
        _slotOfGift.erase(InventoryBoosters::ExtraMovesButler);
    }
    LeaveAfter(_slotOfGift.empty() ? 0.6f : longestStayOfGlobe);
}

void ButlerGiftGlobeController::SetupBoosterData(const RewardDict& gifts) {
    _slotOfGift.clear();
    for (const auto& slot : _slots) slot->Owner().SetActive(false);
    for (const auto& [gift, amount] : gifts) {
        // The size of the map is also the index of the next free slot. With five slots the first
        // five gifts take 0 to 4, and a sixth ends the loop with an error while those five stay.
        if (_slotOfGift.size() == _slots.size()) return base::LogError("Only {} allowed", _slots.size());
        const auto slot = _slots[_slotOfGift.size()];
        slot->Setup(gift, amount);
        _slotOfGift[gift] = slot;
    }
}

void ButlerGiftGlobeController::OnBoosterPlaced(const EquippedAutoBoostAppliedEvent& placed) {
    const auto* slot = _slotOfGift.Find(placed.booster.Name);
    // The slot pointer leads into the map, so the entry is erased only after this call. The flight
    // gets its own Ref and can go on waiting after that.
    if (slot && placed.booster.CellPos) FlyFromSlot(*slot, *placed.booster.CellPos);
    if (slot) _slotOfGift.erase(placed.booster.Name);
}

// The board would drop the booster from above; it takes this way instead, in the same time.
base::Async<> ButlerGiftGlobeController::FlyFromSlot(base::Ref<ButlerGiftView> slot, Coords cell) {
    // The event may come before the board shows the booster, so the cell is looked up again in
    // each frame until it holds a boost. If play ends first, there is no flight, but the slot is
    // still cleared below.
    const auto shownBooster = [&]() -> TileView* {
        TileView* view = _board->Tiles().GetTileViewByCoord(_game->Player().ShownGrid(), cell);
        return view && view->ShownTile().IsBoost() ? view : nullptr;
    };
    while (!shownBooster() && _game->Player().IsPlaying()) co_await base::NextFrame();

    if (TileView* booster = shownBooster()) {
        const engine::Vec3 start = slot->Owner().Position();
        // This leads from the cell back to the slot, in board units. The offset is added to the
        // tile's own place: all of it at share 0, none at share 1, so the tile lands exactly in
        // its cell.
        const engine::Vec2 way = _board->FromWorldPosition({start.x, start.y}) - TileMotionController::ToPoint(cell);
        // A parabola that is 0 at both ends and 1 halfway. At share 0.5 the booster is half the
        // way off plus 2 in y, 1.9 times its size and turned by 180 degrees.
        const auto heightAt = [](float share) { return 4 * share * (1 - share); };
        const auto offsetAt = [=](float share) { return way * (1 - share) + engine::Vec2{0, 2 * heightAt(share)}; };
        const auto arc = [=](float share, TileAnimator::Pose& pose) {
            pose.offset += offsetAt(share);
            pose.scale *= 1 + 0.9f * heightAt(share);
            pose.angle += 360 * (1 - share);
        };
        const float duration = M3Settings::Get().BoardRevealSettings.EquippedBoosters.BoosterFlightTime;
        booster->Animator.Travel(duration, arc);
        constexpr float behind = 0.1f;  // or the ribbon would hide the booster
        // For the first 0.1 seconds the clamp keeps the ribbon at the slot. The values are
        // captured by copy because this runs after the method has moved on.
        const auto ribbonAt = [=, end = TileMotionController::ToPoint(cell)](float time) {
            return end + offsetAt(engine::Clamp01((time - behind) / duration));
        };
        _board->Fx().Fly(FxType::BoosterTrail, ribbonAt, {.duration = duration});
    }
    slot->Owner().SetActive(false);
    // What counts is whether a slot still shows, not whether its gift is in the map, so the slot
    // hidden just above cannot hold the globe back.
    const auto isOnTray = [](const auto& gift) { return gift.second->Owner().IsActive(); };
    if (std::ranges::none_of(_slotOfGift, isOnTray)) LeaveAfter(0.4f);
}

// A move has made room for the boosters that had none.
void ButlerGiftGlobeController::ComeBack(float& seconds) {
    // The tray may be about to leave or already be switched off, so the timer is stopped and the
    // tray switched on before the clip plays. The length of the clip goes back to the sender
    // through seconds.
    _leaving.Kill();
    _tray->SetActive(true);
    const engine::Asset<engine::Clip> serving("butler/serve");
    engine::Tween::Play(*_tray, serving);
    seconds = serving->length;
    LeaveAfter(longestStayOfGlobe);
}

void ButlerGiftGlobeController::LeaveAfter(float seconds) {
    // There is one timer, and the latest call decides: the 0.4 seconds after the last flight
    // replace what is left of the longer stay.
    _leaving.Kill();
    _leaving = engine::Tween::Play(*_tray, "butler/leave").SetDelay(seconds).OnComplete(this, [this] {
        _tray->SetActive(false);
    });
}

}  // namespace Zelk
