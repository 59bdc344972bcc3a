/*
 * Checks how transactions are built, totalled and applied to a player's wallet, and how observers
 * hear of them. The first tests work on bare Transaction, Balance and delta pool values, while the
 * later ones start a whole Game in the fixture's folder and read the amounts back through it.
 * Logged errors collect in the fixture's `errors` list, so a test that provokes one announces its
 * text through ExpectError beforehand. Order matters in many tests, because one game or pool is
 * carried through several steps and each expectation builds on the amounts left by the last.
 */
#include "Game.h"

#include "player/wallet/TransactionTag.h"
#include "player/wallet/WalletCurrencies.h"
#include "support/ExpectedErrors.h"

namespace {

using namespace Zelk;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using WalletTest = GameTest;

TEST(Transaction, HasATextAndADelta) {
    Transaction transaction;
    // Earn replaces the amount of a currency it already holds, so 7 and then 5 leave 5 and not 12.
    transaction.Spend("premium", 10).Earn("regular", 7).Earn("regular", 5);
    EXPECT_EQ(transaction.ToDelta().CurrenciesDelta.ToString(), "regular:5 premium:-10 ");
    EXPECT_EQ(transaction.ToString(),
              "TransactionType: Spend, Earn Tag:  Category:  Family:  Item:  ExtraData:  IsBlockingModalsDisplay:True "
              "Balance: \nSpent:\npremium:10 \nEarned:\nregular:5 \nBought:\n");
    EXPECT_FALSE(transaction.ToDelta().IsHidden);
    EXPECT_TRUE(transaction.SetIsHidden(true).ToDelta().IsHidden);
}

TEST(Transaction, ReplacesOrAddsAmounts) {
    Transaction transaction;
    // AppendEarned adds where Earn replaces: 5 and 7 make 12. It also leaves the transaction type
    // at None.
    transaction.AppendEarned({{"regular", 5}}).AppendEarned({{"regular", 7}}).AddTag("Gift");
    EXPECT_EQ(transaction.Balance.GetEarned("regular"), 12);
    EXPECT_EQ(transaction.TransactionType, TransactionType::None);
    // The overload that takes a dictionary replaces everything spent so far. The 10 premium are
    // gone afterwards and only life:-1 is left.
    transaction.Spend("premium", 10).Spend(CurrencyDictionary{{"life", 1}});
    EXPECT_EQ(transaction.ToDelta().ToString(), "Tag= Gift ; Currencies = regular:12 life:-1 ");
    // Subtracting a transaction turns the 2 vip it buys into vip:-2. The result does not carry the
    // tag "Gift" over.
    EXPECT_EQ((transaction - Transaction().Buy("vip", 2)).ToDelta().ToString(),
              "Tag=  ; Currencies = regular:12 vip:-2 life:-1 ");
    // With neither flying icons nor a wallet bar increment to show, the delta counts as hidden
    // without any call of SetIsHidden.
    EXPECT_TRUE(transaction.SetIsShowFlyingIcons(false).SetIsShowWalletBarIncrement(false).ToDelta().IsHidden);
}

TEST(Transaction, AmountsStopAtTheEndOfTheirRange) {
    Balance balance;
    // Earned plus bought minus spent would pass the 64-bit range at each step here, and signed
    // overflow is undefined in C++. The sums have to stop at the limit instead of wrapping to a
    // negative amount.
    balance.EarnedDictionary["regular"] = balance.BoughtDictionary["regular"] = INT64_MAX;
    balance.SpentDictionary["regular"] = INT64_MIN;
    EXPECT_EQ((balance + balance).GetCurrencyDelta("regular"), INT64_MAX);
    EXPECT_EQ(balance.GetCurrenciesDelta().Amount("regular"), INT64_MAX);
}

TEST_F(WalletTest, DeltaPoolKeepsWhatWasNotShown) {
    // Meant for the untagged transaction at the end. Until then `errors` must stay empty.
    support::ExpectError("Transaction tag is empty");
    TransactionsDeltaPool pool;
    std::vector<std::string> added;
    pool.DeltaAdded.Add(&pool, [&](const TransactionDelta& delta) { added.push_back(delta.Tag); });
    pool.TransactionMade(Transaction().Earn("regular", 100).AddTag("LevelReward"));
    pool.TransactionMade(Transaction().Earn("regular", 50).Earn("premium", 1).AddTag("LevelReward"));
    // A hidden transaction neither raises DeltaAdded nor enters the pool: the sum below is 100 +
    // 50 = 150, without these 9.
    pool.TransactionMade(Transaction().Earn("regular", 9).SetIsHidden(true).AddTag("LevelReward"));
    pool.TransactionMade(Transaction().Spend("regular", 30).AddTag("IAP"));
    EXPECT_THAT(added, ElementsAre("LevelReward", "LevelReward", "IAP"));

    auto reward = pool.GetAllDeltasWithTag("LevelReward");
    EXPECT_EQ(reward.ToString(), "Tag= LevelReward ; Currencies = regular:150 premium:1 ");
    EXPECT_TRUE(reward.IsBlockingModalsDisplayDuringFlyAnimation);
    EXPECT_FALSE(pool.GetAllDeltasWithTag("IAP").IsBlockingModalsDisplayDuringFlyAnimation) << "nothing comes in";
    pool.RemoveDeltasWithTag("LevelReward");
    EXPECT_EQ(pool.GetAllDeltas().CurrenciesDelta.ToString(), "regular:-30 ");
    // A tag without any deltas still gives a delta that bears the tag, so callers need no special
    // case after a removal.
    EXPECT_EQ(pool.GetAllDeltasWithTag("LevelReward").Tag, "LevelReward");
    EXPECT_THAT(errors, IsEmpty());
    pool.TransactionMade(Transaction().Earn("regular", 1));
    EXPECT_EQ(errors.size(), 1u) << "a tag is missing";
}

TEST_F(WalletTest, SpendsOnlyWhatThereIs) {
    support::ExpectError("Transaction tag is empty");
    Game game(folder.path);
    game.Start();
    EXPECT_EQ(game.Amount("premium"), 50);
    auto tooMuch = Transaction().Spend("premium", 60);
    // What is missing comes back as a negative amount: 50 in the wallet less 60 to spend is -10.
    EXPECT_EQ(game.wallet->GetInsufficientForTransaction(tooMuch).ToString(), "premium:-10 ");
    EXPECT_FALSE(game.wallet->TryToMakeTransaction(tooMuch));
    EXPECT_EQ(game.Amount("premium"), 50);
    // Spending exactly what is there is allowed, so the comparison must not demand a remainder.
    EXPECT_TRUE(game.wallet->TryToMakeTransaction(Transaction().Spend("premium", 50)));
    EXPECT_EQ(game.Amount("premium"), 0);
    EXPECT_FALSE(game.wallet->CanMakeTransaction(Transaction().Spend("shovel", 1))) << "the inventory spends its own";

    // Unlike TryToMakeTransaction, MakeTransaction does not ask whether the amount is there, so
    // art drops to -5.
    game.wallet->MakeTransaction(Transaction().Spend("art", 5));
    EXPECT_EQ(game.Amount("art"), -5);
    // The new player's 1000 regular would cover this, but the art left at -5 is enough to refuse
    // it.
    EXPECT_FALSE(game.wallet->CanMakeTransaction(Transaction().Spend("regular", 1))) << "one id below zero counts";
}

TEST_F(WalletTest, AmountsGoWhereTheyBelong) {
    support::ExpectError("Trying to set negative value");
    support::ExpectError("Transaction tag is empty");
    Game game(folder.path);
    game.Start();
    auto& inventory = game.Player().Inventory();
    game.wallet->MakeTransaction(
        Transaction().Earn("regular", 100).Earn("shovel", 2).Buy("travel", 4).Spend("star", 1));
    EXPECT_EQ(game.Amount("regular"), 1100);
    EXPECT_EQ(game.Amount("travel"), 4);
    // Amount reads the wallet, while shovels go to the inventory. There the 2 earned join the 3 of
    // a new player.
    EXPECT_EQ(game.Amount("shovel"), 0);
    EXPECT_EQ(inventory.GetBoosterAmount("shovel"), 5);
    EXPECT_EQ(inventory.GetItemCount("star"), 0);

    // 4294967297 is 2^32 + 1 and would shrink to 1 if it were cut to 32 bits; INT64_MAX would
    // become -1. Boosters are counted in an int, so both gains have to stop at INT_MAX.
    game.wallet->MakeTransaction(Transaction().Earn("bomb", 4294967297));
    game.wallet->MakeTransaction(Transaction().Earn("bomb", INT64_MAX));
    EXPECT_EQ(inventory.GetBoosterAmount("bomb"), INT_MAX);
    // Netted against each other the two amounts would cancel to 0, so the result shows that each
    // is applied by itself. Spending INT64_MIN is a gain whose size does not even fit into 64
    // bits, and it too must stop at INT_MAX.
    game.wallet->MakeTransaction(Transaction().Spend("star", INT64_MIN).Earn("star", INT64_MIN));
    EXPECT_EQ(inventory.GetItemCount("star"), INT_MAX);

    // A transaction changes the balance in memory only. The record gets the amount, with what was
    // bought under Exchanged, when SaveWallet is called.
    EXPECT_EQ(game.Record().Wallet->WalletResource["travel"].Exchanged, 0);
    game.wallet->Balance().SaveWallet();
    EXPECT_EQ(game.Record().Wallet->WalletResource["travel"].Exchanged, 4);
}

// Writes its name and the tag of each transaction it hears into a list that several observers
// share, so that one comparison checks both who was told and in which order. It keeps a reference
// to the list, which therefore has to be declared before the observers.
class Observer : public base::Object, public IWalletTransactionObserver {
public:
    Observer(std::string name, std::vector<std::string>& heard) : _name(std::move(name)), _heard(heard) {}
    void TransactionMade(const Transaction& transaction) override {
        _heard.push_back(_name + " " + transaction.Tag);
        // Runs after the entry is written, so whatever it throws or starts comes after this
        // observer's own line in the list.
        if (whenTold) whenTold();
    }
    bool IgnoreVisualTransactions() const override { return ignoresVisual; }
    std::function<void()> whenTold;
    bool ignoresVisual = false;

private:
    std::string _name;
    std::vector<std::string>& _heard;
};

TEST_F(WalletTest, ObserversHearOfEachChangeOnceAndInOrder) {
    support::ExpectError("broken");
    Game game(folder.path);
    game.Start();
    std::vector<std::string> heard;
    Observer first("first", heard), second("second", heard), late("late", heard);
    auto gone = std::make_unique<Observer>("gone", heard);
    // `first` subscribes twice and must still be told once.
    for (auto* observer : {&first, gone.get(), &second, &first}) game.wallet->SubscribeToTransactions(observer);
    second.ignoresVisual = true;
    // Destroyed without unsubscribing. The wallet must notice this and not call a dangling
    // pointer.
    gone.reset();
    // Changes the subscriptions and then throws while the wallet is still telling observers.
    // `second` must hear of "1" all the same, `late` must not hear of it yet, and the exception
    // ends up in the log instead of leaving MakeTransaction.
    first.whenTold = [&] {
        game.wallet->UnsubscribeToTransactions(&first);
        game.wallet->SubscribeToTransactions(&late);
        throw std::runtime_error("broken");
    };
    game.wallet->MakeTransaction(Transaction().AddTag("1"));
    EXPECT_THAT(heard, ElementsAre("first 1", "second 1"));
    EXPECT_THAT(errors, ElementsAre(HasSubstr("broken")));

    heard.clear();
    // Only shown and not booked: the amount stays at 1000, and `second` is passed over because it
    // ignores visual transactions.
    game.wallet->MakeOnlyVisualTransaction(Transaction().Earn("regular", 5).AddTag("2"));
    EXPECT_THAT(heard, ElementsAre("late 2"));
    EXPECT_EQ(game.Amount("regular"), 1000);

    heard.clear();
    game.wallet->Init(&late);  // another player: these move to the end
    game.wallet->MakeTransaction(Transaction().AddTag("3"));
    EXPECT_THAT(heard, ElementsAre("second 3", "late 3"));
}

TEST_F(WalletTest, AnAnswerToATransactionIsHeardAfterIt) {
    Game game(folder.path);
    game.Start();
    std::vector<std::string> heard;
    Observer first("first", heard), second("second", heard), leaving("leaving", heard);
    for (auto* observer : {&first, &second, &leaving}) game.wallet->SubscribeToTransactions(observer);
    // Without the size check the observer would answer its own transaction "2" with another one,
    // endlessly.
    first.whenTold = [&] {
        if (heard.size() > 1) return;
        // Leaves in the middle of the round for "1", before its turn, and so hears nothing at all.
        game.wallet->UnsubscribeToTransactions(&leaving);
        // The inner call first finishes telling "1" to `second`, then tells "2" to both, and only
        // then returns. Otherwise `second` would hear the answer before the transaction that
        // caused it.
        game.wallet->MakeTransaction(Transaction().AddTag("2"));
        heard.push_back("returned");
    };
    game.wallet->MakeTransaction(Transaction().AddTag("1"));
    EXPECT_THAT(heard, ElementsAre("first 1", "second 1", "first 2", "second 2", "returned"));
}

TEST_F(WalletTest, AFailingObserverDoesNotCostTheSave) {
    support::ExpectError("broken");
    Game game(folder.path);
    game.Start();
    std::vector<std::string> heard;
    Observer analytics("analytics", heard);
    analytics.whenTold = [] { throw std::runtime_error("broken"); };
    game.wallet->Init(&analytics);
    // The inventory's event comes before the observers are told, so the shovels have already
    // arrived when the observer throws.
    game.Player().Inventory().OnAddedBoosterToInventoryEvent.Add(&analytics,
                                                                 [&](const std::string& id) { heard.push_back(id); });
    game.wallet->MakeTransaction(Transaction().Earn("regular", 100).Earn("shovel", 2).AddTag("IAP"));
    EXPECT_THAT(heard, ElementsAre("shovel", "analytics IAP"));
    // The save is read back from storage: 3 shovels from the start and 2 earned make 5, although
    // telling the observer failed.
    Pass(0.2);
    EXPECT_EQ(game.save->Load(game.account->UserId())->Inventory->Boosters["shovel"], 5);
}

// An observer may replace the player that is just being paid.
TEST_F(WalletTest, SurvivesAnotherPlayer) {
    Game game(folder.path);
    game.Start();
    std::vector<std::string> heard;
    Observer observer("", heard);
    observer.whenTold = [&] {
        // Runs while MakeTransaction is still at work, so the wallet must not go on using the
        // player it began with. The reloaded one has the initial 1000; the 5 stay with the one
        // that was replaced.
        game.account->Load();
        game.wallet->Init();
    };
    game.wallet->SubscribeToTransactions(&observer);
    game.wallet->MakeTransaction(Transaction().Earn("regular", 5).AddTag("LevelReward"));
    EXPECT_EQ(game.Amount("regular"), 1000);
}

// Collects the reports in memory. It has to be registered before the game starts, so that the
// wallet finds it among the services.
class Issues : public base::Service, public IClientIssues {
public:
    void Report(const std::string& text) override { reports.push_back(text); }
    std::vector<std::string> reports;
};

TEST_F(WalletTest, DoctorReportsTheFirstNegativeAmount) {
    support::ExpectError("Transaction tag is empty");
    Game game(folder.path);
    auto issues = std::make_shared<Issues>();
    game.context.AddServiceToRegister<IClientIssues>(issues);
    game.Start();
    game.wallet->MakeTransaction(Transaction().Spend("art", 1));
    EXPECT_THAT(issues->reports, IsEmpty()) << "only the four currencies count";
    // 50 less 55 gives the -5 in the report. The next transaction takes regular below zero as well
    // but adds no second report.
    game.wallet->MakeTransaction(Transaction().Spend("premium", 55).AddTag("Basket"));
    game.wallet->MakeTransaction(Transaction().Spend("regular", 5000));
    ASSERT_EQ(issues->reports.size(), 1u);
    EXPECT_THAT(issues->reports[0],
                HasSubstr("For wallet CurrencyWallet currency premium has negative value -5 Balance"));
    EXPECT_THAT(issues->reports[0], HasSubstr("Caught while making transaction: TransactionType: Spend Tag: Basket"));
    // Init looks at the amounts afresh and reports again, this time without a transaction to
    // blame.
    game.wallet->Init();
    ASSERT_EQ(issues->reports.size(), 2u);
    EXPECT_THAT(issues->reports[1], HasSubstr("initial wallet state"));
}

TEST_F(WalletTest, ServerCountsVipCoins) {
    support::ExpectError("Transaction tag is empty");
    Game game(folder.path);
    game.Start();
    game.wallet->MakeTransaction(Transaction().Earn("vip", 3).Spend("vip", 1));
    // Sets the amount instead of adding to it: the 2 left from 3 earned and 1 spent vanish. The
    // same holds for the stored counters, where 40 earned and 0 spent replace the earlier history.
    game.wallet->SetVipCoins(0);
    EXPECT_EQ(game.Amount("vip"), 0);
    game.wallet->SetVipCoins(40);
    EXPECT_EQ(game.Amount("vip"), 40);
    game.wallet->Balance().SaveWallet();
    EXPECT_EQ(game.Record().Wallet->WalletCurrency["vip"].Earned, 40);
    EXPECT_EQ(game.Record().Wallet->WalletCurrency["vip"].Spent, 0);
}

TEST(WalletCurrencies, HaveAnOrder) {
    EXPECT_EQ(CurrenciesPriorityProvider::GetPriorityOfCurrency("regular"), 0);
    EXPECT_EQ(CurrenciesPriorityProvider::GetPriorityOfCurrency("worker"), 9);
    // A currency without a place in the order gets INT_MAX and so sorts behind those that have
    // one.
    EXPECT_EQ(CurrenciesPriorityProvider::GetPriorityOfCurrency("classic"), INT_MAX);
}

}  // namespace
