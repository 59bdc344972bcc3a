/*
 * Checks how link text becomes a DeepLinkData: what decides its type, what makes it None, and how
 * query values read back.
 */
#include "logic/links/DeepLinkFactory.h"
#include "support/ExpectedErrors.h"

#include <gtest/gtest.h>

namespace Zelk {

TEST(LinkFormat, TheHostNamesTheTypeOrElseTheQueryDoes) {
    // The host counts in any letter case and beats the query; within the query link_type beats
    // feature whatever their order, but an unknown link_type such as x leaves the choice to
    // feature.
    const std::pair<std::string, DeepLinkType> cases[] = {
        {"vantormossgate://GiFt", DeepLinkType::GenericGift},
        {"vantormossgate://modal/?link_type=promo&feature=gift", DeepLinkType::Modal},
        {"https://a.example/gift?feature=gift&link_type=promo", DeepLinkType::Promo},
        {"https://a.example?link_type=x&feature=poishare#top", DeepLinkType::PoiShare},
        {"vantormossgate://?", DeepLinkType::None},
        {"gift?feature=gift", DeepLinkType::None},
        {"vantormossgate://gift?uid=%FF", DeepLinkType::None},
        {"vantormossgate://gift?uid=a%00", DeepLinkType::None},
        {"vantormossgate://gift?uid=" + std::string(3000, 'a'), DeepLinkType::None}};
    // The result is dereferenced at once, so even a None link must give an object; the empty
    // string gives none.
    for (const auto& [url, type] : cases) EXPECT_EQ(DeepLinkFactory::GenerateFromUrl(url)->Type, type) << url;
    EXPECT_FALSE(DeepLinkFactory::GenerateFromUrl(""));
}

TEST(LinkFormat, ValuesAreDecodedAndTheFirstOfTwoCounts) {
    support::ExpectError("Argument uid exists multiple times");
    const DeepLinkData link = DeepLinkFactory::GenerateFromAction("gift", "uid=a%20b+c&uid=d");
    EXPECT_EQ(link.Param("uid"), "a b+c");
    // ToString keeps the query as it came, escapes and second uid included.
    EXPECT_EQ(link.ToString(), "GenericGift, vantormossgate://gift?uid=a%20b+c&uid=d");
}

}  // namespace Zelk
