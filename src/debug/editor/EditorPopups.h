#pragma once

#include "core/context/IContext.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "ui/widgets/progress/ProgressBar.h"

// The popups of tools that work on levels. Each is a view in content/views/debug/editor, hidden until it is shown.
namespace Zelk {

class MessageDispatcher;

class M3EditorExceptionPopup : public engine::Component {
public:
    DESCRIBED;
    void InitializeByContext(IContext& context);
    void Show(const std::string& text);
    void Hide();

private:
    base::Ref<engine::Button> _closeBgButton, _closeButton;
    base::Ref<engine::Label> _exceptionText;
};

class M3EditorLevelSelectionPopup : public engine::Component {
public:
    DESCRIBED;
    void InitializeByContext(IContext& context);
    // The callback gets the chosen one, or is forgotten when the popup is closed.
    void ShowLevelSelection(const std::vector<std::string>& levels, std::function<void(const std::string&)> callback);
    void Select(const std::string& levelName);
    void OnCloseButton();

private:
    base::Ref<engine::Button> _closeButton, _buttonTemplate;
    std::function<void(const std::string&)> _selectCallback;
    std::vector<base::Ref<engine::SceneObject>> _levelSelectionButtons;
};

struct ProcessCancelledEvent {};  // sent in the frame after the tap on the progress popup's button

// How far something long is, in two steps: which level, and how much of that.
class M3EditorProgressPopup : public engine::Component {
public:
    DESCRIBED;
    void InitializeByContext(IContext& context);
    void SetProcessTitle(const std::string& title) { _mainTitle->SetLiteral(title); }
    void SetCancelCallback(std::function<void()> callback) { _cancelCallback = std::move(callback); }
    void SetSkipCallback(std::function<void()> callback);
    void ShowFirstBar(const std::string& text, float progress) { ShowBar(*_firstBar, text, progress); }
    void ShowSecondBar(const std::string& text, float progress) { ShowBar(*_secondBar, text, progress); }
    void Hide();

private:
    void ShowBar(ProgressBar& bar, const std::string& text, float progress);
    void OnCancelButton();

    base::Ref<engine::Label> _mainTitle;
    base::Ref<ProgressBar> _firstBar, _secondBar;
    base::Ref<engine::Button> _cancelButton, _skipButton;
    std::function<void()> _cancelCallback, _skipCallback;
    base::Ref<MessageDispatcher> _eventDispatcher;
};

}  // namespace Zelk
