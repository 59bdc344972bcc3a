#pragma once

#include "engine/ui/Button.h"
#include "meta/locations/PoiParameterStack.h"
#include "meta/sights/POIEntity.h"
#include "ui/widgets/navigation/NavigationBar.h"

namespace Zelk {

class POIFullScreenPlayer;
class POIScreensSystem;

// By their depth.
ENUM(POIScreenType, None = -1, Globe = 0, Location = 1, Entity = 2, Zereruvorev = 3);

struct POIScreenChanged {
    POIScreenType Type;
};
struct POIScreenSystemExitEvent {};

// One of the tabs that replace each other on the screen of the sights.
class POITab : public engine::Component {
public:
    DESCRIBED;
    virtual void OnShow(bool allowNavigation) = 0;
    virtual void OnHide() {}  // also when the screen is left

protected:
    friend class POIScreensSystem;
    base::Ref<IContext> _context;
    base::Ref<POIScreensSystem> _screenSystem;
};

// Knows which tab is shown, for which city and sight, and the way back: World › Paris › Louvre.
class POIScreensSystem : public engine::Component {
public:
    DESCRIBED;
    // The tag of all pictures that leave the memory with the screen.
    static constexpr const char* PictureTag = "POIContent";

    void Init(IContext& context, std::optional<POIScreenParameter> request);
    const std::optional<POIScreenParameter>& InitialScreenParameter() const { return _initialScreenParameter; }

    const std::string& LocationUid() const { return _locationUid; }
    void SetLocationUid(std::string uid);  // forgets the sight
    const std::string& EntityUid() const { return _entityUid; }
    void SetEntityUid(std::string uid);  // its city follows
    std::shared_ptr<POIEntity> Entity() const;

    void SwitchScreen(POIScreenType type, bool allowNavigation = false, bool hideEntityText = false);
    // At that post, if one is named.
    void OpenFeed(const std::string& entityUid, std::string contentUid = {});
    std::string TakeSelectedContent() { return std::exchange(_selectedContentUid, {}); }
    POIScreenType GetCurrentTabType() const { return _tabStack.empty() ? POIScreenType::Globe : _tabStack.back(); }
    void GoBack();
    void Exit();
    void HideTab();

    void RefreshNavigationBar();
    void SetBackButtonActive(bool active) { _backButton->Owner().SetActive(active); }
    // Ends with the tab at the latest.
    void SetInputBlock(bool blocks) { _inputBlocker->SetActive(blocks); }
    bool IsInputBlocked() const { return _inputBlocker->Active(); }
    POIFullScreenPlayer& FullScreenPlayer() const;

private:
    // Only then does a request for Entity show the sight's gallery; players get its feed.
    bool ShowsGalleries() const { return _initialScreenParameter && _initialScreenParameter->AsGallery; }
    POITab* TabOf(POIScreenType type) const;
    void SetNavigationBar(POIScreenType screen, bool hideEntityText);
    std::optional<NavigationTabParams> GetTabParams(POIScreenType type);
    void ShowFallbackScreen();

    std::vector<base::Ref<POITab>> _tabs;  // by their type
    base::Ref<UiNavigationBarControllerIconAndText> _navigationBar;
    base::Ref<engine::Button> _backButton, _closeButton;
    base::Ref<engine::SceneObject> _inputBlocker;

    base::Ref<IContext> _context;
    std::optional<POIScreenParameter> _initialScreenParameter;
    POIScreenType _currentScreenType = POIScreenType::None;
    std::vector<POIScreenType> _tabStack;
    std::string _locationUid, _entityUid, _selectedContentUid;
};

}  // namespace Zelk
