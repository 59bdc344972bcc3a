#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

#include "engine/app/Application.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/MeantTaps.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

DESCRIBE(InvokeButtonClickOnBackButtonPress, BASE(engine::Component), FIELD(_initOrder), FIELD(_ignoreClicks));

// Whether the one's window covers that of the other.
static bool Covers(const engine::Component& one, const engine::Component& other) {
    const auto* front = one.GetComponentInParent<ModalsViewPresenter>();
    const auto* back = other.GetComponentInParent<ModalsViewPresenter>();
    return front && back && front->Owner().Parent() == back->Owner().Parent() &&
           front->Owner().SiblingIndex() > back->Owner().SiblingIndex();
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
    engine::Application::BackPressed.Add([] { Press(); });
    if (!IsActive() || std::count(_instances.begin(), _instances.end(), this) > 0) return;
    const auto isInFront = [this](const auto& held) { return held && Covers(*held, *this); };
    _instances.insert(std::ranges::find_if(_instances, isInFront), this);
}

bool InvokeButtonClickOnBackButtonPress::Press() {
    if (_instances.empty()) return false;
    // A sheet lies over all that opens while it waits for its answer.
    const auto layer = [](const auto& held) {
        const auto* canvas = held->template GetComponentInParent<engine::Canvas>();
        return canvas ? canvas->Root().sortingLayer : engine::SortingLayer();
    };
    auto& last = **std::ranges::max_element(_instances.rbegin(), _instances.rend(), {}, layer);
    if (!engine::MeantTaps::OfBackKey().Reach(&last.Owner())) return true;
    if (auto* button = last.GetComponent<engine::Button>(); button && !last._ignoreClicks) button->Click();
    return true;
}

}  // namespace Zelk
