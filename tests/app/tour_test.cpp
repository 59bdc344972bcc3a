// The tour of tools/tour without its pictures: a player's taps lead to every screen and window.
#include "player/Journey.h"
#include "support/game/Playing.h"
#include "ui/modals/ModalsController.h"
#include "ui/screens/ScreensController.h"

#include <fstream>
#include <sstream>

namespace Zelk {

namespace {

// One line of tools/tour.stops, which explains them.
struct TourStop {
    std::string type, view, start, steps;

    bool IsNeverOpened() const { return start == "never"; }
    friend void PrintTo(const TourStop& stop, std::ostream* out) { *out << stop.type; }
};

// Reads a type, a start and the steps from each line, which may have no steps. Empty lines and
// those that begin with # are skipped.
std::vector<TourStop> ReadStops() {
    std::ifstream file("tools/tour.stops");
    std::vector<TourStop> stops;
    for (std::string line; std::getline(file, line);) {
        if (line.empty() || line[0] == '#') continue;
        std::istringstream words(line);
        TourStop stop;
        words >> stop.type >> stop.start;
        std::getline(words, stop.steps);
        // "Gift:Parcel" gives the type Gift and the view Parcel. Without a colon, "Gift" waits for
        // GiftModal, while "GiftModal" and "GiftScreen" are views already.
        if (const size_t colon = stop.type.find(':'); colon != std::string::npos) {
            stop.view = stop.type.substr(colon + 1);
            stop.type.resize(colon);
        } else {
            const bool isView = stop.type.ends_with("Modal") || stop.type.ends_with("Screen");
            stop.view = stop.type + (isView ? "" : "Modal");
        }
        stops.push_back(stop);
    }
    return stops;
}

class Tour : public Playing, public testing::WithParamInterface<TourStop> {
protected:
    Tour() {
        engine::Assets::Open(engine::Folders::Data());  // what is a download for players is one here
        unasked->stories = unasked->foldsIcons = true;
    }
};

TEST_P(Tour, Reaches) {
    const TourStop& stop = GetParam();
    // "31@2026-12-24" means level 31 on that day: stoi stops at the @, and the date is set before
    // the game starts.
    const size_t at = stop.start.find('@');
    Play("date " + (at == std::string::npos ? "2026-05-01" : stop.start.substr(at + 1)));
    StartFrom(std::stoi(stop.start));
    Play("wait 2;" + stop.steps + "; until " + stop.view + "; wait 2; until " + stop.view + " 1");
}

// The stops marked "never" have to go, since stoi would throw on that word.
std::vector<TourStop> OpenStops() {
    std::vector<TourStop> stops = ReadStops();
    std::erase_if(stops, std::mem_fn(&TourStop::IsNeverOpened));
    return stops;
}
// The type becomes the test's name, so it must be unique and hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Stops, Tour, testing::ValuesIn(OpenStops()), [](const auto& stop) { return stop.param.type; });

// Compares both ways: each registered window or screen takes its line out of the set, and what is
// left over at the end names nothing that exists. Lines with "never" count here too.
TEST(TourStops, KnowEveryScreenAndWindowOfPlayers) {
    std::set<std::string> known;
    for (const TourStop& stop : ReadStops()) EXPECT_TRUE(known.insert(stop.type).second) << stop.type << " twice";
    const auto expectKnown = [&](const std::string& type) {
        EXPECT_TRUE(known.erase(type) || type == "DebugScreen") << type << " lacks a line";
    };
    for (const auto& modal : base::Registry<ModalMaker>::All()) expectKnown(modal.key);
    for (const auto& screen : base::Registry<ScreenMaker>::All()) expectKnown(screen.key);
    EXPECT_THAT(known, testing::IsEmpty());
}

}  // namespace

}  // namespace Zelk
