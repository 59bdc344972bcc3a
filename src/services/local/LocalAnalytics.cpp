/*
 * Writes events and changed user properties to the analytics log. Help desk fields go through
 * SetUserProperty, so a repeated value is not logged again.
 */
#include "services/local/LocalAnalytics.h"

#include "core/log/BDebug.h"

namespace Zelk {

void LocalAnalytics::LogEvent(const std::string& name, const AnalyticsParameters& parameters) {
    // Spares building the line when it would not be logged.
    if (!BDebug::IsOn(LogCat::Analytics)) return;
    std::string line = name;
    for (const auto& [key, value] : parameters) line += fmt::format(" {}={}", key, value);
    BDebug::Log(LogCat::Analytics, "{}", line);
}

void LocalAnalytics::SetUserProperty(const std::string& name, const std::string& value) {
    auto [known, isNew] = _properties.try_emplace(name);
    // A first setting is logged even if its value equals that of a fresh entry.
    if (!isNew && known->second == value) return;
    known->second = value;
    BDebug::Log(LogCat::Analytics, "the player's {} is '{}'", name, value);
}

void LocalAnalytics::SetCustomData(const base::OrderedMap<int64_t, std::string>& fields) {
    for (const auto& [field, value] : fields) SetUserProperty(fmt::format("help desk field {}", field), value);
}

}  // namespace Zelk
