#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

#include "engine/app/Application.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

DESCRIBE(InvokeButtonClickOnBackButtonPress, BASE(engine::Component), FIELD(_initOrder), FIELD(_ignoreClicks));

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
    std::erase_if(_instances, [this](auto& held) { return !held || held == this; });
}

void InvokeButtonClickOnBackButtonPress::Rejoin() {
    OnDisable();
    JoinInstances();
}

base::Async<> InvokeButtonClickOnBackButtonPress::JoinLate() {
    co_await base::NextFrame();
    JoinInstances();
}

void InvokeButtonClickOnBackButtonPress::JoinInstances() {
    static const base::Delegate<> press([] { Press(); });
    engine::Application::BackPressed.Add(press);
    if (IsActive() && std::count(_instances.begin(), _instances.end(), this) == 0) _instances.push_back(this);
}

bool InvokeButtonClickOnBackButtonPress::Press() {
    if (_instances.empty()) return false;
    // A sheet lies over all that opens while it waits for its answer.
    const auto layer = [](const auto& held) {
        const auto* canvas = held->template GetComponentInParent<engine::Canvas>();
        return canvas ? canvas->Root().sortingLayer : engine::SortingLayer();
    };
    auto& last = **std::ranges::max_element(_instances.rbegin(), _instances.rend(), {}, layer);
    if (auto* button = last.GetComponent<engine::Button>(); button && !last._ignoreClicks) button->Click();
    return true;
}

}  // namespace Zelk
