/*
 * Shows the figure of one city at a time, loading it on first use and keeping it hidden for later.
 * The answer is true only if the figure is on view.
 */
#include "meta/passport/postcards/CityMascot.h"

#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(CityMascot, BASE(engine::Component));

base::Async<bool> CityMascot::Show(std::string locationUid) {
    Hide();
    _wanted = locationUid;
    const std::string name = fmt::format("{0}/postcard_{0}_ruvedu", locationUid);
    if (!engine::Assets::Has<engine::Template>(name)) co_return false;
    try {
        const auto view = co_await engine::Assets::Load<engine::Template>(name);
        // Another city may have been asked for, or the figure hidden, during the load; a late
        // result must not appear.
        if (_wanted != locationUid) co_return false;
        auto& figure = _figures[locationUid];
        if (!figure) figure = &view->Instantiate(&Owner());
        figure->SetActive(true);
        co_return true;
    } catch (const base::Error&) {
        co_return false;  // its city is not downloaded, and cannot be now
    }
}

void CityMascot::Hide() {
    // Emptying this also calls off a load that is still under way.
    _wanted.clear();
    for (const auto& [uid, figure] : _figures) figure->SetActive(false);
}

}  // namespace Zelk
