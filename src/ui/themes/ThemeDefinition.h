#pragma once

#include "base/Enum.h"
#include "engine/Math.h"
#include "engine/assets/Assets.h"

namespace Zelk {

// The places that a theme can dress. Names and numbers are data.
// clang-format off
ENUM(ThemePlacementId,
     LandingScreen_AnimationChars, LoadingScreen_AboveBackground, LevelSuccessModal_GoButton_Front_Ruvedu,
     LevelSuccessModal_GoButton_Back_Ruvedu, MenuModal_AboveHeader, SpecialPackModal_Header_Front,
     SpecialPackModal_Header_Back, StartLevelModalHeaderDecoration, LevelCanvas_Top_Ruvedu,
     LandingScreen_Play_ButtonHolder, StartLevelModal_ProgressCircleBehind, Level_BG, EndlessTreasure_Header,
     EndlessTreasure_VisualConfig, EndlessTreasure_ColorsConfig, EndlessTreasure_Item_Deco, EndlessTreasure_Item_Badge,
     ModalBackground, ModalBorder, ModalHeader, ModalInnerFrame, CloseButton, GenericButton, GenericButtonWithReward,
     Timer, EndlessTreasureHud, RoyaleEvent_Main_BG, Scrim, EventDecoBG, MapTopBarLine = 31, MapBottomBarLine);
// clang-format on

struct ThemeMapping {
    DESCRIBED;
    ThemePlacementId placementId{};
    std::string obj;  // the name of a view or of settings
    std::string additionalFilter;
};

struct TransitionMapping {
    DESCRIBED;
    std::string name, themedPrefab;  // both are views in "curtains"
};

// What a season or an event changes: content/settings/UID_theme_definition.json
struct ThemeDefinition {
    DESCRIBED;
    std::vector<ThemeMapping> themeMapping;
    std::vector<TransitionMapping> transitionMappings;
    engine::Vec4 HSVAdjust;  // all 0: none

    // For testers: dresses the places of all themes.
    static inline engine::Asset<ThemeDefinition> OnTrial;

    // Empty where it changes nothing.
    std::string GetThemedName(ThemePlacementId placementId, const std::string& additionalFilter) const;
    std::string GetTransitionPrefab(const std::string& name) const;
};

}  // namespace Zelk
