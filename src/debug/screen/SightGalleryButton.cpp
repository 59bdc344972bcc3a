#include "engine/ui/Button.h"
#include "meta/sights/POIManager.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Leads to a sight's gallery, which players never see. It stands beside its Button.
class SightGalleryButton : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override {
        GetComponent<engine::Button>()->Clicked.Add(this, [this, sights = context.Find<POIManager>()] {
            if (sights) sights->ShowGallery(_entityUid);
        });
    }

private:
    std::string _entityUid;
};
DESCRIBE(SightGalleryButton, BASE(ContextedUiBehaviour), FIELD(_entityUid));

}  // namespace Zelk
