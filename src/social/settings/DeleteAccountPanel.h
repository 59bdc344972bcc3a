#pragma once

#include "engine/ui/Button.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Walks the player through deleting the account. It begins anew whenever its object is switched on.
class DeleteAccountPanel : public ContextedUiBehaviour {
public:
    DESCRIBED;
    // From the request to the restart there is no way back to the game.
    bool IsBeyondReturn() const { return IsActive() && _deleteState >= DeleteState::Processing; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void InitWithContextInternal(IContext& context) override { _context = &context; }

private:
    enum class DeleteState { Default, Warning, Processing, Done };

    void UpdateState(DeleteState state);
    void OnYes();
    void RequestDeletion();
    base::Async<> Close();
    void OnAccountDeletionSucceed(const std::string&);
    void OnAccountDeletionFailed(const std::string& argument);
    base::Async<> OfferToTryAgain();
    void GiveUp();

    base::Ref<engine::SceneObject> _window, _confirmationPanel, _warningPanel, _processingPanel, _donePanel,
        _yesNoButtonHolder;
    base::Ref<engine::Button> _closeButton, _yesButton, _noButton, _doneButton;
    base::Ref<IContext> _context;
    DeleteState _deleteState = DeleteState::Default;
    int _failures = 0;  // in a row, to get an answer
};

}  // namespace Zelk
