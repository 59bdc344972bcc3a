#include "app/StartupChain.h"

#include "app/AppController.h"
#include "app/Services.h"
#include "core/CommandsBatch.h"
#include "core/CommandsSequence.h"

namespace Zelk {

const std::vector<StartupStep>& StartupChain() {
    using App = AppController;
    using Steps = std::vector<StartupStep>;
    auto later = [](const char* name) { return StartupStep{name}; };
    auto batch = [](Steps members) {
        return StartupStep{"Batch", {}, 0, StartupStep::Kind::Batch, std::move(members)};
    };
    auto sequence = [](Steps members) {
        return StartupStep{"Sequence", {}, 0, StartupStep::Kind::Sequence, std::move(members)};
    };

    static const Steps chain{
        later("VantorInitializerCommand"),
        later("RaveInitializerCommand"),
        batch({later("CrashlyticsInitializerCommand"), {"LoadVitalConfigsCommand", &App::LoadVitalConfigs}}),
        // Screens and modals register themselves beside their code.
        batch({later("InitialAssetBundleCommand"), {"LoadPriorityManagersCommand", &App::LoadPriorityManagers}}),
        // Early, so that the loading screen has its music.
        {"AudioSetupCommand", &App::SetupAudio},
        later("LoadPriorityResourcesCommand"),
        {"ShowLoadingScreenCommand", &App::ShowLoadingScreen},
        later("PolicyConsentCommand"),
        later("AttConsentCommand"),
        later("RegisterAnalyticsCommand"),
        {"BootstrapCommand", &App::Bootstrap},
        later("SetupRpcCommand"),
        {"StartConfigLoaderCommand", &App::StartConfigLoader},
        later("StartupManagersCommand"),
        {"InitialManagersCommand", &App::LoadPlayer, 0},
        batch({{"WaitForConfigWillBeLoaded", &App::WaitForConfig},
               sequence({later("LoadStartupPrefabsCommand"),
                         later("RegisterNotificationsCommand"),
                         {"RegisterGlobalContextCommand", &App::RegisterGlobalContext}})}),
        later("MergeBundleConfigsCommand"),
        {"ExecuteOnConfigLoadedCommand", &App::TellConfigLoaded},
        batch({later("LoadGenericResourcesCommand"), later("InitThemeManagerCommand"), later("BundleCleanupCommand"),
               later("GameUpdateValidatorCommand")}),
        later("PostLandingScreenCommand"),
        {"CustomActionCommand", &App::OnLoadingCommandsCompleted},
        {"WaitingForChangeScreenCommand", &App::WaitForFirstScreen, 120},
    };
    return chain;
}

namespace {

class StartupCommand : public CommandBase {
public:
    StartupCommand(const StartupStep& step, AppController& app) : _step(step), _app(app) {
        IsTimeConstraint = step.limit > 0;
        MaxExecutionTimeInternal = step.limit;
    }
    std::string GetTrackingName() const override { return _step.name; }

protected:
    void CommandExecutionStart(IContext&) override { FinishWith((_app.*_step.run)()); }

private:
    const StartupStep _step;
    AppController& _app;
};

void Describe(const std::vector<StartupStep>& steps, const std::string& indent, std::string& text) {
    for (const auto& step : steps) {
        const bool isThere = step.run || !step.members.empty();
        text += indent + (isThere ? step.name : "(" + step.name + ")") + "\n";
        Describe(step.members, indent + "    ", text);
    }
}

}  // namespace

std::shared_ptr<CommandBase> StartupStep::MakeCommand(AppController& app) const {
    if (run) return std::make_shared<StartupCommand>(*this, app);
    std::shared_ptr<CompositeCommand> group;
    for (const auto& member : members) {
        auto command = member.MakeCommand(app);
        if (!command) continue;
        if (!group && kind == Kind::Batch) group = std::make_shared<CommandsBatch>();
        if (!group) group = std::make_shared<CommandsSequence>(true);
        group->AddCommand(std::move(command));
    }
    return group;
}

std::string DescribeStartup() {
    std::string text = "The start, step by step; (what is in brackets) is still to come:\n\n";
    Describe(StartupChain(), "    ", text);
    for (const auto& [title, services] :
         {std::pair("of the game", &GlobalServices()), {"of the player", &PlayerServices()}}) {
        text += fmt::format("\nServices {}:\n\n", title);
        for (const auto& service : *services)
            text += "    " + (service.add ? service.name : "(" + service.name + ")") + "\n";
    }
    return text;
}

}  // namespace Zelk
