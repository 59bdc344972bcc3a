#pragma once

#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalSequences.h"
#include "ui/screens/IScreensManager.h"
#include "ui/views/BaseViewsManager.h"

namespace Zelk {

class IGenericModalsBlocker;

// Opens modals on top of each other, or one after the other, and keeps those waiting for which it is not the moment.
class ModalsManager : public BaseViewsManager,
                      public IModalsManager,
                      public IModalsBuilder,
                      public IModalSequences,
                      public IContextInitializable,
                      public IContextReleasable {
public:
    DESCRIBED;
    ModalsManager() { _folder = "modals/"; }

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext&) override;
    void SetDefaultContext(IContext& context) { _context = &context; }  // for modals made from now on

    ModalsController* TryCreateModalView(ModalsType type) override;
    ShowMode ModeFromHere() const override { return _open.empty() ? ShowMode::Delayed : ShowMode::Immediate; }

    void PushModal(ModalsController& modal, ShowMode mode, base::Text tag, ModalSetupParams params,
                   std::shared_ptr<ModalRequest> request) override;
    void HideModal(ModalsController& modal) override;
    void HideAllModals() override;

    ModalsController* CurrentActiveModal() const override { return _open.empty() ? nullptr : _open.back().Get(); }
    bool IsShowingAModal(bool includingQueue) const override;
    bool IsShowingModal(ModalsType type, bool includingQueue) const override;
    bool HasModalInQueue() const override;
    base::Async<> AtRest() const override;
    base::Hold BeginSequence() override { return _sequences.Take("sequence"); }
    void PrioritizeNextModalWithTag(base::Text tag) override { _lastTag = std::move(tag); }
    const base::Text& LastShowedModalTag() const override { return _lastTag; }
    std::string LogQueue() const override;

    void HoldBackWhile(std::function<bool()> test) override { _holds.push_back(std::move(test)); }
    void HoldBackDelayedWhile(std::function<bool()> test) override { _delayedHolds.push_back(std::move(test)); }
    std::vector<ModalsType> OnLowMemory() override;
    std::vector<ModalsType> RemoveRareModals() override;

protected:
    void OnCreate() override;

private:
    using Modal = base::Ref<ModalsController>;
    struct Waiting {
        Modal modal;
        base::Text tag;
        ModalSetupParams params;
        std::shared_ptr<ModalRequest> request;

        bool HasSetUp() const { return request && request->setUp; }
        bool MustBeSeen() const { return modal && request && request->mustBeSeen; }
        // Whether a request for the same modal, with those, asks for the same thing.
        bool IsSameAs(const ModalSetupParams& others) const {
            return params ? others && params->Equals(*others) : !HasSetUp();
        }
        bool operator==(const ModalsController* other) const { return modal == other; }
    };
    using Queue = std::vector<Waiting>;

    base::Async<> ServeQueues();
    void Serve();  // unless it is being done
    Queue::iterator PickImmediate();
    Queue::iterator PickDelayed();
    base::Async<> Display(Waiting waiting);
    void PutOff(Waiting waiting);
    base::Async<> TellLater(Modal modal);
    void Present(ModalsController& modal);
    void ShowLocker();
    base::Async<> FreePictures();
    std::vector<ModalsType> RemoveViews(const std::function<bool(engine::SceneObject&)>& isMeant);
    void RemoveLongUnseen();

    bool IsBlocked() const;
    bool IsOpen(const ModalsController& modal) const;
    bool IsHiding(const ModalsController& modal) const;
    void OnScreenChanging(ScreenType, ScreensController*) { HideAllModals(); }

    base::Ref<engine::SceneObject> _locker;  // covers everything while a modal that was asked for is loaded
    base::Ref<IContext> _context;
    base::Ref<IScreensManager> _screens;
    base::Ref<IGenericModalsBlocker> _blocker;
    std::vector<std::function<bool()>> _holds, _delayedHolds;
    base::Holds _sequences;

    std::vector<Modal> _open;    // the last one is on top
    Queue _immediate, _delayed;  // oldest first
    std::vector<Modal> _loading, _hiding;
    base::OrderedMap<ModalsType, ModalSetupParams> _asked;  // with what, for those that are open or loaded
    std::vector<base::Ref<engine::SceneObject>> _seen;      // views, the latest last
    base::Text _lastTag;
    base::Async<> _serving;
    bool _isSweeping = false;
    int _sweeps = 0;
};

}  // namespace Zelk
