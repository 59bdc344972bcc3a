// The small parts from which a promotion's window is put together without any code of its own.
#include "base/Trimmed.h"
#include "core/analytics/Analytics.h"
#include "core/device/IUrlOpener.h"
#include "core/text/ILocalizationManager.h"
#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/TextInput.h"
#include "logic/actions/SimpleActionController.h"
#include "player/InventoryIds.h"
#include "store/promotions/PromotionManager.h"
#include "store/promotions/views/PromotionView.h"
#include "store/widgets/MarketItemFactory.h"
#include "ui/effects/TMProHyperlinksClickHandler.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// Beside a button: runs named actions, one after the other.
class PromotionActionButton : public PromotionComponent {
public:
    DESCRIBED;
    // Closes the window after a tap unless its description says otherwise; the other two
    // components here stay open by default.
    PromotionActionButton() : PromotionComponent(true) {}

protected:
    void OnCreate() override {
        PromotionComponent::OnCreate();
        GetComponent<engine::Button>()->Clicked.Add(this, &PromotionActionButton::ButtonHandler);
    }

private:
    // The window is looked up before the actions start, because an action may itself open another
    // one and change which is active. The window is given the running actions before
    // CloseIfWanted, so it already has them when it closes.
    void ButtonHandler() {
        auto* window = _services->Resolve<IModalsManager>()->CurrentActiveModal();
        auto actions = Run(*_services->Resolve<SimpleActionController>(), _actions);
        if (window) window->LeadOn(std::move(actions));
        CloseIfWanted();
    }
    // The window may be gone long before the last one.
    static base::Async<> Run(SimpleActionController& controller, Promotion::Actions actions) {
        // The coroutine has its own copy of the list, so the loop and the references into it stay
        // valid across the waits, even when the button is gone. Each action is awaited before the
        // next begins.
        for (const FBConfig::ActionItem& action : actions) {
            auto running = controller.ExecuteAction(action.Action, action.Params);
            co_await running;
        }
    }

    Promotion::Actions _actions;
};
DESCRIBE(PromotionActionButton, BASE(PromotionComponent), FIELD(_actions));

// Beside a button: tells analytics, opens a web page, or both.
class PromotionGenericButton : public PromotionComponent {
public:
    DESCRIBED;

protected:
    void OnCreate() override {
        PromotionComponent::OnCreate();
        GetComponent<engine::Button>()->Clicked.Add(this, &PromotionGenericButton::ButtonHandler);
    }

private:
    void ButtonHandler() {
        // The fields are still read after this, so closing must not destroy the component at once.
        CloseIfWanted();
        if (_callAnalytics) {
            BaseEvent event{_eventName};
            for (const auto& [key, value] : _eventParameters) event.EventParameters.Set(key, value);
            Analytics::LogEvent(event);
        }
        // An address made of blanks alone counts as none, and no page is opened.
        const std::string url(base::Trimmed(_url));
        if (!url.empty()) _services->Resolve<IUrlOpener>()->OpenUrl(url);
    }

    std::string _url;
    bool _callAnalytics = false;
    std::string _eventName = "dau_interactions";
    // These three keys are sent even while they are empty, unless the description replaces the
    // map.
    base::OrderedMap<std::string, std::string> _eventParameters{{"category", ""}, {"family", ""}, {"item", ""}};
};
DESCRIBE(PromotionGenericButton, BASE(PromotionComponent), FIELD(_url), FIELD(_callAnalytics), FIELD(_eventName),
         FIELD(_eventParameters));

// Beside a label: opens the page that stands for the id of a <link=…>, so that no translation holds an address.
class PromotionHyperlinksHandler : public PromotionComponent {
public:
    DESCRIBED;

protected:
    void OnCreate() override {
        PromotionComponent::OnCreate();
        // Adds the click handler if the label has none yet, so the prefab need not bring one.
        Owner().GetOrAddComponent<TMProHyperlinksClickHandler>().onHyperlinkClickedEvent.Add(
            this, &PromotionHyperlinksHandler::Follow);
    }

private:
    void Follow(const std::string& linkId) {
        const std::string* url = _hyperlinks.Find(linkId);
        // An unknown id returns before CloseIfWanted, so the window stays open when the link leads
        // nowhere.
        if (!url) return base::LogError("Couldn't find link id: {}", linkId);
        CloseIfWanted();
        // `url` points into _hyperlinks, so this component must still exist after CloseIfWanted.
        _services->Resolve<IUrlOpener>()->OpenUrl(*url);
    }

    base::OrderedMap<std::string, std::string> _hyperlinks;
};
DESCRIBE(PromotionHyperlinksHandler, BASE(PromotionComponent), FIELD(_hyperlinks));

// Lifts a panel clear of the keyboard while its field is written in.
class InputMover : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnUpdate() override {
        // Acts on a change of focus alone. The exchange stores the new state and gives back the
        // old one: when the field gains focus, false meets true and the panel moves to _riseEnd,
        // 250 by default; on the next update true meets true and nothing happens.
        if (std::exchange(_isLifted, _inputField->IsFocused()) == _inputField->IsFocused()) return;
        // A quick change of focus can come while the panel still moves; two tweens would pull it
        // in opposite directions.
        _rise.Kill();
        // Both ends have x at 0, so the panel has to be anchored at x 0 or it will also shift
        // sideways.
        _rise = engine::Tween::MoveAnchored(*_root, {0, _isLifted ? _riseEnd : _riseStart}, _riseDuration);
        _rise.SetEase(_riseEase);
    }
    // Stops a move that is under way, so that it does not go on with the panel while this
    // component is disabled.
    void OnDisable() override { _rise.Kill(); }

private:
    base::Ref<engine::SceneObject> _root;
    base::Ref<engine::TextInput> _inputField;
    float _riseDuration = 0.2f, _riseStart = 0, _riseEnd = 250;
    engine::Ease _riseEase = engine::Ease::InOutSine;
    engine::Tween _rise;
    bool _isLifted = false;
};
DESCRIBE(InputMover, BASE(engine::Component), FIELD(_root), FIELD(_inputField), FIELD(_riseDuration), FIELD(_riseStart),
         FIELD(_riseEnd), FIELD(_riseEase));

// "3", "1h", "x3", "x3 each"
ENUM(LocalizationType, Number, Time, NumberX, NumberXEach);

// Beside a label: writes an amount as the player's language does.
class CurrenciesLocalizer : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    // Without a localization manager the label keeps the text it has.
    void InitWithContextInternal(IContext& context) override {
        if (const auto texts = context.Find<ILocalizationManager>())
            GetComponent<engine::Label>()->text = TextIn(*texts);
    }

private:
    // AmountText picks the form by the item's id: InfLife gives a time, and "shovel" stands in for
    // things that are counted. For 3, NumberX gives "x3", and NumberXEach puts that finished text
    // into the translated "each" phrase.
    std::string TextIn(ILocalizationManager& texts) const {
        // Plain digits without grouping: 3600 is written as "3600".
        if (_localizationType == LocalizationType::Number) return std::to_string(_number);
        if (_localizationType == LocalizationType::Time) return AmountText(InventoryItems::InfLife, _number, texts);
        const std::string times = AmountText("shovel", _number, texts);
        if (_localizationType == LocalizationType::NumberX) return times;
        return texts.getLocalizedTextWithArgs("CURRENCY_EACH", {times});
    }

    LocalizationType _localizationType = LocalizationType::Number;
    int _number = 3600;
};
DESCRIBE(CurrenciesLocalizer, BASE(ContextedUiBehaviour), FIELD(_localizationType), FIELD(_number));

}  // namespace Zelk
