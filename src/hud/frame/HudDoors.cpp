#include "hud/frame/HudDoors.h"

#include "core/context/Services.h"
#include "hud/bottom/HudTab.h"
#include "services/ads/VideoAdsPlayer.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

base::Async<> VisitStore(IContext& context, StoreVisit visit) {
    if (const auto store = context.Find<IStoreOpener>()) {
        co_await store->OpenStore(std::move(visit));
    } else {
        co_await context.Resolve<IModalsBuilder>()->Open(ModalsType::Store, visit.mode);
    }
}

base::Async<> VisitTeam(IContext& context) {
    const HudTab* tab = base::Registry<HudTab>::Find(base::ToText(ButtonType::Social));
    if (tab && tab->open) {
        co_await tab->open(context);
    } else {
        co_await context.Resolve<IModalsBuilder>()->Open(ModalsType::Social);
    }
}

class PlainRewardedVideos : public base::Service, public IRewardedVideos, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _player = context.Resolve<VideoAdsPlayer>(); }
    bool IsAdAvailable(const std::string&) override { return _player->IsReady(); }
    base::Async<bool> TryToPlayVideoAd(std::string placement) override { co_return co_await _player->Play(placement); }

private:
    base::Ref<VideoAdsPlayer> _player;
};
SERVICE(PlainRewardedVideos).After("VideoAdsPlayer");

base::Ref<IRewardedVideos> IRewardedVideos::Of(const IContext& context) {
    if (const auto videos = context.Find<IRewardedVideos>()) return videos;
    return context.Resolve<PlainRewardedVideos>();
}

}  // namespace Zelk
