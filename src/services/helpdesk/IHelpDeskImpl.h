#pragma once

#include "base/Event.h"
#include "base/OrderedMap.h"

#include <optional>
#include <string>
#include <vector>

namespace Zelk {

using HelpDeskFields = base::OrderedMap<std::string, std::string>;

struct HelpDeskError {
    int64_t Code = 0;
    std::string Description;
};

// What a new request is sent with.
struct ContactConfig {
    std::string RequestSubject;
    std::vector<std::string> Tags;
    HelpDeskFields CustomFields;
};

struct HelCenterOptions {
    bool ContactUsButtonVisibility = true, CollapseSections = false, ArticleVoting = true;
    ContactConfig ContactConfiguration;
};

struct HelpDeskUpdatesResponse {
    std::optional<HelpDeskError> error;
    bool hasUpdate = false;
};

// The way to a help desk. One that exchanges no data leaves those operations as they are here, and never calls back:
// so nobody may wait for a callback.
class IHelpDeskImpl {
public:
    virtual ~IHelpDeskImpl() = default;

    virtual void ShowHelpCenterWithConfig(const HelCenterOptions& options) = 0;
    virtual void ShowRequestCreationWithConfig(const ContactConfig& request) = 0;
    virtual void ShowRequestList() = 0;

    virtual void Login(const std::string& /*name*/, const std::string& /*email*/) {}
    virtual void SetNotificationToken(const std::string& /*token*/) {}
    virtual void SetUserFields(const HelpDeskFields&, base::Delegate<const HelpDeskError&> /*onError*/) {}
    virtual void GetUserFields(base::Delegate<const HelpDeskFields&> /*onAnswer*/) {}
    virtual void AddTags(const std::vector<std::string>&, base::Delegate<const HelpDeskError&> /*onError*/) {}
    virtual void DeleteTags(const std::vector<std::string>&, base::Delegate<const HelpDeskError&> /*onError*/) {}
    virtual void GetUpdates(base::Delegate<const HelpDeskUpdatesResponse&> /*onAnswer*/) {}
};

}  // namespace Zelk
