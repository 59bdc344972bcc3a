#pragma once

#include "core/context/IContext.h"

namespace Zelk {

// What the game does unasked. A test, a script or a measurement that is about something else begins it without some of
// that, and may change its mind while it plays: the steps "popups on" and "tutorial on".
struct Unasked : base::Service {
    bool popups = true;         // windows that open by themselves
    bool stories = true;        // told in levels
    bool lessons = true;        // where the switch of this device does not say otherwise
    bool startsInLevel = true;  // for a player who has never won
    bool foldsIcons = true;     // when there are more than a few beside the scene

    static std::shared_ptr<Unasked> Nothing() {
        auto nothing = std::make_shared<Unasked>();
        nothing->popups = nothing->stories = nothing->lessons = nothing->startsInLevel = nothing->foldsIcons = false;
        return nothing;
    }
    // A context that was put together by hand may have none, and does it all.
    static const Unasked& Of(const IContext& context) {
        static const Unasked all;
        const auto unasked = context.Find<Unasked>();
        return unasked ? *unasked : all;
    }
};

}  // namespace Zelk
