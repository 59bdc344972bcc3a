/*
 * Shares out the places in the HUD's columns. HudConfig gives slots, each with a side, a number
 * and a ranking of elements; an element takes the first slot it can win, or else stands after the
 * slots in a column with room. What exceeds the number allowed on the screen is folded away behind
 * the More button. Many changes only mark a rearrangement as due, which OnLateUpdate carries out
 * once the HUD is visible.
 */
#include "hud/elements/HudSlotsManager.h"

#include "config/tables/Hud.h"
#include "core/context/Services.h"
#include "core/device/Unasked.h"
#include "core/log/BDebug.h"
#include "engine/scene/Scene.h"
#include "engine/ui/LayoutGroup.h"
#include "hud/elements/EventHudManager.h"
#include "hud/elements/HudMoreButton.h"
#include "hud/elements/PriorityList.h"
#include "hud/frame/GenericHudManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The height that the icons ask for, which may exceed the column's own. Each column needs a
// VerticalLayout.
static float HeightOfIcons(engine::SceneObject& column) {
    return column.GetComponent<engine::VerticalLayout>()->PreferredSize(0).y;
}

DESCRIBE(HudSlotsManager, BASE(engine::Component), FIELD(_leftRoot), FIELD(_rightRoot), FIELD(_awaitingRoot),
         FIELD(_columns), FIELD(_mostElements), FIELD(_mostOnEventMaps));

// It is part of the HUD's view, which the slot before it has made.
SERVICE(HudSlotsManager).MadeBy([](IContext&) { return engine::Scene::Current().FindComponent<HudSlotsManager>(); });

void HudSlotsManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _config->OnConfigUpdated.Add(this, &HudSlotsManager::UpdateConfigs);
    // Before its elements, which all ask for their places then.
    _hud = context.Resolve<GenericHudManager>();
    _screens = context.Resolve<IScreensManager>();
    _hud->HudShown.Add(this, [this](bool) { _folded.clear(); });
    // Until then he may go from one to the next, each of which has its window.
    _screens->OnScreenChanged.Add(this, [this](ScreenType, ScreensController*) { _isUnfolded = false; });
    InitSlots();
}

void HudSlotsManager::UpdateConfigs(const ConfigUpdate& update) {
    if (update.Has<HudConfig>()) InitSlots();
}

void HudSlotsManager::InitSlots() {
    _slots.clear();
    for (const auto& [uid, row] : _config->Get<HudConfig>()) {
        const bool isLeft = NamesSide(row->Side, "left");
        if (!isLeft && !NamesSide(row->Side, "right")) {
            BDebug::LogError(LogCat::Config, "Couldn't parse side: {} from config: {}", row->Side, row->Uid);
            continue;
        }
        Slot& slot = SlotAt(isLeft ? HudSide::Left : HudSide::Right, row->Slot);
        int rank = 0;
        for (const std::string& element : SplitPriorityList(row->PriorityList)) {
            // A name listed twice keeps its first rank, but the second mention still counts: a, b,
            // a, c gives a 0, b 1 and c 3.
            if (!slot.ranks.contains(element)) slot.ranks[element] = rank;
            rank++;
        }
    }
    // By number before side, so TryToShow tries the first slot of both sides before the second of
    // either.
    std::ranges::sort(_slots, {}, [](const Slot& slot) { return std::pair(slot.number, slot.side); });
}

// Rows with the same side and number share one slot, and each counts its ranks from 0.
HudSlotsManager::Slot& HudSlotsManager::SlotAt(HudSide side, int number) {
    for (Slot& slot : _slots) {
        if (slot.side == side && slot.number == number) return slot;
    }
    return _slots.emplace_back(Slot{number, side, {}, {}});
}

