/*
 * Puts the event's car on its road and drives it on, with an idle clip and a driving clip looked
 * up by stop. CreateCar has to come first, as it finds the skeleton on which the other two methods
 * play. They share the stop last set or driven to, and from there the car drives only forwards.
 */
#include "events/team/modals/CarAnimationView.h"

#include "core/log/BDebug.h"

namespace Zelk {

DESCRIBE(CarAnimationView, BASE(engine::Component));

namespace {

struct CarStop {
    const char *idle, *moveHere, *idleAfterMove;
};

constexpr std::array<CarStop, 4> carStops{{{"1_idle_r", nullptr, nullptr},
                                           {"4_idle_l", "2_move_0-1", "3_idle_r"},
                                           {"7_idle_r", "5_move_1-2", "6_idle_l"},
                                           {"9_finished_idle", "8_move_2-3", "9_finished_idle"}}};

}  // namespace

// Anew each time: the next event may have another, and the pack of this one leaves the memory.
void CarAnimationView::CreateCar(const engine::Asset<engine::Template>& view) {
    if (_car) _car->Destroy();
    _car = view ? &view->Instantiate(&Owner()) : nullptr;
    _skeleton = _car ? _car->GetComponentInChildren<engine::Skeleton>() : nullptr;
}

void CarAnimationView::SetToMilestoneIndex(int index) {
    _milestoneIndex = index;
    if (!_skeleton || index < 0)
        return BDebug::LogError(LogCat::Events, "TeamCoop: milestone -1 can not be used in CarAnimation");
    _skeleton->SetupPose();
    _skeleton->Set(carStops.at(size_t(index)).idle);
}

void CarAnimationView::AnimateToMilestoneIndex(int target) {
    if (!_skeleton || target <= _milestoneIndex) return;
    // From stop 1 to 3 this sets 5_move_1-2, queues 8_move_2-3 and ends in 9_finished_idle.
    _skeleton->Set(carStops.at(size_t(++_milestoneIndex)).moveHere, false);
    while (_milestoneIndex < target) _skeleton->Add(carStops.at(size_t(++_milestoneIndex)).moveHere, false);
    _skeleton->Add(carStops.at(size_t(target)).idleAfterMove);
}

}  // namespace Zelk
