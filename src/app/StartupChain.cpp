#include "app/StartupChain.h"

#include "app/AppController.h"
#include "app/Services.h"
#include "core/CommandsBatch.h"
#include "core/CommandsSequence.h"
#include "core/CustomActionCommand.h"

namespace Zelk {

namespace {

using Kind = StartupStep::Kind;
using Steps = std::vector<StartupStep>;

constexpr float noLimit = CustomActionCommand::NoLimit;

StartupStep Later(const char* name) { return {.name = name, .kind = Kind::Later}; }
StartupStep Batch(Steps members) { return {.name = "Batch", .kind = Kind::Batch, .members = std::move(members)}; }
StartupStep Sequence(Kind kind, Steps members) {
    return {.name = "Sequence", .kind = kind, .members = std::move(members)};
}

std::string Bracketed(const std::string& name, bool isThere) { return isThere ? name : "(" + name + ")"; }

void Describe(const Steps& steps, const std::string& indent, std::string& text) {
    int number = 0;
    for (const auto& step : steps) {
        text += indent.empty() ? fmt::format("{:4}  ", ++number) : "      " + indent;
        text += Bracketed(step.name, step.kind != Kind::Later) + "\n";
        Describe(step.members, indent + "    ", text);
    }
}

}  // namespace

Steps StartupChain(BuildFlags flags) {
    using App = AppController;
    Steps chain{
        Later("VantorInitializerCommand"),
        Later("RaveInitializerCommand"),
        Batch({Later("CrashlyticsInitializerCommand"), {"LoadVitalConfigsCommand", &App::LoadVitalConfigs}}),
        Batch({Later("InitialAssetBundleCommand"), {"LoadPriorityManagersCommand", &App::LoadPriorityManagers}}),
        // Nothing is left for these two: screens and modals register themselves beside their code.
        Batch({{"RegisterModalsCommand"}, {"RegisterScreensCommand"}}),
        {"LoadPriorityResourcesCommand", &App::LoadPriorityResources},
        {"ShowLoadingScreenCommand", &App::ShowLoadingScreen},
        Later("PolicyConsentCommand"),
        {"AttConsentCommand"},  // no platform of ours asks for it
        Later("RegisterAnalyticsCommand"),
        {"BootstrapCommand", &App::Bootstrap},
        Later("SetupRpcCommand"),
        {"StartConfigLoaderCommand", &App::StartConfigLoader},
        {"SetupUserRelatedCommand", &App::SetupUserRelated},
        {"StartupManagersCommand", &App::AddStartupManagers},
    };
    if (flags.ZelkLog) chain.push_back(Later("LoadDebugConsoleCommand"));
    chain.push_back({"InitialManagersCommand", &App::AddInitialManagers, noLimit});
    if (flags.ZelkDebug) chain.push_back({"LoadDebugManagersCommand"});
    const Steps rest{
        Batch({{"WaitForConfigWillBeLoaded", &App::WaitForConfig, noLimit},
               Sequence(Kind::SequenceToTheEnd, {Later("LoadStartupPrefabsCommand"),
                                                 Later("RegisterNotificationsCommand"),
                                                 {"RegisterGlobalContextCommand", &App::RegisterGlobalContext}})}),
        Later("MergeBundleConfigsCommand"),
        {"ExecuteOnConfigLoadedCommand", &App::TellConfigLoaded},
        Batch({Sequence(Kind::Sequence, {{"LoadGenericResourcesCommand", &App::LoadGenericResources, noLimit},
                                         {"AudioSetupCommand", &App::SetupAudio}}),
               {"InitThemeManagerCommand", &App::InitThemeManager},
               Later("BundleCleanupCommand"),
               Later("GameUpdateValidatorCommand")}),
        Later("PostLandingScreenCommand"),
        {"CustomActionCommand", &App::OnLoadingCommandsCompleted},
        {"WaitingForChangeScreenCommand", &App::WaitForFirstScreen, 120},
    };
    chain.insert(chain.end(), rest.begin(), rest.end());
    return chain;
}

std::shared_ptr<CommandBase> StartupStep::MakeCommand(AppController& app) const {
    if (members.empty()) {
        CustomActionCommand::Action action;
        if (run) action = [app = base::Ref(&app), run = run] { return (*app.*run)(); };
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

std::string DescribeStartup() {
    std::string text = "The start, step by step; (what is in brackets) is still to come:\n\n";
    Describe(StartupChain(BuildFlags::OfThisBuild()), "", text);
    for (const auto& [title, services] : {std::pair("Priority managers", &PriorityManagers()),
                                          {"Startup managers", &StartupManagers()},
                                          {"Initial managers", &InitialManagers()},
                                          {"Other services of the game", &GlobalServices()},
                                          {"Services of the player", &PlayerServices()}}) {
        text += fmt::format("\n{}:\n\n", title);
        for (const auto& service : *services) {
            const std::string line = service.elsewhere.empty() ? Bracketed(service.name, service.add != nullptr)
                                                               : service.name + ": " + service.elsewhere;
            text += "    " + line + "\n";
        }
    }
    return text;
}

}  // namespace Zelk