bool HudSlotsManager::TryToShow(GenericHudDrivenHudComponent& element) {
    if (element.SlotUid.empty()) return true;
    std::erase(_folded, &element);
    bool isListed = false;
    for (Slot& slot : _slots) {
        const int* rank = slot.ranks.Find(element.SlotUid);
        if (!rank) continue;
        isListed = true;
        if (slot.occupant == &element) return true;
        if (slot.occupant) {
            const int* otherRank = slot.ranks.Find(slot.occupant->SlotUid);
            // The lower rank wins, so 1 displaces 3. A waiting prize outweighs the rank: it wins
            // the slot for a newcomer, and keeps it for an occupant even against another prize.
            const bool isStronger = !otherRank || *rank < *otherRank || element.HasPrizeToClaim();
            if (!isStronger || slot.occupant->HasPrizeToClaim()) continue;
        }
        Take(slot, element);
        Fold();
        // Fold may have put away the very element that has just got its slot.
        return IsStanding(element);
    }
    if (!isListed) {
        BDebug::LogError(LogCat::Config, "Couldn't find hud uid: {} in priorities", element.SlotUid);
        return false;
    }
    // Rearrange asks again for those that stand here already; they keep their column.
    if (std::ranges::count(_after, &element) == 0) StandAfterTheSlots(element);
    Fold();
    return IsStanding(element);
}

void HudSlotsManager::Take(Slot& slot, GenericHudDrivenHudComponent& element) {
    Free(element);
    // The slot changes hands before the displaced element looks for another. It can't win this one
    // back, having no better rank here or meeting a waiting prize.
    const auto displaced = std::exchange(slot.occupant, &element);
    const bool isLeft = slot.side == HudSide::Left;
    element.Owner().SetParent(isLeft ? _leftRoot.Get() : _rightRoot.Get(), engine::SceneObject::Keep::Local);
    element.SetSide(isLeft ? -1 : 1);
    // Goes back into TryToShow, which may displace a third element in turn.
    if (displaced && !TryToShow(*displaced)) displaced->ForceHide(false);
    PutInOrder();
    _isRearrangeDue = true;  // the column may have become too long
}

void HudSlotsManager::StandAfterTheSlots(GenericHudDrivenHudComponent& element) {
    const auto hasRoom = [&](const auto& column) {
        return HeightOfIcons(*column) + element.Owner().Rect()->Size().y <= column->Rect()->Size().y;
    };
    // With icons of 500 and a new one of 120, a column of 600 is passed over for the next. If none
    // has room, the last takes it, so _columns must not be empty.
    const auto found = std::ranges::find_if(_columns, hasRoom);
    const auto& column = found == _columns.end() ? _columns.back() : *found;
    element.Owner().SetParent(column.Get(), engine::SceneObject::Keep::Local);
    element.SetSide(column->Position().x < _awaitingRoot->Position().x ? -1 : 1);
    _after.emplace_back(&element);
    PutInOrder();
}

void HudSlotsManager::LeaveFullColumns() {
    // A reversed copy, as the loop changes _after: the last to come leave first, until the rest
    // fit.
    const std::vector<base::Ref<GenericHudDrivenHudComponent>> after(_after.rbegin(), _after.rend());
    for (const auto& element : after) {
        engine::SceneObject& column = *element->Owner().Parent();
        if (HeightOfIcons(column) <= column.Rect()->Size().y) continue;
        std::erase(_after, element);
        StandAfterTheSlots(*element);
    }
}

// The order of the calls becomes the order in the column: slots by number, then those after them,
// then the button.
void HudSlotsManager::PutInOrder() {
    for (const Slot& slot : _slots) {
        if (slot.occupant && slot.occupant != _moreButton) slot.occupant->Owner().MoveToFront();
    }
    for (const auto& element : _after) element->Owner().MoveToFront();
    if (_moreButton) _moreButton->Owner().MoveToFront();
}

void HudSlotsManager::Free(const GenericHudDrivenHudComponent& element) {
    for (Slot& slot : _slots) {
        if (slot.occupant == &element) slot.occupant = nullptr;
    }
    std::erase(_after, &element);
}

