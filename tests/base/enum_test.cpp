/*
 * Checks that enums declared through macros know their names, can be parsed from text and combine
 * as flags. The cases cover negative and skipped values, an alias, 64-bit flags and an enum inside
 * a class.
 */
#include "base/Enum.h"

#include <gtest/gtest.h>

namespace {

ENUM(Fruit, None = -1, Apple, Pear = 5, Plum, Last = Plum)
ENUM_OF(uint64_t, Layer, Ice = 1ull << 40, Sand = 0x2, Both = Ice | Sand)
FLAGS(Layer)

struct Basket {
    CLASS_ENUM(Size, Small, Large)
    Size size = Size::Large;
};

TEST(Enum, KnowsItsNames) {
    EXPECT_EQ(base::NameOf(Fruit::None), "None");
    EXPECT_EQ(base::NameOf(Fruit::Plum), "Plum");  // not the later alias
    EXPECT_EQ(base::NameOf(Fruit(3)), "");
    EXPECT_EQ(base::ToText(Fruit(3)), "3");
    EXPECT_EQ(base::Parse<Fruit>("Pear"), Fruit::Pear);
    EXPECT_EQ(base::Parse<Fruit>("pear"), std::nullopt);
    EXPECT_EQ(base::NameOf(Layer::Both), "Both");
    EXPECT_EQ(base::NameOf(Layer::Ice), "Ice");
    EXPECT_EQ(base::NameOf(Basket().size), "Large");
    // Five names, though `Last` and `Plum` share the value 6.
    EXPECT_EQ(base::ValuesOf<Fruit>().size(), 5u);
}

TEST(Enum, FlagsCombine) {
    EXPECT_EQ(Layer::Ice | Layer::Sand, Layer::Both);
    EXPECT_TRUE(Has(Layer::Both, Layer::Ice));
    // `Has` needs all the given bits, `HasAny` just one of them.
    EXPECT_FALSE(Has(Layer::Ice, Layer::Both));
    EXPECT_TRUE(HasAny(Layer::Ice, Layer::Both));
}

}  // namespace
