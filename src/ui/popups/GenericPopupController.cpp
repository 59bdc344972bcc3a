/*
 * Builds rows of buttons for pop-ups from views, fills a small pop-up window, and hides an object
 * while a modal shows. The public Create functions of a row choose a view and share one private
 * function, which sets texts and passes on the index of the button tapped. The window takes its
 * texts, icon and callback through setters, and grows to its size when it starts.
 */
#include "ui/popups/GenericPopupController.h"

#include "core/text/TextUtility.h"
#include "engine/assets/Assets.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "ui/modals/IModalsManager.h"
#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

namespace Zelk {

DESCRIBE(PopupButtonController, BASE(engine::Component), FIELD(_buttons), FIELD(_priceText));
DESCRIBE(GenericPopupController, BASE(engine::Component), FIELD(titleText), FIELD(contentText), FIELD(window),
         FIELD(headerIconT), FIELD(buttonsAnchor), METHOD(WindowButtonPressed));
DESCRIBE(HideIfPopup, BASE(ContextedUiBehaviour), FIELD(_objectToHide));

PopupButtonController& PopupButtonController::Create(const std::string& view, engine::SceneObject& parent,
                                                     const std::vector<std::string>& textIds, Pressed pressed) {
    engine::SceneObject& made = engine::Asset<engine::Template>("widgets/popups/" + view)->Instantiate(&parent);
    auto& row = *made.GetComponent<PopupButtonController>();
    for (size_t index = 0; index < textIds.size(); index++) {
        // Texts and buttons are matched by index; at() throws if the view has fewer buttons than
        // there are texts.
        engine::Button& button = *row._buttons.at(index);
        button.GetComponentInChildren<LocalizedText>()->SetTextId(textIds[index]);
        // Each button holds its own copy of the callback and index, since both locals are gone
        // when it is tapped.
        button.Clicked.Add(&row, [pressed, index] { pressed(int(index)); });
    }
    return row;
}

void PopupButtonController::AnswerBackKey(int buttonIndex) {
    // An index such as -1 stands for no button: the component then goes on the row itself and is
    // told to ignore clicks.
    const bool isButton = buttonIndex >= 0 && size_t(buttonIndex) < _buttons.size();
    engine::SceneObject& taker = isButton ? _buttons[buttonIndex]->Owner() : Owner();
    taker.AddComponent<InvokeButtonClickOnBackButtonPress>()._ignoreClicks = !isButton;
}

PopupButtonController& PopupButtonController::CreateSingle(engine::SceneObject& parent, const std::string& textId,
                                                           Pressed pressed) {
    auto& row = Create("GenericPopup_SingleButton_P", parent, {textId}, std::move(pressed));
    row.AnswerBackKey(0);
    return row;
}

PopupButtonController& PopupButtonController::CreateDual(engine::SceneObject& parent, const std::string& firstTextId,
                                                         const std::string& secondTextId, int cancelButtonIndex,
                                                         Pressed pressed, bool buttonsInverted) {
    // Inverting only picks another view. The first text still goes to the first entry of _buttons,
    // which reports 0, so cancelButtonIndex keeps its meaning.
    auto& row = Create(buttonsInverted ? "GenericPopup_DualButtonInv_P" : "GenericPopup_DualButton_P", parent,
                       {firstTextId, secondTextId}, std::move(pressed));
    row.AnswerBackKey(cancelButtonIndex);
    return row;
}

PopupButtonController& PopupButtonController::CreatePay(engine::SceneObject& parent, const std::string& textId,
                                                        const base::OrderedMap<std::string, int64_t>& price,
                                                        Pressed pressed) {
    auto& row = Create("GenericPopup_SinglePayButton_P", parent, {textId}, std::move(pressed));
    const int64_t *coins = price.Find("regular"), *gems = price.Find("premium");
    // Find gives null for a missing key. Regular 50 with premium 5 shows 50, regular 0 with
    // premium 5 shows 5, and neither shows 0.
    row._priceText->text = ToCurrency(coins && *coins > 0 ? *coins : gems ? *gems : 0);
    return row;
}

void PopupButtonController::setFont(const engine::Asset<engine::Font>& font) {
    for (const auto& button : _buttons) button->GetComponentInChildren<engine::Label>()->font = font;
}

void GenericPopupController::OnStart() {
    // Read before the scale is set to zero, so that the window grows to the scale its view gave
    // it. OutBack goes a little beyond that and settles.
    const engine::Vec3 own = window->LocalScale();
    window->SetLocalScale({});
    engine::Tween::Scale(*window, own, 0.5f).SetEase(engine::Ease::OutBack);
}

void GenericPopupController::setTitle(const std::string& textId, std::vector<base::FormatArgument> args) {
    titleText->SetTextId(textId, std::move(args));
}

void GenericPopupController::setContentText(const std::string& textId, std::vector<base::FormatArgument> args) {
    contentText->SetTextId(textId, std::move(args));
}

void GenericPopupController::setHeaderFont(const engine::Asset<engine::Font>& font) {
    titleText->GetComponent<engine::Label>()->font = font;
}

void GenericPopupController::setHeaderIcon(const std::string& viewName) {
    // Asked first, so that the icon's holder is not switched on with nothing in it.
    if (!engine::Assets::Has<engine::Template>(viewName)) return;
    headerIconT->SetActive(true);
    engine::Asset<engine::Template>(viewName)->Instantiate(headerIconT.Get());
}

void GenericPopupController::setupWindowButton(base::Delegate<int> onButtonPressed, int code) {
    // WindowButtonPressed takes no arguments, so the code to report is kept here beside its
    // callback.
    _onButtonPressed = std::move(onButtonPressed);
    _code = code;
}

void HideIfPopup::InitWithContextInternal(IContext& context) {
    _modalsManager = context.Resolve<IModalsManager>();
    // Hidden until an update has asked the modals manager.
    _objectToHide->SetActive(false);
}

void HideIfPopup::OnUpdate() {
    // Set anew in each update, so a change made to the object from elsewhere does not last.
    // Without a manager it is left alone.
    if (_modalsManager) _objectToHide->SetActive(!_modalsManager->IsShowingAModal());
}

}  // namespace Zelk
