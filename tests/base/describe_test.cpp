/*
 * Describes a few small shop classes and checks what can be done with them by name: finding
 * classes and members, creating objects, calling and binding methods, and reading and writing
 * JSON. The `DESCRIBE` lines are what the tests work on; their numbers, marks and signatures come
 * back in the expectations. The classes differ in what makes this hard: two bases, overloads, an
 * abstract interface, read-only properties and values that may be absent.
 */
#include "base/Bind.h"
#include "base/Json.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace shop {

ENUM(Currency, Coins, Gems)

struct Price {
    DESCRIBED;
    Currency currency = Currency::Coins;
    int64_t amount = 0;
};
DESCRIBE(Price, FIELD(1, currency), FIELD(2, amount));

class Offer {
public:
    virtual ~Offer() = default;
    std::string Uid;
    std::vector<Price> prices;

    bool IsFree() const { return prices.empty(); }
    std::string Title() const { return _title; }
    // Alters what it is given, so a test can tell a title set through this method from one written
    // straight into the field.
    void SetTitle(std::string title) { _title = "* " + title; }

private:
    DESCRIBED;
    std::string _title;
    float _scale = 0.1f;
};
// `IsFree` has no setter and can only be read, while `Title` is written through `SetTitle`.
// `_scale` has no number and is known by name.
DESCRIBE(Offer, FIELD(1, Uid), FIELD(2, prices), FIELD(_scale), PROPERTY(IsFree), PROPERTY(Title));

struct Openable {
    DESCRIBED;
    virtual ~Openable() = default;
    virtual int Open(int times) = 0;
};
DESCRIBE(Openable, METHOD(Open));

struct Pack : Offer, Openable {
    DESCRIBED;
    base::Text note;
    base::OrderedMap<std::string, int> items;
    int opened = 0;
    int Open(int times) override { return opened += times; }
    int Open(const std::string& key) { return items[key]; }
};
// 101 is the number by which `Offer` finds this subclass, as in `Sub(101)`. The signature picks
// the `Open` that takes a string; the one that takes an `int` comes from the description of
// `Openable`, so a search for "Open" finds two methods.
DESCRIBE(Pack, BASE(Offer, 101), BASE(Openable), FIELD(1, note), FIELD(2, items), FIELD(3, opened).Marked("Cleanable"),
         METHOD(Open, int(const std::string&)));

// Has no description of its own; `CountedOffer` describes the inherited `Add`. As the second base
// it does not lie at the start of the object.
struct Counter {
    int count = 40;
    int Add(int more) { return count += more; }
};
struct CountedOffer : Offer, Counter {
    DESCRIBED;
};
DESCRIBE(CountedOffer, METHOD(Add));

struct Shelf {
    DESCRIBED;
    std::vector<std::unique_ptr<Offer>> offers;
    std::optional<Price> deposit;
};
DESCRIBE(Shelf, FIELD(1, offers), FIELD(2, deposit));

}  // namespace shop

namespace {

using namespace shop;

TEST(Describe, FindsClassesAndTheirMembers) {
    const auto* pack = base::FindClass("Pack");
    ASSERT_EQ(pack, &base::ClassOf<Pack>());
    EXPECT_EQ(base::FindClass("shop::Pack"), pack);
    EXPECT_EQ(base::FindClass("Nobody"), nullptr);
    EXPECT_EQ(base::ClassOf<Offer>().Sub(101), pack);
    EXPECT_TRUE(pack->Is(base::ClassOf<Openable>()));
    EXPECT_EQ(base::ClassesOf(base::ClassOf<Openable>()), std::vector{pack});
    EXPECT_EQ(pack->OwnFields().size(), 3u);
    EXPECT_EQ(pack->FindField(2)->name, std::string("items"));
    EXPECT_EQ(std::string(pack->Find("opened")->mark), "Cleanable");

    std::unique_ptr<Offer> offer = base::Create<Offer>(*pack);
    EXPECT_EQ(base::ClassOfObject(*offer), pack);
    std::string title = "Sale";
    EXPECT_TRUE(pack->Find("Title")->Set(static_cast<Pack*>(offer.get()), &title));
    EXPECT_EQ(offer->Title(), "* Sale");
    bool isFree = false;
    pack->Find("IsFree")->Get(static_cast<Pack*>(offer.get()), &isFree);
    EXPECT_TRUE(isFree);
    // A property without a setter reports false instead of throwing.
    EXPECT_FALSE(pack->Find("IsFree")->Set(offer.get(), &isFree));
    EXPECT_THROW(base::Create<Openable>(base::ClassOf<Openable>()), base::BadCall);
}

TEST(Describe, CallsMethodsOfInterfacesAndOverloads) {
    Pack pack;
    pack.items["coin"] = 7;
    auto methods = base::ClassOf<Pack>().FindMethods("Open");
    ASSERT_EQ(methods.size(), 2u);
    for (const auto* method : methods) {
        ASSERT_EQ(method->parameters.size(), 1u);
        int times = 3, result = 0;
        std::string key = "coin";
        // Arguments travel as untyped pointers, so each must point to the type that the method's
        // description names.
        void* arguments[] = {method->parameters[0]->kind == base::Kind::String ? (void*)&key : &times};
        method->Call(&pack, arguments, &result);
        EXPECT_EQ(result, method->parameters[0]->kind == base::Kind::String ? 7 : 3);
    }
}

TEST(Json, GoesThereAndBack) {
    Shelf shelf;
    // A record may be a list, whose items go to the fields in order: `["Gems", 5]` sets currency
    // and amount. `$type` chooses the subclass to create, and `null` leaves an empty pointer in
    // the list.
    base::FromJson(base::ParseJson(R"({
        "offers": [
            {"Uid": "a", "prices": [["Gems", 5], {"amount": -9000000000}]},
            {"$type": "Pack", "Uid": "b", "note": "", "items": {"x": 1, "w": 2}, "Title": "T"}, // a comment
            null
        ],
        "deposit": {"currency": "Gems"}
    })"),
                   shelf);
    ASSERT_EQ(shelf.offers.size(), 3u);
    EXPECT_EQ(shelf.offers[0]->prices[1].amount, -9000000000);
    auto& pack = dynamic_cast<Pack&>(*shelf.offers[1]);
    EXPECT_EQ(pack.note, "");
    // The keys come in the order x, w, so a sorted map would fail here.
    EXPECT_EQ(pack.items.begin()->first, "x");
    EXPECT_EQ(pack.Title(), "* T");
    EXPECT_EQ(shelf.deposit->currency, Currency::Gems);

