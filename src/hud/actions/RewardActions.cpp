// The actions by which promotions and messages give something:  "give_reward" with {"regular": "250", "bomb": "2"}
#include "hud/rewards/IRewardPresenter.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/actions/SimpleAction.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"

#include <cctype>
#include <charconv>

namespace Zelk {

// Just these keys are looked up. Other parameters of the action are passed over without an error.
static constexpr const char* actionRewardKeys[] = {"life",      "regular", "premium",         "art",      "adventure",
                                                   "culture",   "green",   "travel",          "worker",   "shovel",
                                                   "linecrush", "bomb",    "lightningstrike", "vertical", "horizontal",
                                                   "life_inf",  "plusone", "extra_moves_5"};

// All of it, or nothing if one amount is no count.
template <class Amount>
static Granted GrantFromParams(IContext& context, const ActionParams& params) {
    Transaction reward;
    for (const char* key : actionRewardKeys) {
        const std::string* text = params.Find(key);
        if (!text) continue;
        // Stays at -1 when the text is empty or the number does not fit the type, so the check
        // below catches both.
        Amount amount = -1;
        const char* end = text->data() + text->size();
        // The whole text must be a count: 250 passes, while 2x stops before the end and -3 is
        // below zero. The throw comes before Grant, so amounts already added to the transaction
        // are not given out.
        if (std::from_chars(text->data(), end, amount).ptr != end || amount < 0) {
            throw base::BadData(fmt::format("'{}' is no amount of {}", *text, key));
        }
        reward.Earn(key, amount);
    }
    // None of the keys was given, so there is nothing to grant and the result is empty.
    if (reward.TransactionType == TransactionType::None) return {};
    // IAMReward later finds the transaction again by this tag.
    return context.Resolve<Rewards>()->Grant(reward.SetAnalyticsData("IAM", "", "").AddTag(TransactionTag::IAM));
}

static base::Async<> IAMReward(IContext& context, ActionParams params) {
    if (!GrantFromParams<int64_t>(context, params)) co_return;
    // The grant is already made here; without a wallet on display just the animation is left out.
    if (const auto wallet = context.Find<IUIWalletManager>())
        wallet->VisualizeAllTransactionsWithTag(TransactionTag::IAM);
}

static base::Async<> IAMRewardViaPopup(IContext& context, ActionParams params) {
    const Granted reward = GrantFromParams<int>(context, params);
    CurrenciesRewardViewModel look{.Mode = ShowMode::Immediate};
    if (std::string texts = params.Or("loc"); !texts.empty()) {
        // A loc of spring looks up SPRING_REWARD_HEADER_TEXT and SPRING_REWARD_TITLE_TEXT. The
        // cast keeps bytes above 127 from reaching toupper as negative numbers.
        for (char& sign : texts) sign = char(std::toupper(uint8_t(sign)));
        look.TitleText = texts + "_REWARD_HEADER_TEXT";
        look.SubtitleText = texts + "_REWARD_TITLE_TEXT";
    }
    // The reward has been granted by now, whether or not there is a presenter to show it.
    if (const auto presenter = context.Find<IRewardPresenter>()) co_await presenter->Show(reward, look);
}

NAMED_ACTION("give_reward", IAMReward, .NeverFromLinks = true);
NAMED_ACTION("give_reward_via_popup", IAMRewardViaPopup, .NeverFromLinks = true);

}  // namespace Zelk
