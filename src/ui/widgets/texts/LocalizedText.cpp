#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(LocalizedText, BASE(ContextedUiBehaviour), FIELD(id));

void LocalizedText::InitWithContextInternal(IContext& context) {
    _localization = context.Find<ILocalizationManager>();
    Write();
}

void LocalizedText::SetTextId(std::string textId, std::vector<base::FormatArgument> args) {
    id = std::move(textId);
    _args = std::move(args);
    _words.clear();
    for (auto& argument : _args) {
        if (auto* word = std::get_if<std::string_view>(&argument)) *word = _words.emplace_back(*word);
    }
    Initialized() ? Write() : LazyInit();
}

void LocalizedText::Write() {
    if (!_localization || id.empty()) return;
    GetComponent<engine::Label>()->text =
        _args.empty() ? _localization->getLocalizedText(id) : _localization->getLocalizedTextWithArgs(id, _args);
}

}  // namespace Zelk
