#pragma once

#include "services/platform/PlatformRecord.h"
#include "services/platform/StandIns.h"

namespace Zelk {

ENUM(ShareResult, Unknown, Shared, NotShared);

struct SharedContent {
    std::string title, text, url;
    std::string png;  // the bytes of a picture, if one is shared
};

// A long link, and what a messenger would show of it.
struct DynamicLink {
    DESCRIBED;
    std::string longLink;
    std::string campaign, content;
    std::string title, description, imageUrl;
};

struct ShortLinks {
    DESCRIBED;
    base::OrderedMap<std::string, DynamicLink> links;  // the oldest first
};

// The stand-ins for the device's share sheet, and for the service that shortens links.
class DeviceSharing : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Sharing puts the link on the clipboard; a picture is saved in the folder "shared", and its path goes there.
    base::Async<ShareResult> Share(SharedContent content);

    // Throws Unavailable or Cancelled.
    base::Async<std::string> Shorten(DynamicLink link);
    static bool IsShortLink(std::string_view address);
    // Null unless it was made on this device.
    const DynamicLink* Resolve(std::string_view shortLink) const { return _shortLinks->links.Find(shortLink); }

private:
    std::string SavePicture(const std::string& png) const;

    base::Ref<IContext> _context;
    PlatformRecord<ShortLinks> _shortLinks;
};

}  // namespace Zelk
