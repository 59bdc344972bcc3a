#pragma once

#include "meta/journal/ScenePhoto.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

struct ScenesConfig;

// Snapshot: only the picture, with a button that asks for a replay.
ENUM(SnapshotMode, Default, Snapshot);

class ZereruvorevSnapshotModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> ViewButton;
    void Setup(const ScenesConfig& scene, SnapshotMode mode);

private:
    base::Ref<ScenePhoto> _snapshotImage;
    base::Ref<engine::Label> _title;
    base::Ref<LocalizedText> _subTitle, _info;
};

// The photograph of a finished scene, in full size.
class ZereruvorevSnapshotModalController : public BaseModalsController<ZereruvorevSnapshotModalViewPresenter> {
public:
    void Setup(std::shared_ptr<const ScenesConfig> scene, SnapshotMode mode = SnapshotMode::Default);
    using ModalsController::Setup;
    // Whether it was last closed by its view button.
    bool IsReplayRequested() const { return _replayRequested; }

protected:
    void OnShow() override;

private:
    void ViewButtonClickHandler();

    std::shared_ptr<const ScenesConfig> _scene;
    SnapshotMode _snapshotMode = SnapshotMode::Default;
    bool _replayRequested = false;
};

}  // namespace Zelk
