/*
 * Lets a tester change what the player owns: currencies by single steps or by a typed balance,
 * other things by their uid, boosters that are free for a time, and a wipe of it all. The currency
 * changes go through one helper, which makes a tagged transaction, saves, and then has the bars
 * show it. Its amounts are signed differences, so a negative one takes away.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "core/text/TextUtility.h"
#include "debug/panels/DebugPanelController.h"
#include "hud/wallet/IUIWalletManager.h"
#include "level/debug/LevelCheats.h"
#include "player/IBoosterManager.h"
#include "player/IPlayerManager.h"
#include "player/InventoryIds.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "player/wallet/WalletCurrencies.h"

namespace Zelk {

namespace {

// What the bars and the server know of it too.
void GiveCurrency(IContext& context, const std::string& uid, int64_t amount) {
    // The tag must be the one that is named to the bars below, since they pick the transactions to
    // show by it.
    context.Resolve<IWalletManager>()->MakeTransaction(
        Transaction().Earn(uid, amount).AddTag(TransactionTag::Debug).SetDebug(true));
    context.Resolve<IPlayerManager>()->Save();
    context.Resolve<IUIWalletManager>()->TriggerTransactionsWithTag(TransactionTag::Debug);
    // Of the currencies given here only this one is also passed to the server's manager, with the
    // same signed amount.
    if (uid == WalletCurrencies::VipCurrency)
        context.Resolve<BrainCloudManager>()->DebugAddCurrency(uid, amount, false);
}

void AddCurrencyRow(DebugPanelController& panel, const std::string& caption, const std::string& uid) {
    IContext& context = panel.Services();
    const auto wallet = panel.Service<IWalletManager>();
    panel.Row(caption)
        .Value([wallet, uid] { return ToCurrency(wallet->Balance().GetCurrencyDelta(uid)); })
        .Button("-1", [&context, uid] { GiveCurrency(context, uid, -1); })
        .Button("+1", [&context, uid] { GiveCurrency(context, uid, 1); })
        .Field("", [&context, wallet, uid](const std::string& typed) {
            const auto amount = base::ToNumber(typed);
            // Text that is no number, and a balance below 0, are ignored.
            if (!amount || *amount < 0) return;
            // The typed number is the balance wanted, not the amount to add: with 120 in the
            // wallet, 500 gives 380 and 50 gives -70.
            GiveCurrency(context, uid, *amount - wallet->Balance().GetCurrencyDelta(uid));
        });
}

// Amounts below 0 stay, so that their cause can still be looked for.
void WipeAll(IContext& context) {
    const auto players = context.Resolve<IPlayerManager>();
    // GiveCurrency saves after each currency. The hold lasts until the end of the method, to make
    // one save out of them.
    const base::Hold oneSave = players->HoldSaves();
    for (const auto& [uid, amount] : context.Resolve<IWalletManager>()->Balance().GetCurrenciesDelta()) {
        if (amount > 0) GiveCurrency(context, uid, -amount);
    }
    Inventory& things = players->PlayerInventory();
    things.UnequipAllAutoBoosters();
    for (const std::string_view booster : InventoryBoosters::All) {
        // Adding the negative of what is there leaves 0: with 3 boosters, -3 is added.
        things.AddBooster(std::string(booster), -things.GetBoosterAmount(booster));
    }
    players->Player()->PlayerDO().InfiniteLifeEndTimestamp = 0;
    players->Save();
}

void ShowWalletPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    AddCurrencyRow(panel, "Lives", WalletCurrencies::LifeCurrency);
    AddCurrencyRow(panel, "Coins", WalletCurrencies::RegularCurrency);
    AddCurrencyRow(panel, "Premium", WalletCurrencies::PremiumCurrency);
    AddCurrencyRow(panel, "Art", WalletResources::ArtCurrency);
    AddCurrencyRow(panel, "Culture", WalletResources::CultureCurrency);
    AddCurrencyRow(panel, "VIP coins", WalletCurrencies::VipCurrency);

    DebugRow extra = panel.Row("Anything else");
    const TypedText uid = extra.Field("shovel");
    DebugRow many = panel.Row("How many");
    const TypedText amount = many.Field("1");
    // Both fields are read when the button is pressed, not when the row is built. An amount that
    // is no number counts as 1.
    many.Button("Give", [&context, uid, amount] { GiveCurrency(context, *uid, amount.Number().value_or(1)); });

    const auto boosters = panel.Service<IBoosterManager>();
    DebugRow timed = panel.Row("Free for minutes");
    const TypedText minutes = timed.Field("15");
    DebugRow free = panel.Row();
    for (const char* booster : {InventoryBoosters::LineCrushBooster, InventoryBoosters::BombBooster,
                                InventoryBoosters::LightningStrikeBooster}) {
        free.Button(booster, [boosters, minutes, booster] {
            // Here text that is no number counts as 0 minutes, unlike the amount above.
            boosters->SetInfiniteBoosterTimePeriod(booster, minutes.Number().value_or(0), true);
        });
    }
    const auto players = panel.Service<IPlayerManager>();
    panel.Row()
        .Button("End endless lives", [players] { players->Player()->PlayerDO().InfiniteLifeEndTimestamp = 0; })
        .Button("Wipe all", [&context] { WipeAll(context); });
}

}  // namespace

DEBUG_PANEL("wallet", ShowWalletPanel);

}  // namespace Zelk
