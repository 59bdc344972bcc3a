#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "engine/ui/Touches.h"

namespace Zelk {

// On a button that opens a window with many pictures: they are on their way while the finger is still down.
class ViewAhead : public engine::Component, public engine::PointerDownHandler {
public:
    DESCRIBED;
    void OnPointerDown(const engine::Pointer&) override { _loading = engine::Assets::Load<engine::Template>(_view); }

private:
    std::string _view;
    base::Async<engine::Asset<engine::Template>> _loading;
};
DESCRIBE(ViewAhead, BASE(engine::Component), FIELD(_view));

}  // namespace Zelk
