/*
 * Keeps one tab open: clicks and calls meet in Select, which stores the index, lets Show redraw
 * tabs and pages, and raises Selected last, when the new page is already shown.
 */
#include "ui/widgets/lists/TabBar.h"

#include "engine/ui/Label.h"

namespace Zelk {

DESCRIBE(TabBar, BASE(engine::Component), FIELD(selected), FIELD(_tabs), FIELD(_pages), FIELD(_on), FIELD(_off));

void TabBar::OnCreate() {
    for (size_t i = 0; i < _tabs.size(); i++) _tabs[i]->Clicked.Add(this, [this, i] { Select(int(i)); });
    Show();
}

void TabBar::Select(int index) {
    if (index == selected || index < 0 || index >= int(_tabs.size())) return;
    selected = index;
    Show();
    Selected(index);
}

void TabBar::Show() {
    for (size_t i = 0; i < _tabs.size(); i++) {
        const bool isOpen = int(i) == selected;
        if (auto* plate = _tabs[i]->GetComponent<engine::Image>()) plate->sprite = isOpen ? _on : _off;
        if (auto* text = _tabs[i]->GetComponentInChildren<engine::Label>()) text->color.a = isOpen ? 1 : 0.75f;
    }
    // With three tabs and two pages, opening the third tab hides both pages.
    for (size_t i = 0; i < _pages.size(); i++) _pages[i]->SetActive(int(i) == selected);
}

}  // namespace Zelk
