/*
 * Opens a modal from the text that an action carries. ModalTypeNamed turns the text into a type,
 * and the registry then tells whether that type may be opened this way. An unknown type or an
 * unregistered modal is logged and nothing opens.
 */
#include "hud/actions/OpenGenericModal.h"

#include "core/formats/EnumText.h"
#include "core/log/BDebug.h"
#include "logic/actions/SimpleAction.h"
#include "ui/modals/IModalsBuilder.h"

#include <charconv>

namespace Zelk {

// By its name in any case, or by its number.
static ModalsType ModalTypeNamed(const std::string& name) {
    if (name.empty()) return ModalsType::None;
    int number = 0;
    const char* end = name.data() + name.size();
    // The whole text has to be digits to count as a number: 12 is taken as a value, while 12a goes
    // on to the lookup by name.
    if (std::from_chars(name.data(), end, number).ptr == end) return ModalsType(number);
    return TryParseToEnum<ModalsType>(name, true);
}

static base::Async<> OpenGenericModal(IContext& context, std::string name) {
    const ModalsType type = ModalTypeNamed(name);
    const ModalByName* modal = base::Registry<ModalByName>::Find(base::NameOf(type));
    if (type == ModalsType::None) {
        BDebug::LogError(LogCat::Modals, "Can't find modal type for {}", name);
    } else if (!modal) {
        BDebug::LogError(LogCat::Modals, "Can't find modal view for {}", base::ToText(type));
    } else if (modal->open) {
        // A modal registered with its own function is set up there; the others go through the
        // builder.
        modal->open(context);
    } else {
        context.Resolve<IModalsBuilder>()->Open(type, ShowMode::Delayed);
    }
    co_return;
}

static SimpleAction ActionForModal(std::string name) {
    // The name is copied into the function, as it runs after this call has returned.
    return {.Execute = [name](IContext& context, const ActionParams&) { return OpenGenericModal(context, name); },
            .CanBeExecuted = [](IContext&, const ActionParams&) { return true; }};
}
REGISTER(FallbackAction, "OpenGenericModal", {ActionForModal});

}  // namespace Zelk
