#include "core/context/Services.h"
#include "debug/validator/ConfigTester.h"
#include "engine/app/App.h"
#include "engine/app/PlayScript.h"

namespace Zelk {

// The script step "validate configs", or "validate resources", tries the tables in the game that plays, and fails if
// anything is wrong.
class ValidatorScript : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        engine::PlayScript::Add("validate", [context = base::Ref(&context)](engine::App& app, const std::string& what) {
            using enum ConfigTester::TestType;
            if (what != "configs" && what != "resources") throw base::BadData("validate knows configs and resources");
            const auto testing = ConfigTester::Test(*context, what == "configs" ? Synchronous : Asynchronous);
            while (!testing.IsDone()) app.Step(1 / 60.0);
            if (!testing.Get()) throw base::BadData("the log tells what is wrong with the " + what);
        });
    }
};
SERVICE(ValidatorScript).After("VideoAdsPlayer");

}  // namespace Zelk
