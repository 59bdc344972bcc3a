/*
 * Keeps a label, and those that copy it, in the player's language. SetTextId stores the id and its
 * arguments, Write looks the text up, and Apply puts it into the labels. Write also runs on
 * initialization and on enabling, and skips a text that it has already written.
 */
#include "ui/widgets/texts/LocalizedText.h"

#include "core/text/BreakLines.h"

namespace Zelk {

DESCRIBE(LocalizedText, BASE(ContextedUiBehaviour), FIELD(id), FIELD(_breakLines), FIELD(_resizeFont),
         FIELD(_secondaryTexts));

void LocalizedText::InitWithContextInternal(IContext& context) {
    _localization = context.Find<ILocalizationManager>();
    Write();
}

void LocalizedText::SetTextId(std::string textId, std::vector<base::FormatArgument> args) {
    id = std::move(textId);
    _args = std::move(args);
    _words.clear();
    for (auto& argument : _args) {
        // The argument only points to its characters, so they are copied and it is turned to the
        // copy. A list keeps its elements in place as it grows; in a vector they could move.
        if (auto* word = std::get_if<std::string_view>(&argument)) *word = _words.emplace_back(*word);
    }
    // Makes Write apply the text even if it is the same as before.
    _written.clear();
    Initialized() ? Write() : LazyInit();
}

void LocalizedText::FormatSetArgs(std::vector<base::FormatArgument> args) {
    if (id.empty()) return base::LogError("Can't FormatSetArgs to empty localization id");
    SetTextId(id, std::move(args));
}

void LocalizedText::SetRawText(const std::string& text) {
    // Without an id Write returns early, so enabling does not replace the raw text.
    id.clear();
    Apply(text);
}

void LocalizedText::Write() {
    const size_t first = id.find_first_not_of(' ');
    if (!_localization || first == id.npos) return;
    // Blanks around the id are cut off: "  PLAY_NEXT " gives first = 2 and a length of 10 + 1 - 2
    // = 9.
    const std::string key = id.substr(first, id.find_last_not_of(' ') + 1 - first);
    std::string text =
        _args.empty() ? _localization->getLocalizedText(key) : _localization->getLocalizedTextWithArgs(key, _args);
    if (_breakLines) text = BreakLines(std::move(text));
    // What somebody has put into the label since then stays, unless the text itself has changed.
    if (std::exchange(_written, text) != text) Apply(text);
}

void LocalizedText::Apply(const std::string& text) {
    const auto apply = [&](engine::Label& label) {
        if (std::exchange(label.text, text) != text && _resizeFont) label.FitOnce();
    };
    apply(*GetComponent<engine::Label>());
    for (const auto& label : _secondaryTexts) {
        if (label) apply(*label);
    }
}

}  // namespace Zelk
