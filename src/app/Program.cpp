/*
 * Turns the words of the command line into options and carries out what they ask for: a printed
 * answer, a check of the content, a scripted run or the open game. Read fills ProgramOptions, but
 * hands server, data folder and link straight to the classes that use them, so it must finish
 * before Run starts. Run first deals with what needs no window, then opens the assets, makes the
 * App and puts the Launcher's game or a single view into it. Errors rise as exceptions to
 * RunProgram, which turns them into a message and an exit code.
 */
#include "app/Program.h"

#include "app/Launcher.h"
#include "app/StartupChain.h"
#include "backend/transport/Transport.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "base/Log.h"
#include "base/Workers.h"
#include "config/ShippedTables.h"
#include "config/rules/ConfigChecker.h"
#include "engine/app/App.h"
#include "engine/app/Application.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/ContentCheck.h"
#include "engine/assets/Folders.h"
#include "engine/assets/LatePictures.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "logic/check/GameCheck.h"

#include <fmt/core.h>
#include <sys/stat.h>

#include <cstdio>
#include <optional>
#include <thread>

namespace Zelk {

namespace {

constexpr const char* help =
    "mossgate                            plays the game\n"
    "  vantormossgate://gift?uid=NAME    and opens that link\n"
    "  --shot NAME FILE.png              draws a view, or the game itself: --shot game FILE.png\n"
    "  --do \"wait 1; tap Play; wait 1\"   plays these steps first (see src/engine/app/PlayScript.h)\n"
    "  --live                            plays them in real time, while other threads go their own way\n"
    "  --size 1080x1920                  of the window or picture, in pixels\n"
    "  --check                           reads every view, motion and expression and tells what is wrong\n"
    "  --uses NAME                       lists the rows of tables that name an asset\n"
    "  --chain                           lists the steps of the start and all services\n"
    "  --server 127.0.0.1:8420           plays against that server (tools/server), not the one inside the game\n"
    "  --data FOLDER                     what the content compiler made\n";

// An empty string or a zero means that the option was not given; Run chooses its defaults by that.
struct ProgramOptions {
    std::string view, picture, steps, usesOf;
    int width = 0, height = 0;
    bool isLive = false, checks = false, tellsChain = false, asksForHelp = false;
};

ProgramOptions Read(int count, char** words) {
    ProgramOptions options;
    int at = 1;
    auto next = [&]() -> std::string {
        // Names the last word given, as that is where the words ran out: "--shot game" without a
        // file says "game needs more".
        if (at >= count) throw base::BadData(std::string(words[count - 1]) + " needs more\n" + help);
        return words[at++];
    };
    while (at < count) {
        std::string word = next();
        if (word == "--shot") {
            options.view = next();
            options.picture = next();
        } else if (word == "--do") {
            options.steps = next();
        } else if (word == "--live") {
            options.isLive = true;
        } else if (word == "--size") {
            std::string size = next();
            // Both numbers must be read and lie between 1 and 8192. "1080" alone fills just one of
            // them and is refused.
            if (std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height) != 2 || options.width < 1 ||
                options.height < 1 || options.width > 8192 || options.height > 8192) {
                throw base::BadData("--size needs something like 1080x1920, not " + size);
            }
        } else if (word == "--check") {
            options.checks = true;
        } else if (word == "--uses") {
            options.usesOf = next();
        } else if (word == "--chain") {
            options.tellsChain = true;
        } else if (word == "--help") {
            options.asksForHelp = true;
        } else if (word == "--server") {
            Transport::ServerAddress = next();
        } else if (word == "--data") {
            engine::Folders::SetData(next());
        } else if (word.find("://") != word.npos) {
            engine::Application::LaunchLink = word;
        } else {
            throw base::BadData("unknown option " + word + "\n" + help);
        }
    }
    return options;
}

// A view on its own: on a canvas, unless it brings one.
void Show(const std::string& name) {
    using namespace engine;
    if (!Assets::Has<Template>(name)) throw base::BadData("there is no view '" + name + "'");
    auto& eye = SceneObject::Create("Camera").AddComponent<Camera>();
    eye.background = Color::Parse("#46548f");
    Bundles::ReadInPlace();
    auto view = Assets::LoadAtOnce<Template>(name);
    if (view->Model().GetComponent<Canvas>()) {
        view->Instantiate();
    } else {
        view->Instantiate(&SceneObject::Create("Canvas").AddComponent<Canvas>().Owner());
    }
}

auto ShippedTables() { return ReadShippedTables(engine::Folders::Data() / "Configs"); }

void TellUses(const std::string& name) {
    std::string uses;
    // The call fills uses before the choice reads it, so the text printed is the finished list.
    fmt::print("{}", ConfigChecker::ContainsString(*ShippedTables(), name, uses) ? uses : "No row names it.\n");
}

void CheckContent() {
    auto check = engine::ContentCheck::Run();
    // The mistakes of both checks go into one list, so that a single run reports them together.
    std::ranges::move(GameCheck::Run(*ShippedTables()), std::back_inserter(check.mistakes));
    // Placeholders are only mentioned and do not make the check fail. They are printed first
    // because the next line may throw.
    for (const auto& placeholder : check.placeholders) fmt::print("Still a placeholder: {}\n", placeholder);
    base::ThrowIfAny(check.mistakes);
}

// As a display would. The steps of a script do not wait by themselves.
void WaitForNextFrame() {
    using namespace std::chrono;
    // Starts at the clock's epoch, which has passed, so the first call does not wait.
    static steady_clock::time_point next;
    std::this_thread::sleep_until(next);
    // About 60 frames a second. Counted from now and not from the last deadline, so a frame that
    // took 40 ms is not made up for by shorter ones after it.
    next = steady_clock::now() + microseconds(16'667);
}

void PlayByScript(engine::App& app, const ProgramOptions& options) {
    if (options.isLive) {
        engine::LatePictures::AreAllowed = true;
        base::Frame::CleanUp.Add(&app, WaitForNextFrame);
    }
    app.Step(0);
    engine::PlayScript::Run(app, options.steps);
    // With --do alone the steps are played and no picture is written.
    if (!options.picture.empty()) app.Shot().SavePng(options.picture);
}

// The first question that applies is answered and ends the run: help goes before the chain, the
// chain before the uses, and these before the check. Only the check needs the assets opened.
void Run(BuildFlags flags, const ProgramOptions& options) {
    if (options.asksForHelp) return fmt::print("{}", help);
    CheckRegistrations();
    if (options.tellsChain) return fmt::print("{}", DescribeStartup(flags));
    if (!options.usesOf.empty()) return TellUses(options.usesOf);
    const bool isScripted = !options.picture.empty() || !options.steps.empty();
    // "--do" alone runs on the simulated clock, "--do" with "--live" on the real one. "--live"
    // without steps or picture changes nothing here.
    const bool simulated = isScripted && !options.isLive;
    if (isScripted) {
        // The last argument, 0, keeps a value that the environment already has, so a scripted run
        // can still be given another video driver from outside.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0);  // SIGTERM ends it; nobody reads the window's events
    }
    // Begins at the same fixed day in each simulated run, so that what depends on the date comes
    // out alike. It is set before the assets, the App and the game exist.
    if (simulated) base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    engine::Assets::Open(engine::Folders::Data());
    if (options.checks) return CheckContent();
    // Steps without a view are played in the game, since the view is empty then.
    const bool plays = options.view.empty() || options.view == "game";
    // Two games on one save would overwrite each other's progress.
    if (plays && !engine::Folders::Lock()) throw base::Unavailable("Mossgate is already running.");
    // A size that was given wins. Otherwise a scripted run gets 1080x1920 and a window 540x960.
    // Read lets no zero through, so zero can stand for "not given".
    int width = options.width ? options.width : isScripted ? 1080 : 540;
    int height = options.height ? options.height : isScripted ? 1920 : 960;
    engine::App app({width, height, !isScripted && !options.width, simulated});
    // Declared after app and therefore destroyed before it, so the game never outlives the App it
    // runs in. Stays empty when a single view is shown.
    std::optional<Launcher> game;
    if (plays) {
        auto unasked = std::make_shared<Unasked>();
        unasked->lessons = !isScripted;
        game.emplace(flags, unasked);
    } else {
        Show(options.view);
    }
    if (isScripted) {
        PlayByScript(app, options);
    } else {
        app.Run();
    }
    // Comes after a script as well as after the window's own loop, but not when an exception has
    // ended either of them.
    if (game) game->SendLastSave(app);
}

}  // namespace

int RunProgram(BuildFlags flags, int count, char** words) {
    // Set before anything else, because it holds only for files created afterwards. A file asked
    // for with mode 0666 gets 0600.
    umask(077);  // whoever can read what it writes can sign in as the player
    int result = 0;
    try {
        // The words are read inside the try, so a wrong option ends in the handlers below like any
        // other error.
        Run(flags, Read(count, words));
    } catch (const base::BadCall& error) {
        fmt::print(stderr, "{}\n{}", error.what(), error.Where().Text());
        result = 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        result = 1;
    }
    // Reached after success and after a caught error. By now the game and the App, which live
    // inside Run, are destroyed.
    base::EndWorkers();
    return result;
}

}  // namespace Zelk
