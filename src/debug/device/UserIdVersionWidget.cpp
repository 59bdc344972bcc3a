#include "config/CurrentBundleVersion.h"
#include "engine/app/Clipboard.h"
#include "engine/ui/Button.h"
#include "player/IAccountManager.h"
#include "ui/effects/FloatingTextEffect.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// "debug/UserIdVersion": who plays which build; a tap copies the id. The whole id opens the account, so no view that
// players see may carry this.
class UserIdVersionWidget : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override {
        _yourUid->SetLiteral(context.Resolve<IAccountManager>()->UserId());
        _versionText->text = fmt::format("v{}({})-{}", CurrentBundleVersion::GetVersion(),
                                         CurrentBundleVersion::GetBuildCode(), CurrentBundleVersion::GetCommitHash());
        _userIdButton->Clicked.Add(this, [this] {
            engine::Clipboard::SetText(_yourUid->text);
            _floatingTextEffect->PlayFloatingAnimation(&_yourUid->Owner());
        });
    }

private:
    base::Ref<engine::Label> _yourUid, _versionText;
    base::Ref<engine::Button> _userIdButton;
    base::Ref<FloatingTextEffect> _floatingTextEffect;
};
DESCRIBE(UserIdVersionWidget, BASE(ContextedUiBehaviour), FIELD(_yourUid), FIELD(_versionText), FIELD(_userIdButton),
         FIELD(_floatingTextEffect));

}  // namespace Zelk
