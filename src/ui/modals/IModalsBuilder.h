#pragma once

#include "base/Error.h"
#include "ui/modals/ModalRequest.h"
#include "ui/modals/ModalsController.h"
#include "ui/views/ModalsType.h"

namespace Zelk {

struct ModalOptions {
    ShowMode mode = ShowMode::Immediate;
    base::Text tag = {};
    ModalSetupParams params = {};        // of two requests with equal ones the second is merged
    ModalsType type = ModalsType::None;  // for a controller that serves several
    // For news that nobody has asked for at this moment, such as a purchase that arrives late: a change of screens does
    // not close it, but puts it off until the player has arrived.
    bool mustBeSeen = false;
};

// Opens modals:
//
//     auto closed = _modals->Open<StartLevelController>([level](auto& start) { start.Setup(level); });
//     co_await closed;
//
// There is one controller of each type, made when it is first asked for.
class IModalsBuilder {
public:
    virtual ~IModalsBuilder() = default;

    // The request carries its own set-up, which runs when its turn has come: perhaps before the view is there, and long
    // after the call, so it keeps copies. Requests with a set-up are shown in turn. One without, or with the `params`
    // of another, is merged with that while it is open or in line. Each ends exactly once, and need not be awaited.
    template <class TController>
    base::Async<ModalEnd> Open(std::function<void(TController&)> setUp = {}, ModalOptions options = {}) {
        if (options.type == ModalsType::None) options.type = TypeOf(typeid(TController));
        auto& modal = CreateModalView<TController>(options.type);
        auto request = std::make_shared<ModalRequest>();
        request->manager = this;
        request->mustBeSeen = options.mustBeSeen;
        if (setUp) request->setUp = [setUp](ModalsController& shown) { setUp(static_cast<TController&>(shown)); };
        auto ended = request->ended.Future();
        modal.ShowModal(options.mode, std::move(options.tag), std::move(options.params), std::move(request));
        return ended;
    }
    // For a modal of a room above the caller's, or one that data names.
    base::Async<ModalEnd> Open(ModalsType type, ShowMode mode = ShowMode::Immediate) {
        return Open<ModalsController>({}, {.mode = mode, .type = type});
    }

    // For a window that must come wherever its caller stands: at home in its turn, but over another window, where that
    // turn would never come, at once. Who opens several, one after the other, asks before the first.
    virtual ShowMode ModeFromHere() const = 0;

    template <class TController = ModalsController>
    TController& CreateModalView(ModalsType type) {
        auto* modal = TryCreateModalView(type);
        if (auto* found = dynamic_cast<TController*>(modal)) return *found;
        throw base::BadCall("the modal " + base::ToText(type) + " has another controller");
    }
    // Null for a type that has no view.
    virtual ModalsController* TryCreateModalView(ModalsType type) = 0;

private:
    static ModalsType TypeOf(const std::type_info& controller) {
        for (const auto& maker : base::Registry<ModalMaker>::All()) {
            if (*maker.entry.controller == controller) return maker.entry.type;
        }
        throw base::BadCall(base::TypeName(controller) + " is no MODAL");
    }
};

}  // namespace Zelk
