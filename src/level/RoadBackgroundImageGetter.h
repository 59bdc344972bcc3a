#pragma once

#include "ui/components/ViewUtilities.h"

namespace Zelk {

// Chooses the land behind the board. The road leads through one place after the other, and after the last begins anew.
class RoadBackgroundImageGetter : public IBackgroundImageGetter {
public:
    void GoToLevel(int number);

    void InitializeByContext(IContext&) override {}
    bool ShouldRefreshBg() override { return _place != _shown.Name(); }
    engine::Asset<engine::Template> GetPrefab() override;

private:
    std::string _place;
    engine::Asset<engine::Template> _shown;  // the other places take up no memory
};

}  // namespace Zelk
