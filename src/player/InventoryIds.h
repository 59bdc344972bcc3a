#pragma once

#include "config/tables/GameEventGameplayType.h"

#include <array>

namespace Zelk {

struct InventoryBoosters {
    static constexpr const char* ShovelBooster = "shovel";
    static constexpr const char* LineCrushBooster = "linecrush";
    static constexpr const char* BombBooster = "bomb";
    static constexpr const char* LightningStrikeBooster = "lightningstrike";
    static constexpr const char* PropellerBooster = "propeller";
    static constexpr const char* PropellerBoosterButler = "propeller_butler";
    static constexpr const char* BombBoosterButler = "bomb_butler";
    static constexpr const char* ColorBombBoosterButler = "colorBomb_butler";
    static constexpr const char* LineBreakerBoosterButler = "lineBreaker_butler";
    static constexpr const char* ExtraMovesButler = "extra_move_butler";
    static constexpr const char* VerticalBooster = "vertical";
    static constexpr const char* HorizontalBooster = "horizontal";

    static constexpr std::array<std::string_view, 12> All{
        ShovelBooster,          LineCrushBooster,       BombBooster,
        LightningStrikeBooster, PropellerBooster,       PropellerBoosterButler,
        BombBoosterButler,      ColorBombBoosterButler, LineBreakerBoosterButler,
        ExtraMovesButler,       VerticalBooster,        HorizontalBooster};
    // Whatever is no booster is an item, "extra_move" included.
    static bool IsBooster(std::string_view id);
};

struct InventoryItems {
    // Time grants: their count is a number of minutes.
    static constexpr const char* InfLife = "life_inf";
    static constexpr const char* InfRocket = "linecrush_inf";
    static constexpr const char* InfBomb = "bomb_inf";
    static constexpr const char* InfBolt = "lightningstrike_inf";
    static constexpr std::array<std::string_view, 4> InfItems{InfLife, InfRocket, InfBomb, InfBolt};

    static constexpr const char* Star = "star";
    static constexpr const char* PlusOne = "plusone";
    static constexpr const char* ExtraMoves = "extra_moves_5";
    static constexpr const char* ExtraMoveBooster = "extra_move";
    static constexpr const char* WeeklyTournament = "weekly_tournament";
    static constexpr const char* SpecialReward = "special_reward";

    // Things that come by mail.
    static constexpr const char* Shirt = "tshirt";
    static constexpr const char* Mug = "mug";
    static constexpr const char* Portrait = "portrait";
    static constexpr const char* Hat = "hat";
    static constexpr std::array<std::string_view, 4> OrderOfPhysicalRewards{Shirt, Mug, Portrait, Hat};

    // What a store banner counts as boosters.
    static constexpr std::array<std::string_view, 11> BoosterUids{
        "shovel", "linecrush", "bomb",  "lightningstrike", "vertical", "horizontal",
        InfLife,  InfRocket,   InfBomb, InfBolt,           ExtraMoves};

    static bool IsInfinite(std::string_view id);
    // Of one endless thing, nobody has more than a day before him.
    static constexpr int MostEndlessMinutes = 24 * 60;

    // The score of each kind of event is an item of its own; kinds without one share "game_event_score".
    static constexpr const char* GameEventScore = "game_event_score";
    static constexpr const char* CompetitionGameEventScore = "competition_game_event_score";
    static constexpr const char* CollectionGameEventScore = "collection_game_event_score";
    static constexpr const char* SideMapEventScore = "side_map_event_score";
    static constexpr const char* MayorEventScore = "mayor_event_score";
    static constexpr const char* PopupCityEventScore = "popup_city_event_score";
    static constexpr const char* NewPopupCityEventScore = "new_popup_city_event_score";
    static constexpr const char* EndOfContentEventScore = "end_of_content_event_score";
    static std::string_view GetGameEventScoreUid(GameEventGameplayType type);
    static GameEventGameplayType GetGameplayTypeByScoreUid(std::string_view id);  // None for the shared one
    static bool IsSpecialGameEventScore(std::string_view id) {
        return GetGameplayTypeByScoreUid(id) != GameEventGameplayType::None;
    }
    static bool IsSpecialEventGameplayType(GameEventGameplayType type) {
        return GetGameEventScoreUid(type) != GameEventScore;
    }
    static bool IsGameEventScore(std::string_view id) { return id == GameEventScore || IsSpecialGameEventScore(id); }
    static bool IsUpbGameEventScore(std::string_view id) {
        return id == GameEventScore || id == CollectionGameEventScore;
    }

    // A stage of a race that has a currency of its own: the one named, or one whose name is part of it, or the first.
    static std::string_view GetKnownStageUid(std::string_view stageUid);
    static std::string GetRaceEventStageCurrency(std::string_view stageUid);
    static std::string GetTeamEventCurrency(std::string_view eventUid);
};

}  // namespace Zelk
