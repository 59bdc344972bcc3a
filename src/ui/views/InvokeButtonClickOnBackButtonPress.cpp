/*
 * Keeps a list of those that are switched on and gives the back key to one of them. Enabling joins
 * the list, at once or a frame later, and disabling leaves it. Press picks the foremost by DepthOf
 * and clicks the button beside it.
 */
#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

#include "engine/app/Application.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/MeantTaps.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

DESCRIBE(InvokeButtonClickOnBackButtonPress, BASE(engine::Component), FIELD(_initOrder), FIELD(_ignoreClicks));

// How far in front it is to the eye: its canvas, and its window on that. A map and the bars over it are one.
static auto DepthOf(const base::Ref<InvokeButtonClickOnBackButtonPress>& held) {
    // Orders up to this count as equal. On one layer, canvases at 0 and 150 are told apart by
    // their windows' sibling index, while one at 300 beats both.
    constexpr int curtains = 200;  // between these and the windows, see screens/Interface
    const auto* canvas = held->GetComponentInParent<engine::Canvas>();
    const auto* window = held->GetComponentInParent<ModalsViewPresenter>();
    return std::tuple(canvas ? canvas->Root().sortingLayer : engine::SortingLayer(),
                      std::max(canvas ? canvas->Root().order : 0, curtains),
                      window ? window->Owner().SiblingIndex() : -1);
}

void InvokeButtonClickOnBackButtonPress::OnStart() {
    if (_ignoreClicks || GetComponent<engine::Button>()) return;
    base::LogError("{}: Couldn't find button component", Owner().Path());
}

void InvokeButtonClickOnBackButtonPress::OnEnable() {
    if (_initOrder == InitializeOrderType::Late) {
        Start(JoinLate());
    } else {
        JoinInstances();
    }
}

void InvokeButtonClickOnBackButtonPress::OnDisable() {
    // Those that are gone leave too, since Press goes through the whole list without asking.
    std::erase_if(_instances, [this](auto& held) { return !held || held == this; });
}

base::Async<> InvokeButtonClickOnBackButtonPress::JoinLate() {
    co_await base::NextFrame();
    JoinInstances();
}

void InvokeButtonClickOnBackButtonPress::JoinInstances() {
    engine::Application::BackPressed.Add([] { Press(); });
    // A late one may have been switched off while it waited; one that is listed already keeps its
    // place.
    if (!IsActive() || std::count(_instances.begin(), _instances.end(), this) > 0) return;
    _instances.insert(_initOrder == InitializeOrderType::First ? _instances.begin() : _instances.end(), this);
}

bool InvokeButtonClickOnBackButtonPress::Press() {
    if (_instances.empty()) return false;
    // The first of equals wins, so the list is read from its back: the one that joined last is
    // taken, and a First, put in front, comes after its equals.
    auto& last = **std::ranges::max_element(_instances.rbegin(), _instances.rend(), {}, DepthOf);
    // The key counts as used even if the tap does not get through.
    if (!engine::MeantTaps::OfBackKey().Reach(&last.Owner())) return true;
    if (auto* button = last.GetComponent<engine::Button>(); button && !last._ignoreClicks) button->Click();
    return true;
}

}  // namespace Zelk
