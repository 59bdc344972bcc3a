#pragma once

#include "protocol/backend/Endpoint.h"

namespace Zelk {

ENUM(SocialLinkStatus, Success, AlreadyUsed, MaxReached, Expired, WrongUser, NotFound, NotFirstLogin);

struct BCConsumeLinkData {
    DESCRIBED;
    base::Text Uid;
};

struct BCRegisterLinkData {
    DESCRIBED;
    std::string Url;       // the short address that was shared
    std::string DeepLink;  // what it stands for
};

struct BCDeepLinkData {
    DESCRIBED;
    SocialLinkStatus LinkStatus = SocialLinkStatus::Success;
    std::string Deeplink;
};

namespace Backend {

inline constexpr Endpoint<BCConsumeLinkData, BCDeepLinkData> ConsumeDeeplink{
    "/deeplinks/ConsumeLink", EndpointInfo::Script, EndpointInfo::Unchecked};
inline constexpr Endpoint<BCConsumeLinkData, BCDeepLinkData> IsLinkValid{"/deeplinks/IsLinkValid", EndpointInfo::Script,
                                                                         EndpointInfo::Unchecked};
inline constexpr Endpoint<BCRegisterLinkData, BCDeepLinkData> RegisterDeeplink{
    "/deeplinks/RegisterLink", EndpointInfo::Script, EndpointInfo::Unchecked};
// What a short address stands for, asked with that address as the uid.
inline constexpr Endpoint<BCConsumeLinkData, BCDeepLinkData> ResolveLink{"/deeplinks/ResolveLink", EndpointInfo::Script,
                                                                         EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
