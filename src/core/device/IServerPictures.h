#pragma once

#include "base/Async.h"

#include <string>

namespace Zelk {

// Pictures that the game's own server has. Their addresses look like any other, but name no place on the web: they
// lead to whichever server the game plays against.
class IServerPictures {
public:
    // "https://pictures.mossgate.example/trivia/louvre.png" is content/pictures/trivia/louvre.svg.
    static constexpr std::string_view Host = "https://pictures.mossgate.example/";
    static bool IsOwn(std::string_view address) { return address.starts_with(Host); }
    // Here lies what players have uploaded, each file under its id.
    static constexpr std::string_view Uploads = "https://pictures.mossgate.example/uploads/";
    static bool IsUpload(std::string_view address) { return address.starts_with(Uploads); }

    struct Fetched {
        int status = 0;  // 0: nothing has answered
        std::string bytes;
    };

    virtual ~IServerPictures() = default;
    // Any file that players have uploaded can be fetched the same way.
    virtual base::Async<Fetched> Fetch(const std::string& address) = 0;
};

}  // namespace Zelk
