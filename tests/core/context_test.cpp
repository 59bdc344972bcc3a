/*
 * Checks the containers that hand out services by interface and tag. Services are added first and
 * initialised when their context is registered; a context registered on top of another answers
 * from its own services first and then asks the one before it. The shops write their initialising,
 * release and destruction into one shared list, so a test can compare the order of events.
 * Ownership is checked as well: a shared service is kept by its context, a raw pointer is just
 * watched.
 */
#include "core/context/ContextedList.h"
#include "core/context/Factory.h"
#include "core/context/IncrementalContext.h"
#include "core/context/RigwellContext.h"

#include <gmock/gmock.h>

namespace {

using namespace Zelk;
using base::Ref;
using testing::ElementsAre;

struct IClock {
    virtual ~IClock() = default;
};
struct IShop {
    virtual ~IShop() = default;
    virtual std::string Name() const = 0;
};

std::vector<std::string> calls;

// One object behind two interfaces can stand under several keys, which lets a test see whether it
// is initialised and released once for each key or once in all.
class Shop : public base::Service,
             public IShop,
             public IClock,
             public IContextInitializable,
             public IContextReleasable {
public:
    explicit Shop(std::string name) : _name(std::move(name)) {}
    ~Shop() override { calls.push_back("~" + _name); }
    std::string Name() const override { return _name; }
    void InitializeByContext(IContext& context) override {
        calls.push_back("init " + _name);
        neighbour = context.Find<IShop>("neighbour");
    }
    void ForceDefaultValues() override { sold = 0; }
    void ReleaseByContext(IContext&) override { calls.push_back("release " + _name); }

    int sold = 0;
    Ref<IShop> neighbour;

private:
    std::string _name;
};

class ContextTest : public testing::Test {
protected:
    ContextTest() { calls.clear(); }
};

TEST_F(ContextTest, KeysAreInterfaceAndTagAndTheChainAnswersNearestFirst) {
    IncrementalContext game;
    game.AddServiceToRegister<IShop>(std::make_shared<Shop>("game"));
    game.AddServiceToRegister<IShop>(std::make_shared<Shop>("tagged"), "tag");
    game.RegisterContext();
    RigwellContext screen, level;
    screen.AddServiceToRegister<IShop>(std::make_shared<Shop>("screen"));
    screen.RegisterContext(&game);
    level.RegisterContext(&screen);

    EXPECT_EQ(level.Resolve<IShop>()->Name(), "screen");
    // The screen's shop has no tag and so does not hide the tagged one of the game.
    EXPECT_EQ(level.Resolve<IShop>("tag")->Name(), "tagged");
    EXPECT_EQ(level.Find<IClock>(), nullptr);
    try {
        level.Resolve<IClock>("tag");
        FAIL();
    } catch (const base::NotFound& error) {
        EXPECT_STREQ(error.what(), "Can't find resolver by IClock with tag tag");
    }
    screen.ReleaseContext();
    // The game still holds its shop, but level reached it through screen, and that link is cut.
    EXPECT_THROW(level.Resolve<IShop>(), base::NotFound) << "a released context leaves the chain";
}

TEST_F(ContextTest, GrowsInBatchesAndInitialisesEachServiceOnce) {
    IncrementalContext game;
    auto shop = std::make_shared<Shop>("A");
    game.AddServiceToRegister<IShop>(shop);
    game.AddServiceToRegister<IClock>(shop);
    game.AddServiceToRegister<IShop>(std::make_shared<Shop>("B"), "neighbour");
    // The key of interface and tag is taken, and offering the very same shop again makes no
    // difference.
    EXPECT_THROW(game.AddServiceToRegister<IShop>(shop), base::BadCall);
    game.RegisterContext();
    game.AddServiceToRegister<Shop>(shop);
    game.AddServiceToRegister<IShop>(std::make_shared<Shop>("C"), "third");
    // Initialises just what is new: "A" now has a third key but does not get a second "init A".
    game.RegisterContext();

    EXPECT_THAT(calls, ElementsAre("init A", "init B", "init C"));
    EXPECT_EQ(shop->neighbour->Name(), "B") << "the whole batch can be resolved by the first that is initialised";
}

TEST_F(ContextTest, ReleasedServicesStayUntilTheContextGoes) {
    auto game = std::make_unique<IncrementalContext>();
    auto shop = std::make_shared<Shop>("A");
    Ref<Shop> ref = shop.get();
    game->AddServiceToRegister<IShop>(shop);
    // Moved, so that the context alone keeps the shop alive and ref can show when it goes.
    game->AddServiceToRegister<IClock>(std::move(shop));
    game->RegisterContext();
    game->ReleaseContext();
    // A second release must do nothing: "release A" appears once.
    game->ReleaseContext();
    EXPECT_EQ(ref->Name(), "A");
    EXPECT_EQ(game->Find<IShop>(), nullptr);
    game.reset();
    EXPECT_FALSE(ref);
    EXPECT_THAT(calls, ElementsAre("init A", "release A", "~A"));
}

TEST_F(ContextTest, DestroysTheLastServiceFirst) {
    {
        IncrementalContext game;
        for (const char* name : {"A", "B", "C"}) game.AddServiceToRegister<IShop>(std::make_shared<Shop>(name), name);
        game.RegisterContext();
        calls.clear();
    }
    EXPECT_THAT(calls, ElementsAre("~C", "~B", "~A"));
}

// The context of a level lives as long as the process and is registered anew at each start of one.
TEST_F(ContextTest, RegistersOverAnEarlierRegistration) {
    IncrementalContext game;
    game.AddServiceToRegister<IShop>(std::make_shared<Shop>("P"));
    game.RegisterContext();
    auto own = std::make_shared<Shop>("C");
    auto other = std::make_shared<Shop>("O");
    RigwellContext level(true);
    for (int start = 0; start < 2; start++) {
        calls.clear();
        // Any value but 0 would do; the check below shows that registering put it back through
        // ForceDefaultValues.
        own->sold = other->sold = 7;
        level.AddServiceToRegisterOverride<IShop>(own);
        level.AddServiceToRegisterOverride<IClock>(other);
        level.RegisterContextOverride(&game);
        // Both rounds give the same list: the second finds shops still registered from the first
        // and has to accept them again instead of throwing.
        EXPECT_THAT(calls, ElementsAre("release C", "init C", "init O"));
        EXPECT_EQ(level.Resolve<IShop>()->Name(), "P") << "the previous context wins what both hold";
        EXPECT_EQ(other->sold, 0);
    }
    // Built with true, a context refuses a key that the one before it holds; the screen of the
    // first test, built without it, hides the game's shop instead.
    RigwellContext plain(true);
    plain.AddServiceToRegister<IShop>(own);
    EXPECT_THROW(plain.RegisterContext(&game), base::BadCall);
}

TEST_F(ContextTest, ForgetsAComponentThatTheSceneDestroyed) {
    IncrementalContext game;
    game.AddServiceToRegister<IShop>(std::make_shared<Shop>("A"));
    game.RegisterContext();
    auto component = std::make_unique<Shop>("component");
    RigwellContext screen;
    // Given as a raw pointer, the component is not owned by the context, which has to notice by
    // itself when it is gone.
    screen.AddServiceToRegister<IShop>(component.get());
    screen.RegisterContext(&game);
    EXPECT_EQ(screen.Resolve<IShop>()->Name(), "component");
    component.reset();
    EXPECT_EQ(screen.Resolve<IShop>()->Name(), "A");
    screen.ReleaseContext();
}

TEST_F(ContextTest, FactoriesAndListsPassTheContextOn) {
    using Shops = Factory<IShop, std::string>;
    IncrementalContext game;
    auto street = std::make_shared<ContextedList<IShop>>();
    street->Items = {std::make_shared<Shop>("baker"), std::make_shared<Shop>("grocer")};
    game.AddServiceToRegister<Shops>(Shops::Of<Shop>());
    game.AddServiceToRegister<ContextedList<IShop>>(street);
    game.RegisterContext();
    RigwellContext level;
    level.RegisterContext(&game);
    auto stall = level.Resolve<Shops>()->Make("stall");
    // The second shop is a temporary that nobody keeps, hence "~tent" right after "init tent". The
    // caller owns what is made, so releasing the game does not touch "stall".
    EXPECT_NE(stall, level.Resolve<Shops>()->Make("tent"));
    game.ReleaseContext();
    EXPECT_THAT(calls, ElementsAre("init baker", "init grocer", "init stall", "init tent", "~tent", "release baker",
                                   "release grocer"));
}

}  // namespace
