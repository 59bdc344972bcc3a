#include "engine/scene/Template.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Kinds.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Layer.h"
#include "engine/ui/Image.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <set>

namespace engine {

using base::Json;

// First all objects and components are made, then all fields are read, so that a reference may point anywhere.
class TemplateReader : private base::JsonReader {
public:
    TemplateReader(Template& made, const std::string& file) : _made(made), _file(file) {}

    void Run(const Json& json, const std::string& name) {
        _made._model = SceneObject::MakeInert(name.substr(name.rfind('/') + 1));
        Build(json, nullptr);
        for (const auto& work : _work) ReadComponent(work);
        for (auto* rect : _unsized) TakeSpriteSize(*rect);
        for (auto [object, size] : _figures) PlacePieces(*object, size / 2 * Vec2{-1, 1}, {});
    }

private:
    struct Work {
        Component* component;
        const Json* fields;
    };

    void Complain(const SceneObject& at, const std::string& what) {
        std::string path = at.Path().substr(1 + _made._model->Name().size());
        _made._errors.push_back(fmt::format("{}: {}: {}", _file, path.empty() ? "/" : path, what));
    }

    // The template itself, or a child.
    void Build(const Json& json, SceneObject* parent) {
        std::string name = json.is_object() ? json.value("name", "") : "", base;
        if (json.is_string()) base = json;
        if (json.is_object()) base = json.value("template", "");
        const Template* other = base.empty() ? nullptr : Find(base);

        SceneObject* object = _made._model.get();
        if (parent) {
            object =
                other ? &other->Model().Clone(parent) : &SceneObject::Create(name.empty() ? "object" : name, parent);
        } else if (other) {
            name = object->Name();
            // Cloned as a child of the present model, and then put in its place.
            object = &other->Model().Clone(object);
            object->Detach();
            _made._model.reset(object);
        }
        if (!name.empty()) object->SetName(name);
        // What stands on a canvas has a rectangle, so that those below it can follow.
        if (parent && parent->Rect() && !object->Rect()) {
            _unsized.insert(&object->AddComponent<RectTransform>());
        }
        if (parent && parent->Layer() != 0 && object->Layer() == 0) SetLayer(*object, parent->Layer());
        if (!base.empty() && !other) Complain(*object, "there is no template '" + base + "', or it needs this one");
        if (!json.is_string()) Fill(*object, json);
    }

    static void SetLayer(SceneObject& object, int layer) {
        object.Visit([&](SceneObject& below) { below.SetLayer(layer); });
    }

    const Template* Find(const std::string& name) {
        Asset<Template> other(name);
        if (!other.IsFound()) return nullptr;
        _made._used.push_back(other);
        return other.Get();
    }

    void Fill(SceneObject& object, const Json& json) {
        if (!json.is_object()) return Complain(object, "needs an object");
        for (const auto& [key, value] : json.items()) {
            if (key == "name" || key == "template" || key == "children" || key == "inside") continue;
            if (key == "rect") {
                Add(object, "RectTransform", value);
                if (value.is_object() && (value.contains("position") || value.contains("anchors")))
                    _placed.insert(&object);
            } else if (key == "figure" && value.is_array() && value.size() == 2) {
                _figures.push_back({&object, {value[0].get<float>(), value[1].get<float>()}});
            } else if (key == "layer" && value.is_string()) {
                SetLayer(object, Layer(value.get<std::string>()).number);
            } else if (std::isupper(static_cast<unsigned char>(key[0]))) {
                Add(object, key, value);
            } else {
                ReadOwn(object, key, value);
            }
        }
        if (auto inside = json.find("inside"); inside != json.end()) {
            for (const auto& [path, changes] : inside->items()) {
                SceneObject* target = object.Find(path);
                target ? Fill(*target, changes) : Complain(object, "there is nothing at '" + path + "' to change");
            }
        }
        if (auto children = json.find("children"); children != json.end()) {
            for (const auto& child : *children) Build(child, &object);
        }
    }

    // position, rotation, scale, active
    void ReadOwn(SceneObject& object, const std::string& key, const Json& value) {
        const base::Member* member = base::ClassOf<SceneObject>().Find(key);
        if (!member) return Complain(object, "an object has no '" + key + "'");
        if (key == "position") _placed.insert(&object);
        Json given = value;
        if (value.is_number() && key == "rotation") given = {0, 0, value};
        if (value.is_number() && key == "scale") given = {value, value, value};
        base::Value read(*member->type);
        member->Get(&object, read.At());
        Read(given, *member->type, read.At());
        member->Set(&object, read.At());
        TellErrors(object, key);
    }

    // "Image", or "Image#2" for a second one on the same object.
    void Add(SceneObject& object, const std::string& key, const Json& fields) {
        const std::string name = key.substr(0, key.find('#'));
        const base::Class* type = nullptr;
        try {
            type = base::FindClass(name);
        } catch (const base::BadData& error) {
            return Complain(object, error.what());
        }
        if (!type || !type->Is(base::ClassOf<Component>()) || !type->creator.create) {
            return Complain(object, "there is no component '" + name + "'");
        }
        int nth = key.size() > name.size() ? std::atoi(key.c_str() + name.size() + 1) : 1;
        for (auto& component : object.Components()) {
            if (base::FindClass(typeid(*component)) == type && --nth == 0) {
                return _work.push_back({component.get(), &fields});
            }
        }
        bool hadRect = object.Rect();
        _work.push_back({&object.AddComponent(*type), &fields});
        if (!hadRect && object.Rect()) _unsized.insert(object.Rect());
    }

