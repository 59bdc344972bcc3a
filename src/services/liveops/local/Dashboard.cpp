/*
 * Works out what one user gets from the dashboard: the general variables, with those of the user's
 * variant in each test merged over them, and the messages. ContentFor passes its own result
 * through IsContent, and errors of the JSON library leave it as BadData.
 */
#include "services/liveops/local/Dashboard.h"

#include "base/Hash.h"

#include <nlohmann/json.hpp>

namespace Zelk::Dashboard {

namespace {

const base::Json& VariantOf(const std::string& test, const base::Json& variants, const std::string& userId) {
    if (!variants.is_array() || variants.empty()) throw base::BadData("the test " + test + " has no variants");
    // Seven hexadecimal digits are at most 268435455, which fits even a 32-bit unsigned long. With
    // digits 000000b, which is 11, and three variants, 11 % 3 = 2 picks the third. A changed
    // number of variants can therefore move users to another one.
    return variants[std::stoul(base::Hash(test + "/" + userId).substr(0, 7), nullptr, 16) % variants.size()];
}

bool IsMessage(const base::Json& message) {
    // The key is looked for first, because indexing a constant JSON object needs an existing key.
    const auto hasText = [&](const char* key) { return message.contains(key) && message[key].is_string(); };
    return hasText("id") && hasText("event") && hasText("action");
}

}  // namespace

base::Json ContentFor(const base::Json& dashboard, const std::string& userId) {
    try {
        auto variables = dashboard.value("variables", base::Json::object());
        auto variants = base::Json::array();
        const auto tests = dashboard.value("abTests", base::Json::object());
        for (const auto& test : tests.items()) {
            const base::Json& variant = VariantOf(test.key(), test.value(), userId);
            variants.push_back({{"abTestName", test.key()}, {"name", variant.at("name")}});
            // Later tests win over earlier ones, and a null removes a variable: {"a": 1, "b": 2}
            // patched with {"b": null, "c": 3} leaves a and c.
            variables.merge_patch(variant.value("variables", base::Json::object()));
        }
        base::Json content{{"variables", variables}, {"variants", variants}};
        content["messages"] = dashboard.value("messages", base::Json::array());
        if (!IsContent(content)) throw base::BadData("variables are an object, and a message has id, event and action");
        return content;
    } catch (const base::Json::exception& error) {
        throw base::BadData(error.what());
    }
}

bool IsContent(const base::Json& content) {
    if (!content.contains("variables") || !content.contains("variants") || !content.contains("messages")) return false;
    const base::Json& messages = content["messages"];
    return content["variables"].is_object() && content["variants"].is_array() && messages.is_array() &&
           std::all_of(messages.begin(), messages.end(), IsMessage);
}

}  // namespace Zelk::Dashboard