bool HudSlotsManager::IsStanding(const GenericHudDrivenHudComponent& element) const {
    const auto isIt = [&element](const auto& standing) { return standing == &element; };
    return std::ranges::any_of(_slots, isIt, &Slot::occupant) || std::ranges::any_of(_after, isIt);
}

void HudSlotsManager::RefreshOnHide(GenericHudDrivenHudComponent& element, HideType hideType) {
    if (element.SlotUid.empty()) return;
    Free(element);
    _isRearrangeDue = true;
    // Away from the columns, a hidden element no longer adds to their height. One being destroyed
    // stays under its parent.
    if (hideType != HideType::Destroy) element.Owner().SetParent(_awaitingRoot.Get(), engine::SceneObject::Keep::Local);
}

// --- A few at a time ---

int HudSlotsManager::MostElements() const {
    return _screens->TargetScreen() == ScreenType::EpisodeScreen ? _mostElements : _mostOnEventMaps;
}

std::vector<base::Ref<GenericHudDrivenHudComponent>> HudSlotsManager::Standing() const {
    std::vector<base::Ref<GenericHudDrivenHudComponent>> elements;
    for (const Slot& slot : _slots) {
        if (slot.occupant && slot.occupant != _moreButton) elements.push_back(slot.occupant);
    }
    elements.insert(elements.end(), _after.begin(), _after.end());
    // Fold takes from the back, so those that must be seen go to the front. Within both groups the
    // order stays.
    std::ranges::stable_partition(elements, [](const auto& element) { return element->MustBeSeen(); });
    return elements;
}

// The button takes the place of one, so it never hides a single one.
bool HudSlotsManager::HasPlaceForAll() const { return int(Standing().size() + _folded.size()) <= MostElements() + 1; }

void HudSlotsManager::Fold() {
    if (_isUnfolded || !Unasked::Of(*_context).foldsIcons || _hud->IsForced() || HasPlaceForAll()) return;
    // With a limit of 5, six elements all stay; of seven, two are folded and the button reads
    // "+2".
    for (auto standing = Standing(); int(standing.size()) > MostElements(); standing.pop_back()) {
        _folded.push_back(standing.back());
        standing.back()->ForceHide(false);
    }
}

void HudSlotsManager::Rearrange() {
    std::erase_if(_folded, [](const auto& element) { return !element || !element->IsWanted(); });
    // Those after the slots are shown already and only seek a better place, so the slots are asked
    // directly. Both loops walk copies, since asking alters the lists.
    for (const auto& element : std::vector(_after)) TryToShow(*element);  // a slot may have become free
    // Folded ones are hidden, so they go through their own TryToShow, which also slides them in.
    // Fold then chooses anew, and a prize may come out while another element goes.
    for (const auto& element : std::vector(_folded)) element->TryToShow();
    Fold();
    // When all fit, there is nothing left to put away, and the button can hide.
    if (HasPlaceForAll()) _isUnfolded = false;

    if (!_moreButton && !_folded.empty()) _moreButton = dynamic_cast<HudMoreButton*>(_hud->Elements().Make("More"));
    if (_moreButton) _moreButton->Refresh();
    // After the button, whose own height may make a column too long.
    LeaveFullColumns();
    // Cleared last, because the steps above set it themselves and would bring on another round in
    // the next frame.
    _isRearrangeDue = false;
}

void HudSlotsManager::SetUnfolded(bool isUnfolded) {
    _isUnfolded = isUnfolded;
    Rearrange();
}

void HudSlotsManager::OnLateUpdate() {
    if (!_hud || !_hud->IsHudVisible()) return;
    // Nothing is folded while the HUD is forced, so the beginning and the end of that both call
    // for a new arrangement.
    if (std::exchange(_wasForced, _hud->IsForced()) != _hud->IsForced()) _isRearrangeDue = true;
    if (_isRearrangeDue) Rearrange();
}

}  // namespace Zelk
