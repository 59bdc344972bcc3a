#pragma once

#include "core/analytics/Analytics.h"

namespace Zelk {

// `authSources` are the ways in which the account is signed in.
BaseEvent LoginEvent(const std::vector<std::string>& authSources);
BaseEvent ResumeEvent(const std::vector<std::string>& authSources);
BaseEvent ScreenEvent(std::string_view screenName, float loadingTime);
BaseEvent NotificationEvent(std::string_view id, std::string_view type, std::string_view title,
                            std::string_view message, bool notificationEnabled);
BaseEvent ErrorMessage(std::string_view currentScreen, std::string_view nextScreen, const base::Text& condition,
                       const base::Text& stacktrace);

// The save on the device beside that on the server.
struct SaveGameChoice {
    bool forceSyncUp = false, applyChangesImmediately = false;
    bool gotLocal = false, gotRemote = false, useRemote = false;
    int remoteMaxLevel = 0, localMaxLevel = 0;
    std::string localUid, serverUid;
};
BaseEvent SaveGameAppliedEvent(const SaveGameChoice& choice);
BaseEvent SaveGameMissingEvent(const SaveGameChoice& choice);
BaseEvent SaveGameSelectedEvent(const SaveGameChoice& choice);

}  // namespace Zelk
