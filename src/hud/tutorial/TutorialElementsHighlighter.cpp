/*
 * Keeps one list of the living elements and a count of holds for each type, and moves the canvases
 * of matching elements to the overlay layer while that count is above zero. Holds, resting and a
 * change of type all end in Refresh, which compares what should be with what is and acts only on a
 * difference. OnEnable calls it too, so an element that appears after the hold was taken is lifted
 * as well.
 */
#include "hud/tutorial/TutorialElementsHighlighter.h"

#include "core/log/BDebug.h"

#include <algorithm>
#include <map>

namespace Zelk {

DESCRIBE(TutorialElementsHighlighter, BASE(engine::Component), FIELD(_elementType), FIELD(_sortingOrderOffset));

namespace {

struct Registered {
    std::vector<TutorialElementsHighlighter*> elements;  // in the order in which they were made
    std::map<std::string, int> lifted;                   // how many hold each type up
    bool isResting = false;
};

Registered& All() {
    static auto& all = *new Registered;  // elements still leave it while the program ends
    return all;
}

}  // namespace

void TutorialElementsHighlighter::OnCreate() { All().elements.push_back(this); }

void TutorialElementsHighlighter::OnDestroy() { std::erase(All().elements, this); }

void TutorialElementsHighlighter::SetElementType(std::string elementType) {
    _elementType = std::move(elementType);
    Refresh();
}

// --- Lifting ---

void TutorialElementsHighlighter::RefreshAll() {
    for (TutorialElementsHighlighter* element : All().elements) element->Refresh();
}

void TutorialElementsHighlighter::Refresh() {
    const bool isLifted = IsHighlighted(_elementType) && !All().isResting;
    // A filled _home is also the sign that the element is lifted. Without this return a second
    // lift would save the overlay values as the element's own place, and the real ones would be
    // lost.
    if (isLifted == _home.has_value()) return;
    auto& canvas = Owner().GetOrAddComponent<engine::Canvas>();
    if (isLifted) {
        _home = {canvas.overrideSorting, canvas.sortingLayer, canvas.order};
        canvas.overrideSorting = true;
        canvas.sortingLayer = engine::SortingLayer(OverrideSortingLayerName);
        canvas.order = OverrideSortingOrder + _sortingOrderOffset;
    } else {
        canvas.overrideSorting = _home->overrideSorting;
        canvas.sortingLayer = _home->layer;
        canvas.order = _home->order;
        _home.reset();
    }
}

base::Hold TutorialElementsHighlighter::Highlight(const std::string& elementType) {
    // Only the first hold and the last release change what is seen. With two holds on one type the
    // count is 2; letting go of one leaves 1, and nothing is refreshed.
    if (All().lifted[elementType]++ == 0) RefreshAll();
    return base::Hold([elementType] {
        if (--All().lifted[elementType] == 0) RefreshAll();
    });
}

bool TutorialElementsHighlighter::IsHighlighted(const std::string& elementType) {
    const auto found = All().lifted.find(elementType);
    // An entry stays in the map with 0 after its last hold has gone, so finding it is not enough.
    return found != All().lifted.end() && found->second > 0;
}

void TutorialElementsHighlighter::SetResting(bool isResting) {
    // The new value is stored before RefreshAll runs, because Refresh reads it. Holds taken during
    // the rest are still counted and lift their elements when it ends.
    if (std::exchange(All().isResting, isResting) != isResting) RefreshAll();
}

// --- Finding ---

std::vector<TutorialElementsHighlighter*>
TutorialElementsHighlighter::GetElementsOfType(const std::string& elementType) {
    std::vector<TutorialElementsHighlighter*> found;
    std::ranges::copy_if(All().elements, std::back_inserter(found), [&](const TutorialElementsHighlighter* element) {
        return element->_elementType == elementType;
    });
    return found;
}

TutorialElementsHighlighter* TutorialElementsHighlighter::GetElementOfType(const std::string& elementType) {
    auto found = GetElementsOfType(elementType);
    // Elements are registered from OnCreate to OnDestroy, so inactive ones are in the list too and
    // must be dropped before one is chosen.
    std::erase_if(found, [](const TutorialElementsHighlighter* element) { return !element->IsActive(); });
    if (found.empty()) {
        BDebug::LogError(LogCat::Tutorial, "Couldn't find tutorial element of type: {}", elementType);
        return nullptr;
    }
    if (found.size() > 1) {
        BDebug::LogError(LogCat::Tutorial, "Found multiple tutorial elements of type: {}, {}", elementType,
                         found.size());
    }
    return found[0];
}

}  // namespace Zelk
