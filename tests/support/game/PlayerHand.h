#pragma once

#include "app/Launcher.h"
#include "engine/ui/Button.h"

#include <deque>
#include <map>
#include <set>

namespace engine {
class App;
}

namespace Zelk {

class EpisodeScreenController;

// The eyes and the finger of somebody who plays. He sees only what a finger would meet, and does what the screen
// offers: first what the tutorial asks for, then the green button, then the way out. He pays only for what he is told
// to.
class PlayerHand {
public:
    PlayerHand(engine::App& app, const std::optional<Launcher>& launcher) : _app(app), _launcher(launcher) {}

    // In front of everything at its own middle, and reacting.
    static bool IsInReach(const engine::Button& button);
    engine::Button* Find(const std::function<bool(engine::Button&)>& test) const;  // the last one
    engine::Button* Find(std::string_view endOfPath) const;
    bool Tap(engine::Button* button);
    bool Tap(std::string_view endOfPath) { return Tap(Find(endOfPath)); }

    bool IsAtRest() const;  // no start, no curtain
    bool IsAtHome() const;  // on the home screen, with nothing open
    bool IsAsked() const;   // by the tutorial

    // Does the next thing. False if nothing is offered just now: then he is on a map, with nothing open.
    bool GoOn();
    // Goes on until nothing more comes and he is home again. False if he finds no way.
    bool GoHome();

    // How many more levels he wants to win, on the road and on other maps; he starts none after that.
    int levelsToWin = 0, roundsToWin = 0;
    // How many levels he loses before he wins again, and how often he still takes a green button that costs something.
    int levelsToLose = 0, thingsToBuy = 0;
    int levelsWon = 0, obeyed = 0;
    std::set<std::string> seen;  // the windows and screens that he has been to
    // Builds the scenes with his stars, as soon as he has some.
    bool builds = true;
    // What he did last, for whoever reads why he is stuck.
    std::string Story() const;

private:
    void Wait(double seconds);
    void TapAt(engine::Vec2 place);
    void Did(std::string what);
    bool Play(const std::string& steps);
    bool GoOnInLevel();
    bool Build();
    EpisodeScreenController* Home() const;
    bool IsNext(engine::Button& button);
    bool IsChoice(engine::Button& button);
    int& Wanted();
    IContext& Services() const { return _launcher->Game().WidestContext(); }

    engine::App& _app;
    const std::optional<Launcher>& _launcher;
    std::map<std::string, int> _taps;  // since the last win, or since he set out from home
    int _starsThatBuyNothing = 0;
    std::deque<std::string> _story;
};

}  // namespace Zelk