    auto json = base::ToJson(base::TypeOf<Shelf>(), &shelf);
    EXPECT_EQ(json["offers"][1]["$type"], "Pack");
    // The shortest text that gives the same `float`; widened to `double` first, it would show more
    // digits.
    EXPECT_EQ(json["offers"][0]["_scale"].dump(), "0.1");
    Shelf again;
    base::FromJson(json, again);
    // A title written to the JSON would break this, since reading it back through `SetTitle` would
    // put a second "* " before it.
    EXPECT_EQ(base::ToJson(base::TypeOf<Shelf>(), &again), json);
}

TEST(Json, TellsWhatIsWrongAndWhere) {
    struct {
        const char *json, *error;
    } cases[] = {
        {R"({"offers": [{"prices": [{"amuont": 1}]}]})", "offers[0].prices[0]: shop::Price has no field 'amuont'"},
        {R"({"offers": [{"prices": [{"currency": "Shells"}]}]})",
         "offers[0].prices[0].currency: Currency has no 'Shells'"},
        {R"({"offers": [{"$type": "Price"}]})", "offers[0]: 'Price' is no shop::Offer"},
        {R"({"offers": [{"$type": "Pack", "opened": 3000000000}]})",
         "offers[0].opened: needs a smaller number, not 3000000000"},
        {R"({"offers": {}})", "offers: needs a list, not {}"},
        {R"({"offers": [{"IsFree": true}]})", "offers[0].IsFree: can only be read"},
        {R"({"deposit": ["Gems", 1, 2]})", "deposit: shop::Price has only 2 fields"},
    };
    // The reader collects its errors instead of throwing. Each case expects exactly one, with the
    // path to the faulty value before the message.
    for (auto& [json, error] : cases) {
        base::JsonReader reader;
        Shelf shelf;
        reader.Read(base::ParseJson(json), shelf);
        EXPECT_EQ(reader.Errors(), std::vector<std::string>{error});
    }
    try {
        base::ParseJson("{\n\"a\": 1,\n\"b\" 2}", "x.json");
        FAIL();
    } catch (const base::BadData& error) {
        EXPECT_EQ(std::string(error.what()).substr(0, 25), "x.json:3: not valid JSON:") << error.what();
    }
}

TEST(Describe, BindsByNameAndSignature) {
    Pack pack;
    pack.items["coin"] = 7;
    EXPECT_EQ(base::BindMethod<int(std::string)>(pack, "Open")("coin"), 7);
    EXPECT_EQ(base::BindMethod<int(int)>(pack, "Open")(2), 2);
    EXPECT_FALSE(base::BindMethod<bool(int)>(pack, "Open"));
    Openable& face = pack;
    // The call above left `opened` at 2, so 3 more make 5. Through the interface, the method still
    // works on the whole `Pack`.
    EXPECT_EQ(base::BindMethod<int(int)>(face, "Open")(3), 5);
    EXPECT_FALSE(base::BindMethod<int(std::string)>(face, "Open")) << "the interface does not describe it";

    const auto isFree = base::BindProperty<bool>(pack, "IsFree");
    EXPECT_TRUE(isFree());
    pack.prices.emplace_back();
    EXPECT_FALSE(isFree());
    EXPECT_FALSE(base::BindProperty<int>(pack, "IsFree"));
}

TEST(Describe, AMethodOfASecondBaseGetsItsOwnPartOfTheObject) {
    CountedOffer offer;
    // 40 + 2, which needs the pointer moved to the `Counter` part; with the address of the `Offer`
    // part, `Add` would change other memory.
    EXPECT_EQ(base::BindMethod<int(int)>(offer, "Add")(2), 42);
}

TEST(Json, WhatDoesNotFitLeavesTheValueAlone) {
    int8_t small = 5;
    EXPECT_THROW(base::FromJson(300, small), base::BadData);
    EXPECT_EQ(small, 5);
    base::OrderedMap<int, int> map;
    // "one" is no number and makes the call throw, but the entry with the key "2" is still read.
    EXPECT_THROW(base::FromJson({{"one", 1}, {"2", 2}}, map), base::BadData);
    EXPECT_EQ(map, (base::OrderedMap<int, int>{{2, 2}}));
    EXPECT_THROW(base::ParseJson("1e999"), base::BadData);
}

}  // namespace
