/*
 * Turns the outcome of a gift action into a text key prefix and shows the localized title and
 * message with an OK button.
 */
#include "social/menu/InfoModalFactory.h"

namespace Zelk {

void ShowGiftInfoModal(IContext& context, InfoModalType type, GenericModalFactory::Callback callback) {
    // Indexed by the enum's value, so the order must follow InfoModalType: AskActionSuccess is 2
    // and gives "GIFT_ASK".
    constexpr const char* texts[] = {"GIFT_SEND", "GIFT_ACCEPT", "GIFT_ASK", "GIFT_LIMIT_REACHED"};
    const std::string prefix = texts[size_t(type)];
    const auto localization = context.Resolve<ILocalizationManager>();
    context.Resolve<GenericModalFactory>()->ShowWithOkCloseButton(
        localization->getLocalizedText(prefix + "_MODAL_TITLE"),
        localization->getLocalizedText(prefix + "_MODAL_MESSAGE"), std::move(callback));
}

}  // namespace Zelk
