#pragma once

#include "base/Event.h"
#include "engine/assets/Asset.h"
#include "engine/draw/Sprite.h"
#include "player/InventoryIds.h"
#include "ui/themes/Palette.h"

#include <functional>
#include <optional>

namespace Zelk {

// An event with a map of its own, as the bars show it at this moment.
struct HudMapEvent {
    enum class Status { Other, Active, Ended };

    std::string uid, name;
    GameEventGameplayType gameplayType = GameEventGameplayType::None;
    Status status = Status::Other;
    int64_t score = 0, scoreToShow = 0;  // the second is the part of the first that has not been seen to arrive
    int round = 0;                       // 0 for the first
    int rank = 0;                        // 0: none yet
    bool isCompetition = true, isReadyToQualify = false, introductionAlreadyShown = false, hasEndReward = false;
    bool takesScore = false;  // what a level brings now still counts
    std::function<double()> secondsLeft;
    engine::Asset<engine::Sprite> scoreIcon, scoreBackground;
    engine::Asset<PaletteSettings> palette;
};

// What the HUD asks of the timed events. Without this service there are none.
class IHudEvents {
public:
    virtual ~IHudEvents() = default;

    base::Event<> Changed;  // an event was launched, claimed or has expired

    virtual std::optional<HudMapEvent> GetCurrentSideMapEvent() = 0;
    virtual std::optional<HudMapEvent> GetEndOfContentEvent() = 0;  // brought up to date, in whatever status
    virtual void ClearLastAddedScoreToShow(const std::string& eventUid) = 0;
    // Empty if no event collects that. Without an event's uid it is the foremost one that does.
    virtual engine::Asset<engine::Sprite> GetScoreSprite(const std::string& currencyUid,
                                                         const std::string& eventUid) = 0;

    virtual void ShowLeaderboardModal(const std::string& eventUid) = 0;
    // Its introduction the first time, then its map.
    virtual void EnterEndOfContentEvent() = 0;
};

// What the HUD asks of the city on display. Without this service it has no wonders.
class IHudCity {
public:
    struct Wonders {
        int restored = 0, total = 0;
        bool canRestoreNext = false;
    };
    virtual ~IHudCity() = default;

    base::Event<> WonderRestorationFinished;
    virtual Wonders GetWonders() = 0;
};

}  // namespace Zelk
