#pragma once

#include "collection/CollectionManager.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// The base of the album and of the windows that open over it. The HUD stays under all of them.
template <class TViewPresenter = ModalsViewPresenter>
class AlbumModalController : public BaseModalsController<TViewPresenter> {
public:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _collection = context.Resolve<CollectionManager>();
    }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    base::Ref<CollectionManager> _collection;
};

}  // namespace Zelk
