#pragma once

#include "ui/images/AsyncImage.h"

namespace Zelk {

// Whom an avatar shows, as the servers tell it.
struct AvatarInfo {
    std::string AvatarUrl;  // an address, or one of the game's own: "avatar_captain"
    std::string Country;    // its English name, or its code of two or three letters
};

// A player's picture and flag. Where there is no picture, one of our own stands in.
class AsyncAvatar : public engine::Component {
public:
    DESCRIBED;

    void Setup(const AvatarInfo& info);
    void SetupAvatar(const std::string& address);
    void SetupCountry(const std::string& country);
    void ManualStop();

private:
    base::Ref<AsyncImage> _avatarImage;
    base::Ref<engine::Image> _flagImage;
    std::string _defaultAvatar = "avatar_ruvedu";
};

}  // namespace Zelk
