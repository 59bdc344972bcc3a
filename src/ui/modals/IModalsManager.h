#pragma once

#include "base/Event.h"
#include "base/Text.h"
#include "ui/views/ModalsType.h"

#include <algorithm>
#include <functional>
#include <memory>

namespace Zelk {

class ModalsController;
struct ModalRequest;

// Immediate: as soon as nothing holds modals back, on top of what is open. Delayed: in its turn, once none is open.
ENUM(ShowMode, Immediate, Delayed);

// What travels with a modal that waits for its turn. Two are the same if they ask for the same thing.
class ModalSetupParamsBase {
public:
    virtual ~ModalSetupParamsBase() = default;
    virtual bool Equals(const ModalSetupParamsBase& other) const { return typeid(*this) == typeid(other); }
};
using ModalSetupParams = std::shared_ptr<const ModalSetupParamsBase>;

// Which modals are open, and which wait.
class IModalsManager {
public:
    virtual ~IModalsManager() = default;

    base::Event<ModalsController&> ModalPushed;  // asked for; it may have to wait, or be refused
    base::Event<ModalsController&> ModalShown;
    base::Event<ModalsType> ModalShownType;
    base::Event<ModalsController&> ModalHidden;

    // ModalsController::ShowModal and Hide come here.
    virtual void PushModal(ModalsController& modal, ShowMode mode, base::Text tag, ModalSetupParams params,
                           std::shared_ptr<ModalRequest> request) = 0;
    virtual void HideModal(ModalsController& modal) = 0;
    virtual void HideAllModals() = 0;  // those that must be seen open again later

    virtual ModalsController* CurrentActiveModal() const = 0;  // the one on top; null if none is open
    virtual bool IsShowingAModal(bool includingQueue = false) const = 0;
    virtual bool IsShowingModal(ModalsType type, bool includingQueue = false) const = 0;
    virtual bool HasModalInQueue() const = 0;

    // The next delayed one is taken from those with this tag, if there are any.
    virtual void PrioritizeNextModalWithTag(base::Text tag) = 0;
    virtual const base::Text& LastShowedModalTag() const = 0;
    virtual std::string LogQueue() const = 0;

    // As long as this says so, modals wait. For reasons that come and go by name there is IGenericModalsBlocker.
    virtual void HoldBackWhile(std::function<bool()> test) = 0;
    virtual void HoldBackDelayedWhile(std::function<bool()> test) = 0;

    // Destroy the views that nobody needs now. They are loaded again when they are.
    virtual std::vector<ModalsType> OnLowMemory() = 0;
    virtual std::vector<ModalsType> RemoveRareModals() = 0;  // only those that say that they are destroyable
};

}  // namespace Zelk
