#pragma once

namespace Zelk {

// The game's pages outside of the game. One that the table of links does not name is not opened.
class IExternalLinksOpener {
public:
    virtual ~IExternalLinksOpener() = default;

    virtual void OpenFacebook() = 0;
    virtual void OpenFacebookGroup() = 0;
    virtual void OpenCommunityPage() = 0;
    virtual void OpenDiscordGroup() = 0;
    virtual void OpenInstagram() = 0;  // on phones only
    virtual void OpenTermsOfService() = 0;
    virtual void OpenSupport() = 0;
};

}  // namespace Zelk
