/*
 * Builds the interface from one template and queues its services in a context. The screen and
 * modal managers are components found among the children of the instantiated object, while the
 * blocker, input manager and orientation tracker are made here as shared objects. Nothing is
 * registered yet: the caller follows with RegisterContext, as the play script does.
 */
#include "ui/Interface.h"

#include "engine/scene/Template.h"
#include "ui/effects/FloatingTextManager.h"
#include "ui/input/InputManager.h"
#include "ui/layout/OrientationTracker.h"
#include "ui/layout/SafeAreaProvider.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/ModalsManager.h"
#include "ui/screens/ScreensManager.h"
#include "ui/views/PopupManager.h"

namespace Zelk {

void Interface::AddTo(ContextBase& context) {
    SafeAreaProvider::Install();
    auto& interface = engine::Asset<engine::Template>("screens/Interface")->Instantiate();
    auto* screens = interface.GetComponentInChildren<ScreensManager>();
    auto* modals = interface.GetComponentInChildren<ModalsManager>();
    // One component goes in under its class and under each interface, so whoever asks by any of
    // these types reaches the same screens manager.
    context.AddServiceToRegister<ScreensManager>(screens);
    context.AddServiceToRegister<IScreensManager>(screens);
    context.AddServiceToRegister<IScreensBuilder>(screens);
    context.AddServiceToRegister<IGenericModalsBlocker>(std::make_shared<GenericModalsBlocker>());
    context.AddServiceToRegister<ModalsManager>(modals);
    context.AddServiceToRegister<IModalsManager>(modals);
    context.AddServiceToRegister<IModalSequences>(modals);
    context.AddServiceToRegister<IModalsBuilder>(modals);
    context.AddServiceToRegister<IFloatingTextManager>(interface.GetComponentInChildren<FloatingTextManager>());
    context.AddServiceToRegister<PopupManager>(interface.GetComponentInChildren<PopupManager>());
    context.AddServiceToRegister<IInputManager>(std::make_shared<InputManager>());
    context.AddServiceToRegister<IOrientationTracker>(std::make_shared<OrientationTracker>());
}

}  // namespace Zelk
