#pragma once

#include "ui/core/BaseController.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// What all modals share, whatever their view.
class ModalsController : public BaseController {
public:
    ~ModalsController() override;

    void Init(IContext& context) override;
    ModalsType Type() const { return _type; }

    void ShowModal(ShowMode mode = ShowMode::Immediate, base::Text tag = {}, ModalSetupParams params = {});
    void Show() override;
    void Hide() override;
    bool IsVisible() const { return GetView() && GetView()->IsVisible(); }

    // Now, or once the view is there and the modal opens.
    void DoWhenReady(std::function<void()> action);
    void TriggerDoWhenReady();

    virtual bool CanBypassTransition() const { return false; }  // it opens even over a curtain
    virtual void Setup(const ModalSetupParamsBase&) {}          // before it opens, with what it was pushed with

protected:
    ViewPresenter* Pick(engine::SceneObject& view) const override { return view.GetComponent<ModalsViewPresenter>(); }
    virtual void OnPostHide() {}
    virtual void PlayOpenningSound();
    void OnShow() override;

    base::Ref<IVibrationsWrapper> _vibrations;

private:
    friend class ModalsManager;
    void GuardTouches(bool on);

    ModalsType _type = ModalsType::None;
    base::Ref<IModalsManager> _modals;
    std::vector<std::function<void()>> _whenReady;
    bool _guardsTouches = false;
};

// The base of each modal's controller, by the type of its view. It registers itself beside its code:
//
//     class StartLevelController : public BaseModalsController<StartLevelViewPresenter> { … };
//     MODAL(LevelStart, StartLevelController);
template <class TViewPresenter = ModalsViewPresenter>
using BaseModalsController = ControllerOf<TViewPresenter, ModalsController>;

using MakeModal = std::shared_ptr<ModalsController> (*)();
bool RegisterModal(ModalsType type, MakeModal make);

#define MODAL(Type, Controller)                                                                             \
    [[maybe_unused]] static const bool DESCRIBE_JOIN_(modal_, __COUNTER__) =                                \
        ::Zelk::RegisterModal(::Zelk::ModalsType::Type, []() -> std::shared_ptr<::Zelk::ModalsController> { \
            return std::make_shared<Controller>();                                                          \
        })

}  // namespace Zelk
