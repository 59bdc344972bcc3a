#pragma once

#include <string>

namespace Zelk {

// The queue of links, as those see it who bring one from outside.
class IDeepLinkNotifier {
public:
    virtual ~IDeepLinkNotifier() = default;
    virtual void NotifyUrl(const std::string& url) = 0;
    virtual void NotifyAction(const std::string& action, const std::string& actionParams) = 0;  // of a push message
};

}  // namespace Zelk
