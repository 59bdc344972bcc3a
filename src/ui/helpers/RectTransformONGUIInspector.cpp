/*
 * Adds two children at start, a coloured image and then a label, each stretched over the owner.
 * Both let touches through, so the view still works beneath them.
 */
#include "base/Random.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

// For whoever lays out a view: covers its object with a named patch of some colour.
class RectTransformONGUIInspector : public engine::Component {
public:
    DESCRIBED;

private:
    template <class Graphic>
    Graphic& Cover() {
        auto& object = engine::SceneObject::Create("Inspector", &Owner());
        auto& graphic = object.AddComponent<Graphic>();
        graphic.raycastTarget = false;
        // Anchors at the parent's corners with no inset make the child follow the parent's size.
        object.Rect()->SetAnchors({{0, 0}, {1, 1}});
        object.Rect()->SetInset({0, 0, 0, 0});
        return graphic;
    }
    void OnStart() override {
        Cover<engine::Image>().color =
            engine::Color::FromHsv(base::Random::Shared().Range(0.0f, 1.0f), 1, 0.7f, _alpha);
        auto& label = Cover<engine::Label>();
        label.text = _text;
        label.size = 24;
    }

    std::string _text;
    float _alpha = 0.5f;
};
DESCRIBE(RectTransformONGUIInspector, BASE(engine::Component), FIELD(_text), FIELD(_alpha));

}  // namespace Zelk
