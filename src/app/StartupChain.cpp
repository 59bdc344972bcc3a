/*
 * Keeps the start as one list of steps, from which the commands, the printed description and the
 * check of registrations are all made. StartupChain only builds data; the work begins once
 * MakeCommand has turned a step into a command and that command runs. A step either names a method
 * of AppController, is filled by a feature through the registry of StartStep, or does nothing
 * because the work is done elsewhere. The order of the list is the order of the start.
 */
#include "app/StartupChain.h"

#include "app/AppController.h"
#include "app/ServiceSlots.h"
#include "core/commands/CommandsBatch.h"
#include "core/commands/CommandsSequence.h"
#include "core/commands/CustomActionCommand.h"
#include "core/context/GameHooks.h"

namespace Zelk {

namespace {

using Kind = StartupStep::Kind;
using Steps = std::vector<StartupStep>;

constexpr float noLimit = CustomActionCommand::NoLimit;

// The name is also the key under which MakeCommand looks up the feature's StartStep, so it has to
// change in both places at once, or CheckRegistrations throws.
StartupStep Registered(const char* name, float limit = 20) {
    return {.name = name, .limit = limit, .kind = Kind::Registered};
}
// Has no `run` and is not Registered, so MakeCommand gives it an empty action. It keeps its place
// and its name in the description.
StartupStep Elsewhere(const char* name, const char* by) { return {.name = name, .elsewhere = by}; }
StartupStep Batch(Steps members) { return {.name = "Batch", .kind = Kind::Batch, .members = std::move(members)}; }
// `kind` has to be one of the two sequence kinds. For groups the limit stays unused: MakeCommand
// passes it on for steps without members only.
StartupStep Sequence(Kind kind, Steps members) {
    return {.name = "Sequence", .kind = kind, .members = std::move(members)};
}

// Goes down into groups as well, since many registered steps are members of a batch. The groups
// themselves add no name.
std::vector<std::string> RegisteredNames(const Steps& steps) {
    std::vector<std::string> names;
    for (const auto& step : steps) {
        if (step.kind == Kind::Registered) names.push_back(step.name);
        std::ranges::copy(RegisteredNames(step.members), std::back_inserter(names));
    }
    return names;
}

// Only the outermost steps are numbered. Members get six blanks, the width of a number with its
// gap, and four more for each level: "   3  Batch" is followed by its members behind ten blanks.
void Describe(const Steps& steps, const std::string& indent, std::string& text) {
    int number = 0;
    for (const auto& step : steps) {
        text += indent.empty() ? fmt::format("{:4}  ", ++number) : "      " + indent;
        text += step.name + (step.elsewhere.empty() ? "" : ": " + step.elsewhere) + "\n";
        Describe(step.members, indent + "    ", text);
    }
}

}  // namespace

Steps StartupChain(BuildFlags flags) {
    using App = AppController;
    Steps chain{
        Registered("VantorInitializerCommand", noLimit),
        Registered("RaveInitializerCommand"),
        Batch({Registered("CrashlyticsInitializerCommand"), {"LoadVitalConfigsCommand", &App::LoadVitalConfigs}}),
        Batch({Registered("InitialAssetBundleCommand"), {"LoadPriorityManagersCommand", &App::LoadPriorityManagers}}),
        Batch({Elsewhere("RegisterModalsCommand", "MODAL, beside the code of each"),
               Elsewhere("RegisterScreensCommand", "SCREEN, beside the code of each")}),
        {"LoadPriorityResourcesCommand", &App::LoadPriorityResources},
        {"ShowLoadingScreenCommand", &App::ShowLoadingScreen},
        Registered("PolicyConsentCommand", noLimit),
        Elsewhere("AttConsentCommand", "no platform of ours asks for it"),
        Registered("RegisterAnalyticsCommand"),
        {"BootstrapCommand", &App::Bootstrap},
        Registered("SetupRpcCommand"),
        {"StartConfigLoaderCommand", &App::StartConfigLoader},
        {"SetupUserRelatedCommand", &App::SetupUserRelated},
        {"StartupManagersCommand", &App::AddStartupManagers},
    };
    // The flags put steps in the middle, which moves the numbers of those behind:
    // InitialManagersCommand is step 16, and 17 with ZelkLog.
    if (flags.ZelkLog) chain.push_back(Registered("LoadDebugConsoleCommand"));
    chain.push_back({"InitialManagersCommand", &App::AddInitialManagers, noLimit});
    if (flags.ZelkDebug) chain.push_back(Elsewhere("LoadDebugManagersCommand", "they are services like all others"));
    // The sequence runs beside the wait for the config, not after it, so RegisterGlobalContext
    // cannot count on a loaded config. Steps that need one belong behind this batch.
    const Steps rest{
        Batch({{"WaitForConfigWillBeLoaded", &App::WaitForConfig, noLimit},
               Sequence(Kind::SequenceToTheEnd, {Elsewhere("LoadStartupPrefabsCommand", "FirebaseManager"),
                                                 Elsewhere("RegisterNotificationsCommand", "PushRouting"),
                                                 {"RegisterGlobalContextCommand", &App::RegisterGlobalContext}})}),
        Registered("MergeBundleConfigsCommand"),
        {"ExecuteOnConfigLoadedCommand", &App::TellConfigLoaded},
        Batch({Sequence(Kind::Sequence, {{"LoadGenericResourcesCommand", &App::LoadGenericResources, noLimit},
                                         {"AudioSetupCommand", &App::SetupAudio}}),
               Registered("InitThemeManagerCommand"), Registered("BundleCleanupCommand"),
               Registered("GameUpdateValidatorCommand", noLimit)}),
        Registered("PostLandingScreenCommand"),
        {"CustomActionCommand", &App::OnLoadingCommandsCompleted},
        {"WaitingForChangeScreenCommand", &App::WaitForFirstScreen, 120},
    };
    chain.insert(chain.end(), rest.begin(), rest.end());
    return chain;
}

std::shared_ptr<CommandBase> StartupStep::MakeCommand(AppController& app) const {
    if (members.empty()) {
        CustomActionCommand::Action action;
        // The action copies `run` instead of holding `this`, because the StartupStep may be gone
        // by the time the command runs.
        if (run) action = [app = base::Ref(&app), run = run] { return (*app.*run)(); };
        // If no feature has filled the step, the action stays empty and the command is made all
        // the same. Finding such gaps is left to CheckRegistrations.
        if (const auto* step = kind == Kind::Registered ? base::Registry<StartStep>::Find(name) : nullptr) {
            action = [app = base::Ref(&app), step] { return step->run(app->GameContext()); };
        }
        return std::make_shared<CustomActionCommand>(name, std::move(action), limit);
    }
    std::shared_ptr<CompositeCommand> group;
    if (kind == Kind::Batch) {
        group = std::make_shared<CommandsBatch>();
    } else {
        group = std::make_shared<CommandsSequence>(kind == Kind::SequenceToTheEnd);
    }
    for (const auto& member : members) group->AddCommand(member.MakeCommand(app));
    return group;
}

std::string DescribeStartup(BuildFlags flags) {
    std::string text = "The start, step by step:\n\n";
    Describe(StartupChain(flags), "", text);
    return text + DescribeServices() + DescribeGameHooks();
}

void CheckRegistrations() {
    base::CheckRegistries();
    CheckServiceSlots();
    // The two checks use different chains on purpose. With both flags on, a feature may fill
    // LoadDebugConsoleCommand in any build; without flags, nobody has to.
    const auto known = RegisteredNames(StartupChain({.ZelkLog = true, .ZelkDebug = true}));
    for (const auto& step : base::Registry<StartStep>::All()) {
        if (std::ranges::count(known, step.key) == 0)
            throw base::BadCall("the start has no step " + step.key + " to fill");
    }
    for (const auto& name : RegisteredNames(StartupChain({}))) {
        if (!base::Registry<StartStep>::Find(name)) throw base::BadCall("nobody fills the step " + name);
    }
}

}  // namespace Zelk
