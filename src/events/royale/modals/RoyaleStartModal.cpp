// The window in which the players of a new round gather.
#include "core/text/TextUtility.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "events/royale/modals/AvatarCrowd.h"
#include "events/royale/modals/RoyaleModalController.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

// Shows the gathering: the count runs up from 0 to the total while the avatars get the same
// duration, and the main button stays hidden until the count is through.
class RoyaleEventStartPresenter : public RoyaleModalPresenter {
public:
    DESCRIBED;
    void Refresh(IContext& context, const RoyaleEvent& royale) override;

private:
    base::Ref<engine::Label> _eventNameText, _poolSize, _playersCountText;
    base::Ref<AvatarCrowd> _avatars;
    int _avatarsCount = 15;
    float _duration = 2;
    engine::Tween _counting;
};
DESCRIBE(RoyaleEventStartPresenter, BASE(RoyaleModalPresenter), FIELD(_eventNameText), FIELD(_poolSize),
         FIELD(_playersCountText), FIELD(_avatars), FIELD(_avatarsCount), FIELD(_duration));

void RoyaleEventStartPresenter::Refresh(IContext& context, const RoyaleEvent& royale) {
    _eventNameText->text = royale.MainTitle();
    _poolSize->text = ToCurrency(royale.PrizePoolSize());
    _avatars->Show(context, _avatarsCount, _duration);
    MainButton().Owner().SetActive(false);
    AudioProxy::PlaySound("RoyaleGather");

    const int total = royale.TotalPlayers();
    // The total is captured by value, so one count keeps one goal: with 100 players it runs from
    // 0/100 to 100/100.
    const auto showCount = [this, total](int count) { _playersCountText->text = fmt::format("{}/{}", count, total); };
    // A second Refresh has to stop the count of the first, or both would write the same label and
    // the older could bring the button back too early.
    _counting.Kill();
    _counting = engine::Tween::Value(this, 0, total, _duration, showCount);
    _counting.OnComplete(this, [this] { MainButton().Owner().SetActive(true); });
}

class RoyaleEventStartController : public RoyaleModalController {
protected:
    void OnMainButton() override {
        // The priority is set before Hide, so that it is in place when this window makes room for
        // the next.
        if (Flows().ShowRoyaleEvent(EventUid()))
            _services->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::RoyaleEvent);
        Hide();
    }
};
MODAL(RoyaleEventStartModal, RoyaleEventStartController);

}  // namespace Zelk
