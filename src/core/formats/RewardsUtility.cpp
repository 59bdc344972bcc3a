/*
 * Reads reward texts into names with amounts, adds several together and writes them back as text.
 * RewardStringToDict goes through the letters once, gathering a name and then an amount, and
 * AddPair checks and stores them at a comma and at the end. One bad pair spoils its whole text,
 * but RewardStringsToDict goes on with the other texts.
 */
#include "core/formats/RewardsUtility.h"

#include "core/log/BDebug.h"

#include <algorithm>
#include <charconv>
#include <climits>

namespace Zelk {

namespace {

bool AddPair(RewardDict& reward, const std::string& name, const std::string& amountText, std::string_view whole) {
    // A repeated name is malformed within one text; only RewardStringsToDict adds amounts up.
    if (name.empty() || amountText.empty() || reward.contains(name)) {
        BDebug::LogError(LogCat::General, "Wrong format for reward string {}", whole);
        return false;
    }
    int amount = 0;
    // std::from_chars refuses a plus sign, so "+5" is read from the 5, while "+-5" is left to
    // fail.
    const char* begin = amountText.data() + (amountText.starts_with('+') && amountText[1] != '-');
    const char* end = amountText.data() + amountText.size();
    if (auto parsed = std::from_chars(begin, end, amount); parsed.ec != std::errc() || parsed.ptr != end) {
        BDebug::LogError(LogCat::General, "Failed to parse {} to integer", amountText);
        return false;
    }
    reward[name] = amount;
    return true;
}

}  // namespace

std::optional<RewardDict> RewardsUtility::RewardStringToDict(std::string_view rewardStr) {
    RewardDict reward;
    if (rewardStr.empty()) return reward;
    std::string name, amount;
    bool isAmount = false;
    for (char letter : rewardStr) {
        // Without quotes, braces and blanks, {"gold": 5} reads just like gold:5. Blanks inside a
        // name are lost too.
        if (std::string_view(" \t\r\n\v\f\"\\{}").find(letter) != std::string_view::npos) continue;
        if (letter == ':' || letter == '=') {
            isAmount = true;
        } else if (letter == ',') {
            if (!AddPair(reward, name, amount, rewardStr)) return std::nullopt;
            name.clear();
            amount.clear();
            isAmount = false;
        } else {
            (isAmount ? amount : name) += letter;
        }
    }
    // The last pair has no comma after it. After a trailing comma, as in "gold:5,", the pair here
    // is empty and the text is refused.
    if (!AddPair(reward, name, amount, rewardStr)) return std::nullopt;
    return reward;
}

RewardDict RewardsUtility::RewardStringsToDict(const std::vector<std::string>& rewardStrs) {
    RewardDict sum;
    for (auto& text : rewardStrs) {
        auto reward = RewardStringToDict(text);
        if (!reward) continue;
        for (auto& [name, amount] : *reward) {
            int& total = sum[name];
            // Added in 64 bits and then clamped, since the sum of two ints may not fit one.
            total = int(std::clamp<int64_t>(int64_t(total) + amount, INT_MIN, INT_MAX));
        }
    }
    return sum;
}

std::string RewardsUtility::RewardDictToString(const RewardDict& reward) {
    std::string text;
    for (auto& [name, amount] : reward) {
        if (!text.empty()) text += ',';
        text += name + "=" + std::to_string(amount);
    }
    return text;
}

bool RewardsUtility::IsRewardValid(const RewardDict& reward) {
    // Zero or negative amounts beside a positive one do no harm; an empty reward is not valid.
    return std::any_of(reward.begin(), reward.end(), [](auto& entry) { return entry.second >= 1; });
}

bool RewardsUtility::IsSpecialReward(std::string_view name) {
    return name == "portrait" || name == "mug" || name == "tshirt" || name == "hat";
}

}  // namespace Zelk
