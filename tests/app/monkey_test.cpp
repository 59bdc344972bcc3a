#include "engine/ui/Keyboard.h"
#include "engine/ui/Label.h"
#include "level/MonkeyHand.h"
#include "support/game/Disk.h"
#include "support/game/Ledger.h"

namespace Zelk {

using engine::Application;

// Goes anywhere in the game with all that is open there, on a bad line, on a device whose battery falls out and whose
// date is wrong. Whatever he does, nothing is logged, his books add up, and he can find back home and into a level.
class MonkeyTest : public MonkeyHand, public testing::WithParamInterface<int> {
protected:
    MonkeyTest();
    ~MonkeyTest() override { launcher.reset(); }

    void DoSomething();
    bool FindHome();
    bool StartLevel();
    void ChangeDate(int hours);
    void Pass(int frames) override;
    void Tell();

    Ledger ledger;

private:
    void Note(std::string deed);
    void TapOn(const engine::Button& button);
    bool TapIfThere(std::string_view path);
    void TapSomethingNew();
    void Type();
    void HastenTheEnd();
    void Disturb();
    void Disconnect();
    void ChangeDate();
    void Close();
    void Kill();
    bool IsAtHome();

    std::deque<std::string> _deeds;    // the last ones
    std::map<std::string, int> _taps;  // by the button's path
};

// What the game rightly says of the world around it.
constexpr const char* rightComplaints[] = {
    // A reply is lost or cut.
    "BC Manager failed 900", "Network Error: ", "Json deserialization exception: not valid JSON",
    "the reply cannot be read", "[Validation] failed", "Request for inbox events of type",
    "Default target not found. Fetch data success: False", "Steal target uid is null or empty",
    "There is no connection", "Failed to fetch data for game event", "GetShortLinkAsync encountered an error",
    "Stealing failed", "Texture deserialization failure", "image for trivia",
    // The request before this one has got through, and only its reply was lost.
    "BC Manager failed 403",
    // The battery falls out while he signs in.
    "UserId Miss-match",
    // The date is set back.
    "Next life is scheduled for more than",
    // He taps the store, the journal or the team in the moment in which a window would open by itself.
    "something else pushed uncontrolled popups", "is interrupted with other modals"};

MonkeyTest::MonkeyTest() : MonkeyHand(GetParam()) {
    for (const char* complaint : rightComplaints) support::AllowError(complaint);
}

void MonkeyTest::Note(std::string deed) {
    constexpr size_t remembered = 30;
    _deeds.push_back(std::move(deed));
    if (_deeds.size() > remembered) _deeds.pop_front();
}

void MonkeyTest::Pass(int frames) {
    for (; frames > 0; frames--) {
        Step();
        if (Application::IsQuitting()) Close();
    }
}

// What he did last, and what he reads on the screen.
void MonkeyTest::Tell() {
    for (const std::string& deed : _deeds) fmt::print("  {}\n", deed);
    engine::Scene::Current().Visit([](engine::SceneObject& object) {
        const auto* label = object.IsActive() ? object.GetComponent<engine::Label>() : nullptr;
        if (label && !label->text.empty()) fmt::print("    {}: {}\n", object.Path(), label->text);
    });
}

// --- Fingers ---

void MonkeyTest::TapOn(const engine::Button& button) {
    const std::string path = button.Owner().Path();
    _taps[path]++;
    Note("tap " + path);
    TapAt(PlaceOf(button));
}

bool MonkeyTest::TapIfThere(std::string_view path) {
    for (const auto* button : Buttons(true)) {
        if (button->Owner().Path().ends_with(path)) return TapOn(*button), true;
    }
    return false;
}

// That is how he gets to see all of the game.
void MonkeyTest::TapSomethingNew() {
    auto buttons = Buttons(true);
    if (buttons.empty()) return;
    std::ranges::shuffle(buttons, std::minstd_rand(luck.Next()));
    TapOn(**std::ranges::min_element(buttons, {}, [this](auto* button) { return _taps[button->Owner().Path()]; }));
}

void MonkeyTest::Type() {
    static const std::vector<std::string> texts{
        "Mo", "Mossy Boots 7", "<b>{0}</b> %s ☺ 日本", "\n", std::string(300, 'm'), "a@b.org", "1"};
    const std::string text = OneOf(texts);
    Note("type " + text.substr(0, 20));
    engine::Keyboard::Type(text);
    if (luck.Chance(0.5f)) engine::Keyboard::Press(engine::Key::Enter);
}

// --- What else happens ---

void MonkeyTest::HastenTheEnd() {
    if (!IsAtRest()) return;
    Note("the level is nearly over");
    luck.Chance(0.6f) ? Game()->DebugCompleteGoals() : Game()->DebugSetMovesLeft(1);
}

void MonkeyTest::Disconnect() {
    if (!Network::IsOnline || Network::Faulty.dropsReply > 0 || Network::Latency > 0) {
        Note("online");
        return Network::Reset();
    }
    Network::Dice = base::Random(luck.Next());
    switch (luck.Range(0, 4)) {
    case 0:
        Network::IsOnline = false;
        break;
    case 1:
        Network::Latency = luck.Range(0.1f, 12.0f);
        break;
    default:
        Network::Faulty = {.dropsRequest = 0.2f, .dropsReply = 0.3f, .repeats = 0.2f, .cuts = 0.2f, .delays = 0.5f};
    }
    Note(Network::IsOnline ? "bad line" : "offline");
}

// By weeks, or a little back, as when the player sets the clock.
void MonkeyTest::ChangeDate() {
    ChangeDate(luck.Chance(0.2f) ? -luck.Range(1, 3) : luck.Range(1, luck.Chance(0.3f) ? 400 : 40));
}

void MonkeyTest::ChangeDate(int hours) {
    Note(fmt::format("{} hours later", hours));
    base::Clock::Simulate(base::Clock::Now() + std::chrono::hours(hours));
}

// And opens it again.
void MonkeyTest::Close() {
    Note("close");
    Application::Begin();
    Launch();
}

// The process dies: only what lies on the disk in this moment is there afterwards.
void MonkeyTest::Kill() {
    Note("kill");
    const Disk disk = ReadDisk(folder);
    ledger.Killed();
    launcher.reset();
    WriteDisk(folder, disk);
    if (luck.Chance(0.3f)) ChangeDate();
    Launch();
}

void MonkeyTest::Disturb() {
    switch (luck.Range(0, 12)) {
    case 0:
        return Note("restart"), launcher->Game().Restart();
    case 1:
        return Close();
    case 2:
    case 3:
        return Kill();
    case 4:
        return Application::LowMemory.Guarded();
    case 5:
    case 6:
    case 7:
        Application::Paused.Guarded(true);
        ChangeDate();
        return Application::Paused.Guarded(false);
    case 8:
        Application::Paused.Guarded(true);
        return Application::Paused.Guarded(false);
    case 9:
        return TurnOrResize();
    default:
        Disconnect();
    }
}

void MonkeyTest::DoSomething() {
    if (!IsRunning()) return luck.Chance(0.02f) ? Kill() : TapAt(Anywhere());
    const int what = luck.Range(0, 100);
    if (engine::Keyboard::Focused() && what < 30) return Type();
    if (IsAtRest() && what < 50) return what < 10 ? HastenTheEnd() : SwipeSomeMatch();
    if (what < 45) return TapSomethingNew();
    if (what < 55) return TapSomeButton();
    if (what < 59) return TapTwoButtonsAtOnce();
    if (what < 62) return TapAt(Anywhere());
    if (what < 67) return SwipeAnywhere();
    if (what < 70 && Game()) return SwipeSomeMatch();
    if (what < 75) return Note("back"), Application::BackPressed.Guarded();
    if (what < 78) return Disturb();
    Pass(luck.Range(10, 90));
}

// --- The way home ---

bool MonkeyTest::IsAtHome() {
    return IsRunning() && IsOnMap() && !Service<IModalsManager>()->IsShowingAModal(true) && IsShown("Menu");
}

// By the back key, and by the buttons that it does not press.
bool MonkeyTest::FindHome() {
    constexpr const char* ways[] = {"/Quit", "/Leave", "/Go/Next", "/Skip", "/Bar/Back", "/Bar/Home"};
    for (int tries = 0; tries < 150; tries++) {
        Pass(40);
        if (!IsRunning() || Screens().IsTransitionInProgress()) continue;
        if (IsAtHome()) {
            Pass(100);  // something may still open by itself
            if (IsAtHome()) return true;
        }
        if (tries % 4 == 3) {
            TapSomethingNew();
        } else if (std::ranges::none_of(ways, [this](const char* way) { return TapIfThere(way); })) {
            Application::BackPressed.Guarded();
        }
    }
    return false;
}

// Who has won all of the road goes on in the lounge. An event may have something to say first.
bool MonkeyTest::StartLevel() {
    constexpr const char* ways[] = {"/Content/Play",
                                    "/Level/Play",
                                    "/Round/Play",
                                    "/Flow/Round",
                                    "/Episode/Lounge",
                                    "/EventIntroModal/Panel/Content/Go",
                                    "/NoConnectionModal/Panel/Content/Ok"};
    for (int tries = 0; tries < 60; tries++) {
        if (IsOpen()) return true;
        const bool goesOn = std::ranges::any_of(ways, [this](const char* way) { return TapIfThere(way); });
        if (!goesOn && tries % 4 == 3) Application::BackPressed.Guarded();
        Pass(60);
    }
    return false;
}

TEST_P(MonkeyTest, BreaksNothing) {
    constexpr int levels[] = {1, 10, 25, 45, 72, 81};
    const int level = levels[GetParam() % std::size(levels)];
    base::Clock::Simulate(base::Clock::Now() + std::chrono::hours(luck.Range(0, 365 * 24)));
    unasked->stories = !luck.Chance(0.5f);
    unasked->popups = !luck.Chance(0.3f);
    unasked->foldsIcons = !luck.Chance(0.5f);
    StartFrom(level, GetParam());
    SetCoins(luck.Chance(0.3f) ? 0 : 20000);
    ledger.TakeAsGiven();
    for (int left = 400; left > 0 && !HasFailure(); left--) {
        DoSomething();
        Pass(luck.Range(0, 12));
        if (IsAtRest()) {
            EXPECT_EQ(Game()->Player().ShownGrid().FirstDifference(Board()), "");
        }
    }
    Network::Reset();
    engine::Screen::SetPixels({270, 480});
    EXPECT_TRUE(FindHome()) << "he is lost";
    if (Lives() == 0) Play("lives 3");
    ledger.TakeAsGiven();
    // A purchase may have brought him a free spin instead. Who sets the date back may have done with this week's
    // lounge.
    EXPECT_TRUE(StartLevel() || (FindHome() && StartLevel()) || (ChangeDate(7 * 24), StartLevel()))
        << "he finds no level";
    Pass(60 * 40);  // what the store has taken money for comes after a lost reply, too
    EXPECT_THAT(ledger.UnpaidOrders(), testing::IsEmpty());
    if (HasFailure()) Tell();
}

INSTANTIATE_TEST_SUITE_P(Seeds, MonkeyTest, testing::Range(0, std::getenv("MOSSGATE_LONG") ? 500 : 6));

}  // namespace Zelk
