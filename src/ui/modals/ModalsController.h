#pragma once

#include "base/Registry.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/views/BaseController.h"

namespace Zelk {

// What all modals share, whatever their view.
class ModalsController : public BaseController {
public:
    ~ModalsController() override;

    void Init(IContext& context) override;
    ModalsType Type() const { return _type; }

    void ShowModal(ShowMode mode = ShowMode::Immediate, base::Text tag = {}, ModalSetupParams params = {},
                   std::shared_ptr<ModalRequest> request = {});
    void Show() override;
    void Hide() override;
    bool IsVisible() const { return GetView() && GetView()->IsVisible(); }
    // Where a button of it leads, which may be back to it; told while it is open. Whoever waits for its end goes on
    // only when that way is over, too.
    void LeadOn(base::Async<> way);

    // Now, or once the view is there and the modal opens.
    void DoWhenReady(std::function<void()> action);
    void TriggerDoWhenReady();

    virtual bool CanBypassTransition() const { return false; }  // it opens even over a curtain
    virtual void Setup(const ModalSetupParamsBase&) {}          // before it opens, with what it was pushed with

protected:
    ViewPresenter* Pick(engine::SceneObject& view) const override { return view.GetComponent<ModalsViewPresenter>(); }
    virtual void OnPostHide() {}
    virtual void PlayOpeningSound();
    void OnShow() override;

    base::Ref<IVibrationsWrapper> _vibrations;

private:
    friend class ModalsManager;
    void GuardTouches(bool on);

    ModalsType _type = ModalsType::None;
    base::Ref<IModalsManager> _modals;
    std::vector<std::function<void()>> _whenReady;
    std::shared_ptr<ModalRequest> _request;  // the one that it is open for
    bool _guardsTouches = false;
};

// The base of each modal's controller, by the type of its view. It registers itself beside its code:
//
//     class StartLevelController : public BaseModalsController<StartLevelViewPresenter> { … };
//     MODAL(LevelStart, StartLevelController);
template <class TViewPresenter = ModalsViewPresenter>
using BaseModalsController = ControllerOf<TViewPresenter, ModalsController>;

struct ModalMaker {
    ModalsType type;
    const std::type_info* controller;
    std::shared_ptr<ModalsController> (*make)();
};

#define MODAL(Type, Controller)    \
    REGISTER(                      \
        ::Zelk::ModalMaker, #Type, \
        {::Zelk::ModalsType::Type, &typeid(Controller), ::base::MakeShared<::Zelk::ModalsController, Controller>})

}  // namespace Zelk
