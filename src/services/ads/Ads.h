#pragma once

#include "base/Enum.h"
#include "base/Object.h"
#include "core/context/IContext.h"

#include <variant>

namespace Zelk {

// The last film that was shown.
struct ImpressionData {
    std::string Network;
    double Revenue = 0;
};

struct RewardedVideoAdParams {
    std::string AdUnitId;
};
struct FakePlacementParams {
    std::string Currency;
};
using AdsPlacementParams = std::variant<RewardedVideoAdParams, FakePlacementParams>;

// A place where films are shown. It tells the AdsManager what becomes of them.
class IAdsPlacement : public base::Object {
public:
    virtual void Preload() = 0;
    virtual bool IsReady() const = 0;
    virtual bool IsLoading() const = 0;
    virtual void ShowAsync(const std::string& placementId) = 0;
};

struct AdsNotice {
    CLASS_ENUM(Kind, Loaded, Started, Shown, Dismissed, Rewarded, PreLoading, PreLoadingFinished);

    Kind kind;
    base::Ref<IAdsPlacement> placement;
    bool success = true;   // of Loaded and Shown
    std::string currency;  // of Rewarded
    double amount = 0;
};

// The game shows no banners. An ad service that does would tell of them on the MessageDispatcher.
struct BannerInfo {
    int BannerId = 0;
    float WidthPixels = 0, HeightPixels = 0;
};
struct BannerLoadedEvent {
    BannerInfo banner;
};
struct BannerFailedToLoadEvent {
    BannerInfo banner;
};
constexpr int ScreenDpHeightToSmartBannerDpHeight(int screenHeight) {
    return screenHeight < 401 ? 32 : screenHeight < 721 ? 50 : 90;
}

class IAdsService {
public:
    virtual ~IAdsService() = default;
    // Throws BadCall for the parameters of another service.
    virtual std::unique_ptr<IAdsPlacement> CreatePlacement(const AdsPlacementParams& params) = 0;
    virtual bool IsReady() const = 0;
    virtual void OnApplicationPause(bool) {}
    virtual ImpressionData GetCurrentImpressionData() const { return {}; }
};

}  // namespace Zelk
