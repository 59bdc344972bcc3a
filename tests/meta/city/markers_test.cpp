/*
 * Checks which levels of a city come onto the map together and how the lines between them are cut
 * into pieces and dashes. Introduced writes a city as a string of letters, runs LevelIntroduction
 * on it and turns the result back into letters, so a case reads as before and after.
 */
#include "meta/city/markers/LevelIntroduction.h"
#include "meta/city/markers/LevelLinkInstantiator.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

// One letter a level: "." unseen, "l" locked, "a" available, "p" passed. A capital is a monument's, and one that waits
// to land comes back as "*".
std::string Introduced(const std::string& city, LevelIntroduction& introduction) {
    Location::LevelStates levels;
    for (const char letter : city) {
        auto& level = *levels.emplace_back(std::make_shared<PBGame::LevelState>());
        const int kind = std::tolower(letter);
        // Any letter but "." and "l" becomes available; a passed level differs from an available
        // one by its stage alone.
        level.Type = int(kind == '.'   ? LevelStateType::Invisible
                         : kind == 'l' ? LevelStateType::Lock
                                       : LevelStateType::AvailableToPlay);
        level.Stage = kind == 'p';
        level.POIType = std::isupper(letter);
    }
    introduction = LevelIntroduction::Apply(levels, [](const auto& level) { return level.POIType != 0; });
    std::string after = city;
    for (size_t i = 0; i < city.size(); i++) {
        if (city[i] == '.' && levels[i]->Type == int(LevelStateType::Lock)) after[i] = 'l';
        // Comes after the check for locked, so a level that is both newly locked and waiting to
        // land reads as "*".
        if (levels[i]->BuildingWaiting == 2) after[i] = '*';
    }
    return after;
}

}  // namespace

TEST(CityMarkers, ComeOntoTheMapGroupByGroup) {
    // A group reaches up to and including the next monument. In "ppPa.L..L" the monument is passed
    // and the group behind it untouched, so all three of its levels land. In "pPpa.L..L" that
    // group is already begun, so the unseen level just becomes locked.
    const struct {
        std::string before, after;
        bool introduces, leadsOn;
    } cases[] = {
        {"a..L..L", "a**L..L", true, false},
        {"ppaL..L", "ppaL..L", false, false},
        {"ppPa.L..L", "ppP***..L", false, true},
        {"ppPalL..L", "ppPalL..L", false, false},
        {"pPpa.L..L", "pPpalL..L", false, false},
        {"pPpPa..", "pPpP***", false, true},
        {"a..", "a**", true, false},
        {"", "", false, false},
    };
    for (const auto& city : cases) {
        LevelIntroduction introduction;
        EXPECT_EQ(Introduced(city.before, introduction), city.after);
        EXPECT_EQ(introduction.IsWaitingForLocationIntroduce, city.introduces) << city.before;
        EXPECT_EQ(introduction.IsWaitingForNextDestinationFlow, city.leadsOn) << city.before;
    }
}

TEST(CityMarkers, LinesHaveRoundCornersAndEvenDashes) {
    using LevelLinkInstantiator::PiecesOf, LevelLinkInstantiator::Points, LevelLinkInstantiator::Subdivided;
    // The corner is cut 100 before and after its point. The bend between the straight pieces has
    // four points, with the corner itself twice in the middle.
    EXPECT_THAT(PiecesOf({{0, 0}, {300, 0}, {300, 200}}),
                testing::ElementsAre(Points{{0, 0}, {200, 0}}, Points{{200, 0}, {300, 0}, {300, 0}, {300, 100}},
                                     Points{{300, 100}, {300, 200}}));
    // A first leg without length leaves just the bend, which takes up the whole 100 of the second
    // leg.
    EXPECT_THAT(PiecesOf({{0, 0}, {0, 0}, {0, 100}}), testing::ElementsAre(Points{{0, 0}, {0, 0}, {0, 0}, {0, 100}}));
    // Steps of 27 do not fit evenly into 100, so the line gets four equal ones of 25.
    EXPECT_EQ(Subdivided({{0, 0}, {100, 0}}, 27), (Points{{0, 0}, {25, 0}, {50, 0}, {75, 0}, {100, 0}}));
    // Neither a line without length nor a step of zero may break the division; three points still
    // come out.
    EXPECT_EQ(Subdivided({{5, 5}, {5, 5}}, 0).size(), 3u);
}

}  // namespace Zelk
