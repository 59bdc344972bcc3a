#pragma once

#include "base/Event.h"
#include "ui/themes/ThemeDefinition.h"

namespace Zelk {

// Tells what stands in a place while a season or an event dresses the game. Views use a ThemeablePlacement.
class IThemeManager {
public:
    virtual ~IThemeManager() = default;

    base::Event<> OnThemeUnlocked;  // the answers may be others now

    // Empty if no theme has one of that kind. The theme of the event, or of the side map that the player is on, is the
    // only one asked; with forceEventTheme that of a side map counts on all screens.
    template <class T>
    engine::Asset<T> GetThemedObject(ThemePlacementId placementId, const std::string& additionalFilter = {},
                                     const std::string& eventUid = {}, bool forceEventTheme = false) const {
        const std::string name = GetThemedName(placementId, additionalFilter, eventUid, forceEventTheme);
        return engine::Assets::Has<T>(name) ? engine::Asset<T>(name) : engine::Asset<T>();
    }
    // The curtain that takes the place of that one; empty if there is none.
    virtual std::string GetThemedTransition(const std::string& name) const = 0;
    virtual engine::Vec4 GetHSVAdjust(const std::string& eventUid = {}, bool forceEventTheme = false) const = 0;

protected:
    virtual std::string GetThemedName(ThemePlacementId placementId, const std::string& additionalFilter,
                                      const std::string& eventUid, bool forceEventTheme) const = 0;
};

}  // namespace Zelk
