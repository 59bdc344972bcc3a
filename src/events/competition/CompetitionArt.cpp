/*
 * Finds the sprites, views and text ids of one competition by its event uid. Sprite lets a league
 * picture from the event's own pack win over the shared one, while other keys go straight to the
 * pack. Both forms of Show fill a placeholder from the pack and return what was put there, the
 * second also dressing its skeleton for a league.
 */
#include "events/competition/CompetitionArt.h"

#include "engine/motion/Skeleton.h"

namespace Zelk {

// Null means that the key has no shared picture, and Sprite relies on that to choose its path. The
// multiplier icons lead to the same sprites as the plain league icons.
static const char* SharedLeagueSprite(const std::string& key) {
    static const base::OrderedMap<std::string, const char*> shared{
        {"SilverBadge", "league_badge_silver"},
        {"GoldBadge", "league_badge_golden"},
        {"FireBadge", "league_badge_fire"},
        {"SilverHeader", "league_header_silver"},
        {"GoldHeader", "league_header_golden"},
        {"FireHeader", "league_header_fire"},
        {"Silver_League_Icon", "league_silver"},
        {"Golden_League_Icon", "league_golden"},
        {"Fire_League_Icon", "league_fire"},
        {"Multiplier_Silver_League_Icon", "league_silver"},
        {"Multiplier_Golden_League_Icon", "league_golden"},
        {"Multiplier_Fire_League_Icon", "league_fire"},
        {"box_silver", "league_box_silver"},
        {"box_gold", "league_box_golden"},
        {"box_fire", "league_box_fire"},
        {"ribbon_1st", "league_ribbon_1st"},
        {"ribbon_2nd", "league_ribbon_2nd"},
        {"ribbon_3rd", "league_ribbon_3rd"},
        {"ribbon_normal", "league_ribbon_normal"},
    };
    const auto* name = shared.Find(key);
    return name ? *name : nullptr;
}

CompetitionArt::CompetitionArt(const IContext& context, std::string eventUid)
    : _resources(context.Resolve<GameEventResourceManager>()), _eventUid(std::move(eventUid)) {}

engine::Asset<engine::Sprite> CompetitionArt::Sprite(const std::string& key) const {
    if (!_resources) return nullptr;  // a list may still settle while the game restarts
    const char* shared = SharedLeagueSprite(key);
    if (!shared) return _resources->GetSprite(_eventUid, key);
    // "GoldBadge" is looked up in the event's pack first and becomes "league_badge_golden" if
    // nothing is found there.
    const auto own = _resources->FindSprite(_eventUid, key);
    return own ? own : engine::Asset<engine::Sprite>(shared);
}

engine::SceneObject* CompetitionArt::Show(GameEventReplaceableGo& place, const std::string& name) const {
    engine::SceneObject* shown = nullptr;
    place.Init(_resources);
    place.Refresh(_eventUid, name);
    // The callback writes to a local variable, so it has to run before InvokeOnGo returns. If it
    // does not run at all, the result stays null.
    place.InvokeOnGo([&](engine::SceneObject& object) { shown = &object; });
    return shown;
}

engine::SceneObject* CompetitionArt::Show(GameEventReplaceableGo& place, const std::string& name, League league) const {
    engine::SceneObject* shown = Show(place, name);
    // A missing view gives a null figure, and a view without a skeleton is returned as it is,
    // without a skin.
    if (auto* figure = shown ? shown->GetComponentInChildren<engine::Skeleton>(true) : nullptr)
        figure->SetSkin(ToSkinName(league));
    return shown;
}

// Only the uid is put into capitals; the part is used as given. "cup_a", 1 and "TITLE" give
// "GAMEEVENT_CUP_A_PLACE1_REWARD_TITLE".
std::string CompetitionArt::PlaceRewardText(int place, std::string_view part) const {
    std::string uid = _eventUid;
    // toupper is undefined for negative values other than EOF, which a plain char can hold, hence
    // the cast.
    for (char& letter : uid) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return fmt::format("GAMEEVENT_{}_PLACE{}_REWARD_{}", uid, place, part);
}

}  // namespace Zelk
