#pragma once

#include "base/OrderedMap.h"
#include "engine/scene/Component.h"

namespace Zelk {

// The mascot in the dress of a city: the view "UID/postcard_UID_ruvedu". Each is loaded once, and then kept.
class CityMascot : public engine::Component {
public:
    DESCRIBED;

    base::Async<bool> Show(std::string locationUid);  // false if there is none, or another is wanted meanwhile
    void Hide();

private:
    base::OrderedMap<std::string, base::Ref<engine::SceneObject>> _figures;
    std::string _wanted;
};

}  // namespace Zelk
