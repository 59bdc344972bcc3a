#pragma once

#include "config/tables/Records.h"

#include <optional>
#include <string>
#include <vector>

// Whatever speaks to the player: stories, notifications, news.
namespace Zelk::PBConfig {

struct Phrase {
    DESCRIBED;
    int Order = 0;  // the lowest speaks first
    std::string Text;
    std::string NameTag;
    std::string CharacterPrefab;  // a view
    std::string AnimationName;
    int Position = 0;                 // 0 to 3 are the places of the dialog
    int HideCharacterAtPosition = 0;  // nobody, if it is the speaker's own
    std::string SpecialFX;
};

}  // namespace Zelk::PBConfig

namespace Zelk {

struct NarrativeDialogConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::vector<PBConfig::Phrase> Dialog;
};

struct DialogsConfig {
    DESCRIBED;
    std::string Uid;
    std::string Category;
    std::string Text;
    float Priority = 0;
    std::string Type;
};

struct LocalNotificationsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Title;
    std::string Message;
    std::string Subtitle;
    std::string Category;
    std::string Image;
    std::string Sound;
    int Priority = 0;
    std::string Action;
    std::string ActionParams;
};

struct NotificationsMetaConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string PermissionMode;  // "Session" or "FurryPals"
    int SessionNumber = 0;       // not before this one
};

struct OurGamesConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string GameImage;
    std::string GameLink;
    int Order = 0;
};

struct OurNewsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Title;
    std::string Description;
    std::string NewsLink;
};

}  // namespace Zelk
