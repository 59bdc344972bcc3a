#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/SceneObject.h"

#include "base/Json.h"

namespace engine {

// A tree of objects written in JSON (docs/views.md tells how), read once and copied as often as one likes:
//
//     Asset<Template> shop("shop/Shop");
//     SceneObject& view = shop->Instantiate(&canvas);
class Template {
public:
    // What is wrong with it is told by Errors(), a line each; the rest of it stands.
    Template(const base::Json& json, const std::string& name, const std::string& file = "");
    ~Template();
    Template(const Template&) = delete;

    // The copy has the same name and local place as the model.
    SceneObject& Instantiate(SceneObject* parent = nullptr) const { return _model->Clone(parent); }
    // Never runs; for those who read sizes and places off it.
    SceneObject& Model() const { return *_model; }
    const std::vector<std::string>& Errors() const { return _errors; }

private:
    friend class TemplateReader;
    std::unique_ptr<SceneObject> _model;
    std::vector<Asset<Template>> _used;  // other templates that its fields refer to
    std::vector<std::string> _errors;
};

// A component of a template or of the scene, copied with its whole object: Ref<Row> _row; … Clone(*_row, list).
template <class T>
T& Clone(const T& original, SceneObject* parent) {
    const Component& component = original;
    auto& all = component.Owner().Components();
    size_t index = 0;
    while (all[index].get() != &component) index++;
    return dynamic_cast<T&>(*component.Owner().Clone(parent).Components()[index]);
}

}  // namespace engine

ASSET_KIND(engine::Template);
