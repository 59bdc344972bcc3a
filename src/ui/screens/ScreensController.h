#pragma once

#include "base/Registry.h"
#include "ui/screens/ScreensViewPresenter.h"
#include "ui/views/BaseController.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

// What all screens share, whatever their view. Each has services of its own in front of the game's.
class ScreensController : public BaseController {
public:
    ~ScreensController() override;

    void Init(IContext& context) override;
    ScreenType Type() const { return _type; }
    void DisposeContext() override;

    virtual void OnScreenCreated() {}  // before its view is asked for anything
    void TransitionStarted();
    void TransitionCompleted();
    // Screens of a group stay together when memory is low.
    virtual bool IsInSameGroup(ScreenType) const { return false; }

protected:
    ViewPresenter* Pick(engine::SceneObject& view) const override { return view.GetComponent<ScreensViewPresenter>(); }
    virtual void OnInitializeByContext(RigwellContext&) {}  // the place for AddServiceToRegister
    virtual void OnTransitionStarted() {}
    virtual void OnTransitionCompleted() {}

    std::unique_ptr<RigwellContext> Context;

private:
    friend class ScreensManager;
    ScreenType _type = ScreenType::None;
};

// The base of each screen's controller, by the type of its view. It registers itself beside its code:
//
//     class EpisodeScreenController : public BaseScreensController<EpisodeScreenViewPresenter> { … };
//     SCREEN(EpisodeScreen, EpisodeScreenController);
template <class TViewPresenter = ScreensViewPresenter>
using BaseScreensController = ControllerOf<TViewPresenter, ScreensController>;

struct ScreenMaker {
    std::shared_ptr<ScreensController> (*make)();
};

#define SCREEN(Type, Controller)                                          \
    REGISTER(::Zelk::ScreenMaker, base::ToText(::Zelk::ScreenType::Type), \
             {::base::MakeShared<::Zelk::ScreensController, Controller>})

}  // namespace Zelk
