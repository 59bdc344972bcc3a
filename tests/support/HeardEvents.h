#pragma once

#include "core/analytics/Analytics.h"

namespace support {

// All that is logged to analytics while this lives:
//
//     support::HeardEvents heard;
//     Tap("Lives");
//     EXPECT_THAT(heard.Lines("dau_interactions"), ElementsAre("tap_on_hud lives  False"));
class HeardEvents : public base::Object {
public:
    HeardEvents() {
        Zelk::Analytics::OnLogged().Add(this, [this](const Zelk::BaseEvent& event) { events.push_back(event); });
    }

    // For each event of that name, its values with blanks between them.
    std::vector<std::string> Lines(std::string_view name) const {
        std::vector<std::string> lines;
        for (const auto& event : events) {
            if (event.EventName != name) continue;
            std::string line;
            for (const auto& parameter : event.EventParameters) line += " " + parameter.value.ToText();
            lines.push_back(line.erase(0, 1));
        }
        return lines;
    }

    // For each event of that name, the value of one key.
    std::vector<std::string> Values(std::string_view name, std::string_view key) const {
        std::vector<std::string> values;
        for (const auto& event : events) {
            const auto* value = event.EventName == name ? event.EventParameters.Find(key) : nullptr;
            if (value) values.push_back(value->ToText());
        }
        return values;
    }

    std::vector<Zelk::BaseEvent> events;
};

}  // namespace support
