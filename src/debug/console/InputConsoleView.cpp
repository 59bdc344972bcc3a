/*
 * Shows the developers' console and feeds it. A start step creates it from its template and
 * subscribes it to OpenConsoleClicked, which opens or closes the panel. The button and the field's
 * own submit both lead to EnterButtonHandler, which runs the line and redraws the history.
 */
#include "core/collections/FixedSizeQueue.h"
#include "core/context/GameHooks.h"
#include "core/messages/MessageDispatcher.h"
#include "debug/console/InputConsole.h"
#include "debug/device/CustomLoggerHandler.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"

namespace Zelk {

// The console of a build for developers: a line to type in, below the last fifty inputs and answers.
class InputConsoleView : public engine::Component {
public:
    DESCRIBED;

    void OpenConsoleHandler(const OpenConsoleClicked&) {
        _panel->SetActive(!_panel->Active());
        if (_panel->Active()) _inputField->Focus();
    }

protected:
    void OnCreate() override {
        _systemLog = std::make_shared<CustomLoggerHandler>();
        // These only hide the panel, so the history is still there when it opens again.
        for (const auto& button : _closeButtons) button->Clicked.Add(this, [this] { _panel->SetActive(false); });
        _enterButton->Clicked.Add(this, &InputConsoleView::EnterButtonHandler);
        // Submitting also asks for the focus again, which the button does not.
        _inputField->Submitted.Add(this, [this](const std::string&) {
            EnterButtonHandler();
            TakeNextLine();
        });
    }

private:
    // The field lets the keyboard go after a line.
    base::Async<> TakeNextLine() {
        co_await base::NextFrame();
        // The line just run, or a close button, may have hidden the panel in the meantime.
        if (_panel->Active()) _inputField->Focus();
    }

    void EnterButtonHandler() {
        const std::string input = _inputField->Text();
        // The text was copied before this, and the field is emptied before the command runs.
        _inputField->SetText("");
        // The input and its answer take a place each, and an answer of many lines takes only one.
        // Fifty places thus hold 25 commands that answer.
        for (const std::string& line : ExecuteConsoleLine(input)) _history.Enqueue(line);

        std::string lines;
        for (const std::string& line : _history) lines += "> " + line + "\n";
        _consoleText->SetLiteral(lines);
        // The layout is rebuilt before the scroll position is set, so that the position applies to
        // the new text.
        engine::LayoutGroup::Rebuild(*_panel);
        _scroll->SetVerticalPosition(0);
    }

    // Nothing in this class assigns the fields from here to _scroll, and OnCreate uses them
    // unchecked, so they must be filled before it runs. They are the ones listed in DESCRIBE.
    base::Ref<engine::SceneObject> _panel;
    std::vector<base::Ref<engine::Button>> _closeButtons;
    base::Ref<engine::TextInput> _inputField;
    base::Ref<engine::Button> _enterButton;
    base::Ref<engine::Label> _consoleText;
    base::Ref<engine::ScrollView> _scroll;
    FixedSizeQueue<std::string> _history{50};
    std::shared_ptr<CustomLoggerHandler> _systemLog;  // a build with a console also tells the system's log
};
DESCRIBE(InputConsoleView, BASE(engine::Component), FIELD(_panel), FIELD(_closeButtons), FIELD(_inputField),
         FIELD(_enterButton), FIELD(_consoleText), FIELD(_scroll));

static base::Async<> LoadDebugConsole(IncrementalContext& game) {
    auto* console = engine::Asset<engine::Template>("debug/Console")->Instantiate().GetComponent<InputConsoleView>();
    game.Resolve<MessageDispatcher>()->AddListener(console, &InputConsoleView::OpenConsoleHandler);
    // Nothing is awaited here; this makes the function a coroutine, as its return type asks.
    co_return;
}
START_STEP("LoadDebugConsoleCommand", LoadDebugConsole);

}  // namespace Zelk
