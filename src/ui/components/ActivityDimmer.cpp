/*
 * Shares one instance, made from a template when Show finds none and used again after that. Show
 * moves the end time, and OnUpdate hides the object once that has passed: shown at 100 and again
 * at 105, it goes after 115.
 */
#include "ui/components/ActivityDimmer.h"

#include "base/Clock.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(ActivityDimmer, BASE(engine::Component));

void ActivityDimmer::Show() {
    if (!_instance) {
        _instance =
            engine::Asset<engine::Template>("widgets/ActivityDimmer")->Instantiate().GetComponent<ActivityDimmer>();
    }
    if (!_instance) return base::LogError("ActivityDimmer doesn't exist on scene");
    _instance->_end = base::Clock::RealTime() + Duration;
    _instance->Owner().SetActive(true);
}

void ActivityDimmer::Hide() {
    if (_instance) _instance->Owner().SetActive(false);
}

void ActivityDimmer::OnUpdate() {
    if (base::Clock::RealTime() > _end) Hide();
}

}  // namespace Zelk
