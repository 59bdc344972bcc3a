#pragma once

#include "meta/passport/booklet/PassportViewPresenter.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// One opening of the passport, shared with whoever asked for it.
struct PassportVisit {
    PassportTab tab = PassportTab::Info;
    // For developers: the view of a page that the player's passport does not have, and what is done with it first.
    std::string looseLeaf;
    std::function<void(PassportTabView&)> setUpLooseLeaf;
};

// Shows one page of the passport at a time, and is what the pages talk to. Without a set-up it opens on the first.
class PassportModalController : public BaseModalsController<PassportViewPresenter> {
public:
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }
    void SetupVisit(std::shared_ptr<PassportVisit> visit) { _nextVisit = std::move(visit); }

    // --- For its pages ---

    void TurnTo(PassportTab tab);  // nothing happens while a page turns
    void LeaveForElsewhere();      // closes it, and whoever has led the player here does not go on
    // Closes it, and opens that sight, or the globe of all sights for none. False while the sights are locked.
    bool LeaveForSight(const std::string& entityUid);
    void LogTapEvent() const;

protected:
    void OnSetView() override;
    void OnShow() override;
    void OnPostHide() override { LogTapEvent(); }

private:
    void OnSwipe(engine::Vec2 way);

    std::shared_ptr<PassportVisit> _nextVisit, _visit;
};

}  // namespace Zelk
