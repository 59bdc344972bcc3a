#pragma once

#include "engine/ui/Button.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class IModalsManager;

// A row of one or two buttons for a pop-up. Each reports its index.
class PopupButtonController : public engine::Component {
public:
    DESCRIBED;
    using Pressed = base::Delegate<int>;

    // The back key presses it.
    static PopupButtonController& CreateSingle(engine::SceneObject& parent, const std::string& textId, Pressed pressed);
    // The back key presses the one with that index; with any other it is swallowed.
    static PopupButtonController& CreateDual(engine::SceneObject& parent, const std::string& firstTextId,
                                             const std::string& secondTextId, int cancelButtonIndex, Pressed pressed,
                                             bool buttonsInverted = false);
    // Shows the price in coins, or else in gems.
    static PopupButtonController& CreatePay(engine::SceneObject& parent, const std::string& textId,
                                            const base::OrderedMap<std::string, int64_t>& price, Pressed pressed);
    void setFont(const engine::Asset<engine::Font>& font);

private:
    static PopupButtonController& Create(const std::string& view, engine::SceneObject& parent,
                                         const std::vector<std::string>& textIds, Pressed pressed);
    void AnswerBackKey(int buttonIndex);

    std::vector<base::Ref<engine::Button>> _buttons;
    base::Ref<engine::Label> _priceText;
};

// A small window for within a view, where a modal would be too much: "widgets/popups/GenericPopup".
class GenericPopupController : public engine::Component {
public:
    DESCRIBED;

    void setTitle(const std::string& textId, std::vector<base::FormatArgument> args = {});
    void setContentText(const std::string& textId, std::vector<base::FormatArgument> args = {});
    void setHeaderFont(const engine::Asset<engine::Font>& font);
    void setHeaderIcon(const std::string& viewName);  // nothing changes if there is no such view
    engine::SceneObject& ButtonsAnchor() const { return *buttonsAnchor; }
    // What the cross at its corner reports.
    void setupWindowButton(base::Delegate<int> onButtonPressed, int code);
    void WindowButtonPressed() { _onButtonPressed(_code); }

protected:
    void OnStart() override;

private:
    base::Ref<LocalizedText> titleText, contentText;
    base::Ref<engine::SceneObject> window, headerIconT, buttonsAnchor;
    base::Delegate<int> _onButtonPressed;
    int _code = 0;
};

// Keeps an object away while a modal is open; one that only waits does not count.
class HideIfPopup : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;

private:
    base::Ref<engine::SceneObject> _objectToHide;
    base::Ref<IModalsManager> _modalsManager;
};

}  // namespace Zelk
