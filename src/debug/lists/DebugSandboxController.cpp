/*
 * Fills a looping list with two kinds of rows and plays its scroll, move and remove motions on
 * request. OnStart connects the events and calls Refill, which builds the model; spawned rows then
 * report their taps to Choose, which keeps the last two places. Buttons and keys both end in Act,
 * which works on those places. Each model entry pairs a text with the prefab that shows it.
 */
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/lists/LoopScrollAnimaionController.h"
#include "ui/widgets/lists/LoopScrollSnappedItemVisibilitySwitcher.h"

namespace Zelk {

// Shows its model, which is a text.
class DebugSandboxRow : public LoopScrollListItem {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        // The cast throws for anything but a std::string, so the models pushed below have to be
        // exactly that.
        GetComponentInChildren<engine::Label>(true)->text = std::any_cast<std::string>(model);
    }
};
DESCRIBE(DebugSandboxRow, BASE(LoopScrollListItem));

// "debug/ListSandbox": a list with two kinds of rows, to try its motions on. The last two taps on rows choose from
// where and to where; then a button, or the key beside its name, acts.
class DebugSandboxController : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnStart() override {
        // Connected before Refill, so that rows spawned during the first fill get their tap
        // handlers as well.
        Scroll->onItemSpawnedEvent.Add(this, &DebugSandboxController::OnRowSpawned);
        _position->Changed.Add(Scroll.Get(), &LoopScroll::SetContentNormalizedPosition);
        engine::Keyboard::Shortcut.Add(this, &DebugSandboxController::Act);
        for (const auto& [key, button] : _actions) {
            // The first letter of the button's key stands for the key press, so both ways run the
            // same code. An empty key would make at(0) throw.
            button->Clicked.Add(this, [this, letter = key.at(0)] { Act(letter); });
        }
        Refill();
    }

private:
    LoopScrollAnimaionController& Motions() const { return *Scroll->GetComponent<LoopScrollAnimaionController>(); }

    void Refill() {
        // Motions are stopped before the rows they may be moving are cleared away.
        Motions().StopAllAnimations();
        Scroll->Clear();
        _added = 0;
        // With the default counts p1_i0 to p1_i3 take places 0 to 3, and p2_i0 to p2_i29 places 4
        // to 33.
        for (int i = 0; i < Prefab1Count; i++) Scroll->contentModel.push_back({fmt::format("p1_i{}", i), Prefab1});
        for (int i = 0; i < Prefab2Count; i++) Scroll->contentModel.push_back({fmt::format("p2_i{}", i), Prefab2});
        Scroll->RefreshVisibleLayout();
        Scroll->GetComponent<LoopScrollSnappedItemVisibilitySwitcher>()->SetTargetListItemsIndex(
            targetSnapItemIndex, allowSnapTop, allowSnapBottom);
    }

    // Names never come twice, whatever was removed.
    void Add() {
        // The counter only grows between refills, unlike the size of the list, which shrinks with
        // a removal.
        Scroll->contentModel.push_back({fmt::format("item_{}", _added++), Prefab2});
        Scroll->RefreshVisibleLayout();
        Scroll->ScrollTo(int(Scroll->contentModel.size()) - 1);
    }

    void OnRowSpawned(LoopScrollListItem& row, int index) {
        base::LogInfo("Init LoopScrollItem: Index: {} name={}", index, row.Name());
        auto& tapped = row.GetComponent<engine::Button>()->Clicked;
        // A row may be reported as spawned more than once. Without this, one tap would choose it
        // several times and make from and to the same.
        tapped.RemoveAll(this);
        // The place is asked for at the tap, not taken from the index above, because removing and
        // moving rows can change it.
        tapped.Add(this, [this, &row] { Choose(row.listIndex()); });
    }

    void Choose(int index) {
        // The older choice drops out: after taps on 3, 7 and 9 it reads from 7 to 9.
        _from = std::exchange(_to, index);
        _choice->text = fmt::format("from {} to {}", _from, _to);
    }

    void Act(char key) {
        // The shortcut event is shared by the whole keyboard, so keys arrive here even while the
        // sandbox is inactive.
        if (!IsActive()) return;
        if (key == 'r') return Refill();
        if (key == 'a') return Add();
        // Refilling and adding need no choice and are done by now. A removal or refill can leave a
        // chosen place beyond the end, and an empty list has no valid place at all, not even 0.
        if (std::max(_from, _to) >= std::ssize(Scroll->contentModel)) return;
        if (key == 'x') {
            base::LogInfo("Debug remove item at {}", _to);
            Motions().AnimatedRemoveItem(_to);
        } else if (key == 'f') {
            Scroll->ScrollTo(_to);
            _focused = _to;
        } else if (key == 'g') {
            // Jumps back to the previous focus, so that the motion below visibly runs from there
            // to the new one. The new focus is stored in the same step and becomes the start of
            // the next motion.
            Scroll->ScrollTo(std::exchange(_focused, _to));
            const float position = Scroll->CalcNormalizedItemPosition(_to);
            Motions().AnimateScrollMotionToPosition(Scroll->CalcContentPositionAtNormalizedPosition(position), 2,
                                                    engine::Ease::Linear);
        } else if (key == 's') {
            base::LogInfo("Debug move with autofocus item from {} to {}", _from, _to);
            Motions().AnimatedMoveItemHighlightedWithAutofocus(
                _from, _to,
                {.onBeforeItemScaleBack = [](LoopScrollListItem&) { AudioProxy::PlaySound("GenericBurst"); },
                 .onOtherItemDidMoveDown = [](LoopScrollListItem&) { AudioProxy::PlaySound("ScrollTick"); }});
        } else if (key == 'm') {
            base::LogInfo("Debug move item from {} to {}", _from, _to);
            Motions().AnimatedMoveItemToPosition(_from, _to);
        }
    }

    base::Ref<LoopScroll> Scroll;
    base::Ref<LoopScrollListItem> Prefab1, Prefab2;
    int Prefab1Count = 4, Prefab2Count = 30, targetSnapItemIndex = 5;
    bool allowSnapTop = true, allowSnapBottom = true;
    base::OrderedMap<std::string, base::Ref<engine::Button>> _actions;  // by their keys
    base::Ref<engine::Slider> _position;
    base::Ref<engine::Label> _choice;
    int _from = 0, _to = 0, _focused = 0, _added = 0;
};
DESCRIBE(DebugSandboxController, BASE(engine::Component), FIELD(Scroll), FIELD(Prefab1), FIELD(Prefab2),
         FIELD(Prefab1Count), FIELD(Prefab2Count), FIELD(targetSnapItemIndex), FIELD(allowSnapTop),
         FIELD(allowSnapBottom), FIELD(_actions), FIELD(_position), FIELD(_choice));

}  // namespace Zelk
