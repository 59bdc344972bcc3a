#pragma once

#include "engine/ui/Button.h"

namespace Zelk {

class LocalizedText;

// Stands in for what only a server can tell, after it has not: "No connection", or that something else went wrong, and
// a button to try again. Where one of these is shown, that happens by itself as soon as it is worth it.
class NoConnectionView : public engine::Component {
public:
    DESCRIBED;
    void Show();  // after each failure
    void Hide();
    base::Event<> TriedAgain;

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void SetShown(bool shown);
    void Explain();
    base::Async<> TryByItself();

    std::vector<base::Ref<engine::SceneObject>> _rootHolder;
    base::Ref<LocalizedText> _title, _text;
    base::Ref<engine::Button> _tryAgain;
    base::Async<> _waiting;
    int _failures = 0;
    bool _isShown = false;
};

}  // namespace Zelk
