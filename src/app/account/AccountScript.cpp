// The account's steps of a play script.
#include "backend/account/AccountManager.h"
#include "backend/rpc/RpcCommandsTester.h"
#include "core/context/GameHooks.h"
#include "engine/app/App.h"
#include "engine/app/PlayScript.h"

namespace Zelk {

namespace {

// The words have to match exactly, case included. An unknown one throws, so a slip in a script
// does not pass as a step that did nothing.
void ChangeAccount(AccountManager& account, const std::string& how) {
    if (how == "signin") return account.LoginToPlatforms();
    if (how == "signout") return account.LogoutFromPlatforms();
    if (how == "reset") return account.ResetProgression();
    if (how == "relogin") return account.LoginPlatformAndRestart();
    throw base::BadData("the account knows signin, signout, reset and relogin");
}

// Loads the folder of the file and runs the script named by the file name up to its first dot:
// "tests/login.rpc.json" loads "tests" and runs "login". The call keeps control until the run is
// done and steps the app itself meanwhile, a sixtieth of a second at a time.
void RunRpcScript(engine::App& app, IContext& context, const std::filesystem::path& file) {
    RpcCommandsTester tester(context);
    tester.Load(std::filesystem::absolute(file).parent_path());
    const std::string fileName = file.filename(), name = fileName.substr(0, fileName.find('.'));
    auto run = tester.RunScript(name);
    // Starting at -1 makes 0 % show up in the log too. After that a line comes only when the tenth
    // changes: 0.37 gives 3 and is logged as 30 %.
    for (int told = -1;; app.Step(1 / 60.0)) {
        const int tenths = int(run.GetProgress() * 10);
        if (std::exchange(told, tenths) != tenths) base::LogInfo("{}: {} %", name, tenths * 10);
        if (run.IsDone()) return run.Get();
    }
}

void AddAccountSteps(IContext& context) {
    engine::PlayScript::Add("account", [account = context.Resolve<AccountManager>()](
                                           engine::App&, const std::string& how) { ChangeAccount(*account, how); });
    engine::PlayScript::Add("rpcs", [context = base::Ref(&context)](engine::App& app, const std::string& file) {
        RunRpcScript(app, *context, file);
    });
}

}  // namespace

GAME_HOOK(PlayerReady, First, AddAccountSteps);

}  // namespace Zelk
