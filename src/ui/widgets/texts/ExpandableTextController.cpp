/*
 * Folds a long text to its first words and a coloured shortcut, and moves the box between two
 * heights. Setup stores the text, Measure decides from the width whether there is anything to
 * fold, and RefreshText fills the label with the short or the whole text. While ExpandCollapse
 * moves the height, the button is off and Measure does nothing.
 */
#include "ui/widgets/texts/ExpandableTextController.h"

#include "base/Utf8.h"

namespace Zelk {

DESCRIBE(ExpandableTextParams, FIELD(CharCountToCut), FIELD(CollapsedSize), FIELD(ExpandedSize), FIELD(ChangeDuration),
         FIELD(ChangeEase), FIELD(ShortcutTextColor));
DESCRIBE(ExpandableTextController, BASE(ContextedUiBehaviour), FIELD(_textField), FIELD(_button), FIELD(_mask));

namespace {

// 0x3000 is the ideographic space of Unicode. It counts as a blank, which is why the range of
// IsIdeographic begins one after it.
bool IsBlankLetter(char32_t letter) { return letter == ' ' || (letter >= '\t' && letter <= '\r') || letter == 0x3000; }

// Japanese and Chinese have no blanks between their words, and may be cut anywhere.
bool IsIdeographic(char32_t letter) { return letter >= 0x3001 && letter <= 0x9fff; }

}  // namespace

void ExpandableTextController::InitWithContextInternal(IContext& context) {
    _localizationManager = context.Resolve<ILocalizationManager>();
}

void ExpandableTextController::Setup(IExpandableTextParent* textParent, const ExpandableTextParams& textParams,
                                     std::string fullText, const std::string& shortcutTextId) {
    LazyInit();
    // Has to come before the height is read below: it puts back the height from before an earlier
    // Setup, or else the collapsed size would be remembered as the original one. It also takes off
    // the old Resized handler before a new one is added.
    Clear();
    _textParent = textParent;
    _textParams = textParams;
    _fullText = std::move(fullText);
    const uint32_t color = textParams.ShortcutTextColor.Packed();
    // The lowest byte of the packed colour is printed first: 0xD2781F becomes #1F78D2. Without a
    // localization manager the id itself is shown.
    _formattedShortcutText =
        fmt::format(" ... <color=#{:02X}{:02X}{:02X}>{}</color>", color & 255, color >> 8 & 255, color >> 16 & 255,
                    _localizationManager ? _localizationManager->getLocalizedText(shortcutTextId) : shortcutTextId);
    _originalHeight = Owner().Rect()->Size().y;
    SetHeight(textParams.CollapsedSize);
    Measure();

    _button->Clicked.Add(this, &ExpandableTextController::ExpandCollapse);
    // A post that has just come from the pool gets its width from the next layout.
    Owner().Rect()->Resized.Add(this, &ExpandableTextController::Measure);
}

void ExpandableTextController::Clear() {
    _change.Kill();
    // Goes before SetHeight, so that putting the height back does not set off Measure.
    Owner().Rect()->Resized.RemoveAll(this);
    if (_originalHeight) SetHeight(*_originalHeight);
    _textField->text.clear();
    _button->interactable = false;
    _mask->SetEnabled(false);
    _textParent = nullptr;
    _fullText.clear();
    _measuredWidth = -1;
    _expanded = false;
}

void ExpandableTextController::Measure() {
    const float width = _textField->Owner().Rect()->Size().x;
    // The width is recorded only when the box is folded and at rest. A second call with the same
    // width does nothing, and the -1 from Clear lets the first one through.
    if (_expanded || _change.IsActive() || std::exchange(_measuredWidth, width) == width) return;
    _textField->text = engine::Label::Literal(_fullText);
    // A text that is blank, or that fits into the collapsed height, stays whole and cannot be
    // tapped.
    _button->interactable = !std::ranges::all_of(base::FromUtf8(_fullText), IsBlankLetter) &&
                            _textField->PreferredSize(width).y > _textParams.CollapsedSize;
    if (_button->interactable) RefreshText();
}

void ExpandableTextController::RefreshText() {
    if (_expanded) {
        _textField->text = engine::Label::Literal(_fullText);
    } else {
        // Wide letters, such as Japanese ones, leave room for fewer.
        constexpr int step = 3;
        // With CharCountToCut at 80 it tries 80, 77, 74 letters and so on until the text fits. The
        // last try is 41, which stays even if it is still too high.
        int letters = _textParams.CharCountToCut;
        do {
            const auto beginning = CroppedString(_fullText, letters);
            // Only the beginning is made literal; the shortcut is added afterwards, so that its
            // colour tag still works.
            _textField->text = beginning ? engine::Label::Literal(*beginning) + _formattedShortcutText : "";
            letters -= step;
        } while (letters > _textParams.CharCountToCut / 2 &&
                 _textField->PreferredSize(_measuredWidth).y > _textParams.CollapsedSize);
    }
}

std::optional<std::string> ExpandableTextController::CroppedString(const std::string& text, int letterCount) {
    std::u32string line;
    // Counts letters and not bytes, so that none is cut in half. Runs of blanks and line breaks
    // shrink to one space.
    for (char32_t letter : base::FromUtf8(text).substr(0, size_t(std::max(0, letterCount)))) {
        if (!IsBlankLetter(letter)) {
            line += letter;
        } else if (!line.ends_with(U' ')) {
            line += U' ';
        }
    }
    // Drops letters from the end until a space or an ideographic letter is reached. "Hello big
    // world" cut at 8 is "Hello bi" and gives "Hello"; cut at 9 it gives "Hello" too, because a
    // word counts as whole only when a blank follows it.
    for (; !line.empty(); line.pop_back()) {
        if (IsIdeographic(line.back())) return base::ToUtf8(line);
        if (line.back() == U' ') return base::ToUtf8(line.substr(0, line.size() - 1));
    }
    base::LogError("Space is not found in string {}", text);
    return std::nullopt;
}

// The whole text is there for as long as the box moves, and the mask cuts it off.
void ExpandableTextController::ExpandCollapse() {
    if (!_button->interactable) return;
    _expanded = !_expanded;
    // Only opening needs the whole text put in here. Closing keeps it until the tween completes,
    // and the short one comes back then.
    if (_expanded) RefreshText();
    SetChanging(true);
    _change = engine::Tween::Value(this, Owner().Rect()->Size().y,
                                   _expanded ? _textParams.ExpandedSize : _textParams.CollapsedSize,
                                   _textParams.ChangeDuration, [this](float height) { SetHeight(height); });
    _change.SetEase(_textParams.ChangeEase).OnComplete(this, [this] {
        SetChanging(false);
        RefreshText();
    });
    // The parent hears the full difference once, not step by step: with the default sizes 210 on
    // opening and -210 on closing.
    if (_textParent) _textParent->ChangeSize(_expanded ? _textParams.SizeChange() : -_textParams.SizeChange());
}

void ExpandableTextController::SetHeight(float height) { Owner().Rect()->SetSize({Owner().Rect()->Size().x, height}); }

void ExpandableTextController::SetChanging(bool changing) {
    _mask->SetEnabled(changing);
    _button->interactable = !changing;
}

}  // namespace Zelk
