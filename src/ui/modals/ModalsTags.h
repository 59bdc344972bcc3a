#pragma once

namespace Zelk::ModalsTags {

// What a modal that waits is about. One of these names differs from its value.
inline constexpr const char *CaptainQuest = "CaptainQuest", *Quest = "Quest", *Level = "Level",
                            *GameEvent = "GameEvent", *DailyEvent = "DailyEvent", *Social = "Social", *Iap = "Iap",
                            *Menu = "Menu", *Tutorial = "Tutorial", *NotEnough = "NotEnough", *News = "News",
                            *Passport = "Passport", *Promotion = "Promotion", *Steal = "Steal",
                            *EndlessTreasure = "EndlessTreasure", *RaceEvent = "RaceEvent", *RoyaleEvent = "RoyalEvent",
                            *TeamEvent = "TeamEvent", *Wonder = "Wonder", *Collection = "Collection",
                            *Zereruvorev = "Zereruvorev", *SceneComplete = "SceneComplete";

}  // namespace Zelk::ModalsTags
