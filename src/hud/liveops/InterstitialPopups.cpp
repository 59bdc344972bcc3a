#include "core/context/Services.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "hud/liveops/InterstitialController.h"
#include "services/liveops/LeanplumManager.h"
#include "ui/images/ImageContentCacheSystem.h"

namespace Zelk {

namespace {

// Each message gets a canvas of its own, over screens and modals. The game's flow opens the gate for none of them yet;
// the script step "liveops" does, and "track lost_level_streak 2" triggers one.
class InterstitialPopups : public base::Service, public IInterstitialPopups, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        engine::PlayScript::Add("liveops", [game = _context](engine::App&, const std::string&) {
            game->Resolve<LeanplumManager>()->ShowInAppMessages();
        });
        engine::PlayScript::Add("track", [](engine::App&, const std::string& words) {
            const size_t blank = words.find(' ');
            BaseEvent event{words.substr(0, blank)};
            if (blank != words.npos) event.EventParameters.Set("value", words.substr(blank + 1));
            Analytics::LogEvent(event);
        });
    }

    void Display(InterstitialControllerContext message) override {
        auto& view = engine::Assets::LoadAtOnce<engine::Template>("liveops/InterstitialPopup")->Instantiate();
        auto* popup = view.GetComponent<InterstitialController>();
        std::erase(_popups, nullptr);
        _popups.emplace_back(popup);
        popup->SetContext(std::move(message), _context->Find<ImageContentCacheSystem>());
    }

    void DestroyPopups() override {
        for (const auto& popup : std::exchange(_popups, {})) {
            if (popup) popup->DestroyPopup();
        }
    }

private:
    base::Ref<IContext> _context;
    std::vector<base::Ref<InterstitialController>> _popups;
};

SERVICE(InterstitialPopups, IInterstitialPopups).After("LeanplumManager");

}  // namespace

}  // namespace Zelk
