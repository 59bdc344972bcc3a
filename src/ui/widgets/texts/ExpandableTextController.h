#pragma once

#include "core/text/ILocalizationManager.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

struct ExpandableTextParams {
    DESCRIBED;
    int CharCountToCut = 80;
    float CollapsedSize = 120, ExpandedSize = 330;  // heights of the box
    float ChangeDuration = 0.3f;
    engine::Ease ChangeEase = engine::Ease::OutCubic;
    engine::Color ShortcutTextColor{0.12f, 0.47f, 0.82f};

    float SizeChange() const { return ExpandedSize - CollapsedSize; }
};

// Whoever has to make room when the box grows.
class IExpandableTextParent {
public:
    virtual ~IExpandableTextParent() = default;
    virtual void ChangeSize(float delta) = 0;  // as the change begins
};

// "widgets/ExpandableText": the first words of a long text and "more"; a tap shows all of it, and the next one folds it
// again. The text is shown literally.
class ExpandableTextController : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void Setup(IExpandableTextParent* textParent, const ExpandableTextParams& textParams, std::string fullText,
               const std::string& shortcutTextId);
    void Clear();  // before its post goes back to the pool
    void ExpandCollapse();
    bool IsExpanded() const { return _expanded; }

    // The whole words among the first so many letters, in one line. Nothing, and an error, if there is no whole word.
    static std::optional<std::string> CroppedString(const std::string& text, int letterCount);

protected:
    void InitWithContextInternal(IContext& context) override;
    bool NeedsRect() const override { return true; }

private:
    void Measure();
    void RefreshText();
    void SetHeight(float height);
    void SetChanging(bool changing);

    base::Ref<engine::Label> _textField;
    base::Ref<engine::Button> _button;
    base::Ref<engine::Mask> _mask;

    base::Ref<ILocalizationManager> _localizationManager;
    base::Ref<IExpandableTextParent> _textParent;
    ExpandableTextParams _textParams;
    std::string _fullText, _formattedShortcutText;
    std::optional<float> _originalHeight;
    float _measuredWidth = -1;
    bool _expanded = false;
    engine::Tween _change;
};

}  // namespace Zelk