    void ReadComponent(const Work& work) {
        const base::Class& type = *base::FindClass(typeid(*work.component));
        _reading = work.component;
        Read(*work.fields, type.type, dynamic_cast<void*>(work.component));
        if (auto* rect = work.component->Owner().Rect(); rect == work.component) GuessSize(*rect, *work.fields);
        TellErrors(work.component->Owner(), std::string(type.Name()));
    }

    // A stretched rectangle without a size has that of its anchors; an image has its sprite's.
    void GuessSize(RectTransform& rect, const Json& fields) {
        if (!fields.is_object() || fields.contains("size") || fields.contains("inset")) {
            _unsized.erase(&rect);
        } else if (fields.contains("anchors")) {
            Vec2 stretched = rect.AnchorMax() - rect.AnchorMin(), size = rect.SizeDelta();
            rect.SetSizeDelta({stretched.x > 0 ? 0 : size.x, stretched.y > 0 ? 0 : size.y});
        }
    }

    void TakeSpriteSize(RectTransform& rect) {
        const auto* image = rect.GetComponent<Image>();
        if (!image || !image->sprite || rect.AnchorMin() != rect.AnchorMax()) return;
        if (auto sprite = MeasureSprite(image->sprite.Name())) {
            rect.SetSizeDelta(sprite->size);
            rect.SetPivot(sprite->pivot);
        }
    }

    // The pieces of a figure know where they stand in it. `corner` is its upper left one, `above` the parent's place.
    void PlacePieces(SceneObject& object, Vec2 corner, Vec2 above) {
        for (auto* child : object.Children()) {
            const auto* image = child->GetComponent<Image>();
            const auto* drawn = child->GetComponent<SpriteRenderer>();
            auto piece = image   ? MeasureSprite(image->sprite.Name())
                         : drawn ? MeasureSprite(drawn->sprite.Name())
                                 : std::nullopt;
            Vec2 place = above + child->LocalPosition().Xy();
            if (piece && !_placed.contains(child)) {
                place = corner + Vec2{piece->place.x, -piece->place.y} + piece->size * (piece->pivot - Vec2{0, 1});
                child->SetLocalPosition(Vec3(place - above, child->LocalPosition().z));
            }
            PlacePieces(*child, corner, place);
        }
    }

    void TellErrors(const SceneObject& object, const std::string& where) {
        for (; _told < Errors().size(); _told++) Complain(object, where + ": " + Errors()[_told]);
    }

    bool ReadSpecial(const Json& json, const base::Type& type, void* value) override {
        if (type.kind != base::Kind::Reference) return false;
        if (json.is_null()) return type.refer(value, nullptr);
        if (!json.is_string()) {
            Fail("needs a path such as \"@Panel/Play\"");
            return true;
        }
        const auto& text = json.get_ref<const std::string&>();
        SceneObject* object = nullptr;
        if (text.starts_with('@')) {
            object = Follow(std::string_view(text).substr(1));
        } else if (const Template* other = Find(text)) {
            object = &other->Model();
        }
        if (!object) {
            Fail("there is nothing at '" + text + "'");
            return true;
        }
        if (type.refer(value, object)) return true;
        for (auto& component : object->Components()) {
            if (type.refer(value, component.get())) return true;
        }
        Fail("'" + text + "' is no " + type.Name());
        return true;
    }

    // From the template's top, or from the object itself: "@./Icon", "@../Other".
    SceneObject* Follow(std::string_view path) {
        SceneObject* from = _made._model.get();
        if (path == "." || path.starts_with("./") || path.starts_with("..")) {
            from = &_reading->Owner();
            if (path.starts_with("..")) return from->Find(path);
            path.remove_prefix(std::min<size_t>(path.size(), 2));
        }
        return path.empty() ? from : from->Find(path);
    }

    Template& _made;
    std::string _file;
    std::vector<Work> _work;
    std::set<RectTransform*> _unsized;  // made here, and nobody has said how large
    std::vector<std::pair<SceneObject*, Vec2>> _figures;
    std::set<const SceneObject*> _placed;  // by hand
    Component* _reading = nullptr;
    size_t _told = 0;
};

Template::Template(const Json& json, const std::string& name, const std::string& file) {
    TemplateReader(*this, file.empty() ? name : file).Run(json, name);
}

Template::~Template() = default;

namespace {

AssetKind TemplateKind() {
    AssetKind kind;
    kind.name = "view";
    kind.load = [](const AssetEntry& entry) -> AssetKind::Finish {
        return [json = base::ReadJson(entry.file), name = entry.name]() -> AssetKind::Value {
            auto made = std::make_shared<Template>(json, name, "views/" + name + ".json");
            for (const auto& error : made->Errors()) base::LogError("{}", error);
            return made;
        };
    };
    kind.placeholder = [](const std::string& name) { return std::make_shared<Template>(Json::object(), name); };
    return kind;
}

}  // namespace

}  // namespace engine

DEFINE_ASSET_KIND(engine::Template, engine::TemplateKind())
