/*
 * Turns a screen or modal type into the name of its view template. Screens come from an explicit
 * table, so a type that is not listed there has no name. For modals the table holds exceptions
 * only, and a type missing from it gets its name from the enum value itself. Both tables are built
 * once, on the first call, and only read afterwards.
 */
#include "ui/views/ViewsResources.h"

#include "base/OrderedMap.h"

namespace Zelk {

base::Text ViewsResources::GetPrefabName(ScreenType type) {
    static const base::OrderedMap<ScreenType, const char*> names{
        {ScreenType::None, "None"},
        {ScreenType::LoadingScreen, "LoadingScreen"},
        {ScreenType::WorldCityScreen, "CityScreen"},
        {ScreenType::PassportScreen, "PassportScreen"},
        {ScreenType::HelpingHands, "LevelCanvas"},
        {ScreenType::LevelScreen, "LevelCanvas"},
        {ScreenType::DebugScreen, "DebugScreen"},
        {ScreenType::IAPStore, ""},
        {ScreenType::VisitFriendScreen, "VisitScreen"},
        {ScreenType::SideMapLevelScreen, "LevelCanvas"},
        {ScreenType::SideMapScreen, "SideMapScreen"},
        {ScreenType::MayorScreen, "SideMapScreen"},
        {ScreenType::MayorLevelScreen, "LevelCanvas"},
        {ScreenType::PopupCityScreen, "PopupCityScreen"},
        {ScreenType::PopupCityLevelScreen, "LevelCanvas"},
        {ScreenType::PopupCityHelpingHands, "LevelCanvas"},
        {ScreenType::EpisodeScreen, "EpisodeScreen"},
        {ScreenType::EarthScreen, "EarthScreen"},
        {ScreenType::POIScreen, "POIScreen"},
    };
    // Find gives null for a type that is not listed; the caller then gets a default Text, not an
    // error.
    auto* name = names.Find(type);
    return name ? base::Text(*name) : base::Text();
}

// A modal's view is called like its type, with "Modal" at the end. These are not.
base::Text ViewsResources::GetPrefabName(ModalsType type) {
    static const base::OrderedMap<ModalsType, const char*> others{
        {ModalsType::None, "None"},
        {ModalsType::Generic, ""},
        {ModalsType::LevelStart, "StartLevelModal"},
        {ModalsType::RoundStart, "StartLevelModal"},
        {ModalsType::LevelOutOfMoves, "OutOfMovesPanel"},
        {ModalsType::MapNoMoreLives, "OutOfLivesModal"},
        {ModalsType::OutOfMovesGacha, "OutOfMovesGacha"},
        {ModalsType::StoreGacha, "StoreGacha"},
        {ModalsType::StartLevelAdReward, "StartLevelAdReward"},
        {ModalsType::VizoSocial, "VizoSocial"},
        {ModalsType::InteractableDialog, "GenericInteractableDialogModal"},
        {ModalsType::PhysicalRewards, "PhysicalRewardModal"},
        {ModalsType::LeagueRewards, "CompetitionEventLeagueRewardsModal"},
        {ModalsType::CompetitionPromotionDemotion, "PromotionDemotionScreen"},
        {ModalsType::DailyCollectInfo, "DailyCollectEventModal"},
        {ModalsType::DiscoEventCompetition, "DiscoRushCompetitionModal"},
        {ModalsType::DiscoEventInfo, "DiscoRushInfoModal"},
        {ModalsType::CardsRewardModal, "CardsRewardScreen"},
        {ModalsType::WildCardRewardModal, "WildCardRewardScreen"},
        {ModalsType::WildCardTransformModal, "WildCardTransformScreen"},
    };
    // An exception is returned as it stands, without a suffix: CardsRewardModal gives
    // "CardsRewardScreen", and VizoSocial stays "VizoSocial".
    if (auto* name = others.Find(type)) return *name;
    std::string name(base::NameOf(type));
    // A value without a name must stop here, or the suffix alone would turn it into "Modal".
    if (name.empty()) return {};
    // The suffix is not doubled when the type's own name already has it. Were RoundStart not
    // listed above, it would become "RoundStartModal".
    return name.ends_with("Modal") ? name : name + "Modal";
}

}  // namespace Zelk
