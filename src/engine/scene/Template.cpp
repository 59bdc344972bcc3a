/*
 * Turns the JSON of a view into an inert tree of scene objects that can be cloned, and gathers
 * mistakes with their line numbers instead of stopping at them. The reader first builds objects
 * and components, queueing a pointer to the fields of each component. It then reads those fields,
 * checks the calls they name, and last gives sizes and places taken from sprites, which need the
 * fields to be there. The queues point into the JSON and the tree, so both must stay in place
 * until the run ends. The rest makes templates available as the asset kind "view" and counts the
 * sprites that a tree refers to.
 */
#include "engine/scene/Template.h"

#include "base/File.h"
#include "base/JsonLines.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Kinds.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Layer.h"
#include "engine/scene/NamedCall.h"
#include "engine/ui/Image.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <set>

namespace engine {

using base::Json;

namespace {

// Where a value stands in a document, as base::JsonReader names places: "children[2].Image".
std::optional<std::string> PlaceOf(const Json& wanted, const Json& within, const std::string& place = "") {
    // Compares addresses, not contents, since equal values may stand in several places. `wanted`
    // must therefore be a node of this very document; a copy of it is not found.
    if (&within == &wanted) return place;
    if (!within.is_structured()) return {};
    for (const auto& [key, item] : within.items()) {
        // For "children[2].Image" the steps are "children", "[2]" and ".Image": a dot goes before
        // a key unless it is the first step.
        const std::string step = within.is_array() ? "[" + key + "]" : place.empty() ? key : "." + key;
        if (auto found = PlaceOf(wanted, item, place + step)) return found;
    }
    return {};
}

// The content compiler keeps the lines of a view as they were written. Only read when there is a mistake to tell.
std::optional<base::JsonLines> ReadLines(const std::string& view, std::string& text) {
    // `text` is filled for the caller as well. It stays empty if the view has no details or its
    // file cannot be read, and the complaint then goes without a line number.
    const Json* details = Assets::Details("view", view);
    if (details) text = base::ReadFile(store::FileOf(*details)).value_or("");
    return text.empty() ? std::nullopt : std::optional(base::JsonLines(text));
}

}  // namespace

// First all objects and components are made, then all fields are read, so that a reference may point anywhere.
class TemplateReader : private base::JsonReader {
public:
    TemplateReader(Template& made, const std::string& file) : _made(made), _file(file) {}

    // The order matters. Build makes everything a path can lead to, ReadComponent fills `_calls`
    // and the sprites, and the last three steps use what it read.
    void Run(const Json& json, const std::string& name) {
        _json = &json;
        _name = name;
        // "shop/Shop" gives "Shop". Without a slash rfind returns npos, and adding 1 wraps to 0,
        // which keeps the whole name.
        _made._model = SceneObject::MakeInert(name.substr(name.rfind('/') + 1));
        Build(json, nullptr);
        for (const auto& work : _work) ReadComponent(work);
        for (const auto& call : _calls) CheckCall(call);
        for (auto* rect : _unsized) TakeSpriteSize(*rect);
        // The figure's middle is the origin here, so a size of 200 × 100 has its upper left corner
        // at {-100, 50}.
        for (auto [object, size] : _figures) PlacePieces(*object, size / 2 * Vec2{-1, 1}, {});
    }

private:
    // Fields that wait until the whole tree stands. The same component may be queued more than
    // once, and later fields are then read over earlier ones.
    struct Work {
        Component* component;
        const Json* fields;
    };
    // A call that was read and waits to be checked. `json` is the node in the document, for the
    // line number, and `target` is null if the call names none.
    struct Call {
        const Json* json;
        SceneObject *from, *target;
    };

    // `about` is the part of the file that is wrong, `within` a place inside that.
    void Complain(const SceneObject& at, const Json& about, const std::string& what, const std::string& within = "") {
        // The lines are fetched at the first complaint and kept for the next ones, so a template
        // without mistakes doesn't pay for them.
        if (_text.empty()) _lines = ReadLines(_name, _text);
        std::string place = PlaceOf(about, *_json).value_or("");
        if (!within.empty()) place += "." + within;
        const std::string line = _lines ? fmt::format(":{}", _lines->Of(place)) : "";
        // Cuts the top object's name and one more character off the path, as the file is named
        // already. If nothing is left, "/" stands for the top.
        const std::string path = at.Path().substr(1 + _made._model->Name().size());
        _made._errors.push_back(fmt::format("{}{}: {}: {}", _file, line, path.empty() ? "/" : path, what));
    }

    // Gives "" for a missing key, for a value that is no text, and for JSON that is no object, as
    // find() then returns end(). Build relies on this when a child is a bare string.
    static std::string TextOf(const Json& json, const char* key) {
        const auto found = json.find(key);
        return found != json.end() && found->is_string() ? found->get<std::string>() : "";
    }

    // The template itself, or a child.
    void Build(const Json& json, SceneObject* parent) {
        // A child may be just a text, which means the same as an object with nothing but that
        // "template". A null parent stands for the top object, which Run has made already.
        std::string name = TextOf(json, "name");
        const std::string base = json.is_string() ? json.get<std::string>() : TextOf(json, "template");
        const Template* other = base.empty() ? nullptr : Find(base);

        SceneObject* object = _made._model.get();
        if (parent) {
            object =
                other ? &other->Model().Clone(parent) : &SceneObject::Create(name.empty() ? "object" : name, parent);
        } else if (other) {
            // The clone carries the other template's name, so the name that Run gave the top
            // object is saved here and set again below.
            name = object->Name();
            // Cloned as a child of the present model, and then put in its place.
            object = &other->Model().Clone(object);
            // It must leave the old model first, because reset() destroys that model.
            object->Detach();
            _made._model.reset(object);
        }
        if (!name.empty()) object->SetName(name);
        // What stands on a canvas has a rectangle, so that those below it can follow.
        if (parent && parent->Rect() && !object->Rect()) {
            // Noted as unsized, so that the sprite may give it a size later unless its fields do.
            _unsized.insert(&object->AddComponent<RectTransform>());
        }
        // A layer other than 0 is handed down to what has none of its own. A cloned template whose
        // top is on another layer than 0 keeps it.
        if (parent && parent->Layer() != 0 && object->Layer() == 0) SetLayer(*object, parent->Layer());
        if (!base.empty() && !other) {
            Complain(*object, json,
                     Assets::Has<Template>(base) ? "the template '" + base + "' is broken, or needs this one"
                                                 : "there is no template '" + base + "'");
        }
        // A bare text has no keys to read; the clone stays as it is.
        if (!json.is_string()) Fill(*object, json);
    }

    // What a cloned template brought is there already and changes too. Children written in the
    // JSON are built later and take the layer over in Build.
    static void SetLayer(SceneObject& object, int layer) {
        object.Visit([&](SceneObject& below) { below.SetLayer(layer); });
    }

    // Null means unknown or not usable, and the caller tells which. A copy of the handle goes into
    // `_used`, since fields may refer to the other template's model for as long as this one
    // stands.
    const Template* Find(const std::string& name) {
        if (!Assets::Has<Template>(name)) return nullptr;
        Asset<Template> other(name);
        if (!other.IsFound()) return nullptr;
        _made._used.push_back(other);
        return other.Get();
    }

    // The object's own keys come first, so that children find its rectangle and layer. "inside"
    // comes before "children", so its paths are looked up among what a template brought, not among
    // the children listed beside it. Each entry is filled by the same rules and may itself hold
    // "inside" or "children".
    void Fill(SceneObject& object, const Json& json) {
        if (!json.is_object()) return Complain(object, json, "needs an object");
        for (const auto& [key, value] : json.items()) ReadKey(object, key, value);
        // A value of the wrong kind is passed over silently here, because ReadKey has complained
        // about it.
        if (auto inside = json.find("inside"); inside != json.end() && inside->is_object()) {
            for (const auto& [path, changes] : inside->items()) {
                SceneObject* target = object.Find(path);
                target ? Fill(*target, changes)
                       : Complain(object, changes, "there is nothing at '" + path + "' to change");
            }
        }
        if (auto children = json.find("children"); children != json.end() && children->is_array()) {
            for (const auto& child : *children) Build(child, &object);
        }
    }

    void ReadKey(SceneObject& object, const std::string& key, const Json& value) {
        // Complains if the condition fails and returns it, so that a case can go on or stop by it.
        const auto needs = [&](bool has, const char* what) {
            if (!has) Complain(object, value, key + ": needs " + what);
            return has;
        };
        if (key == "name" || key == "template") {
            // Build has used both by now; only a wrong kind is still to be told. The same goes for
            // the next two keys, which Fill handles.
            needs(value.is_string(), "a text");
        } else if (key == "children") {
            needs(value.is_array(), "a list");
        } else if (key == "inside") {
            needs(value.is_object(), "an object");
        } else if (key == "rect") {
            Add(object, "RectTransform", value);
            // A position or anchors count as placing by hand, and PlacePieces then leaves the
            // object where it is.
            if (value.contains("position") || value.contains("anchors")) _placed.insert(&object);
        } else if (key == "figure") {
            // Read at once, since it refers to nothing else. The reference into the vector is used
            // for this one call, as the next emplace_back may move the elements.
            Read(value, _figures.emplace_back(&object, Vec2()).second);
            TellErrors(object, value, key);
        } else if (key == "layer") {
            if (needs(value.is_string(), "a text")) SetLayer(object, Layer(value.get<std::string>()).number);
        } else if (std::isupper(static_cast<unsigned char>(key[0]))) {
            // A capital letter marks a component; everything else must be a member of the object
            // itself.
            Add(object, key, value);
        } else {
            ReadOwn(object, key, value);
        }
    }

    // position, rotation, scale, active
    void ReadOwn(SceneObject& object, const std::string& key, const Json& value) {
        const base::Member* member = base::ClassOf<SceneObject>().Find(key);
        if (!member) return Complain(object, value, "an object has no '" + key + "'");
        if (key == "position") _placed.insert(&object);
        // A copy, because a single number is widened: a rotation of 30 becomes [0, 0, 30], a turn
        // about z, and a scale of 2 becomes [2, 2, 2]. Complaints must still be given `value`, as
        // PlaceOf cannot find the copy.
        Json given = value;
        if (value.is_number() && key == "rotation") given = {0, 0, value};
        if (value.is_number() && key == "scale") given = {value, value, value};
        base::Value read(*member->type);
        // Starts from the present value, so whatever Read leaves untouched is set back as it was.
        member->Get(&object, read.At());
        Read(given, *member->type, read.At());
        member->Set(&object, read.At());
        TellErrors(object, value, key);
    }

    // "Image", or "Image#2" for a second one on the same object.
    void Add(SceneObject& object, const std::string& key, const Json& fields) {
        const std::string name = key.substr(0, key.find('#'));
        const base::Class* type = nullptr;
        // An exception would end the whole template; as a complaint it costs just this component.
        try {
            type = base::FindClass(name);
        } catch (const base::BadData& error) {
            return Complain(object, fields, error.what());
        }
        if (!type || !type->Is(base::ClassOf<Component>()) || !type->creator.create) {
            return Complain(object, fields, "there is no component '" + name + "'");
        }
        // "Image#2" has the name "Image", and atoi reads the "2" after the sign. Without a sign it
        // is the first.
        int nth = key.size() > name.size() ? std::atoi(key.c_str() + name.size() + 1) : 1;
        for (auto& component : object.Components()) {
            // Counts down over components of exactly this class. If the nth is there, perhaps from
            // a cloned template, its fields are changed; otherwise one is added. With one Image
            // present, "Image" changes it and "Image#2" adds a second.
            if (base::FindClass(typeid(*component)) == type && --nth == 0) {
                return _work.push_back({component.get(), &fields});
            }
        }
        // An object has one rectangle at most, so "RectTransform#2" ends here if there is one.
        if (type == &base::ClassOf<RectTransform>() && object.Rect())
            return Complain(object, fields, "has a rectangle already");
        // Adding a component can also bring a rectangle along. Comparing before and after catches
        // that as well as a rectangle added by its own name.
        bool hadRect = object.Rect();
        _work.push_back({&object.AddComponent(*type), &fields});
        if (!hadRect && object.Rect()) _unsized.insert(object.Rect());
    }

    void ReadComponent(const Work& work) {
        const base::Class& type = *base::FindClass(typeid(*work.component));
        _reading = work.component;
        // The cast to void* gives the start of the whole object, which the class found by typeid
        // describes. A Component pointer may point elsewhere inside it.
        Read(*work.fields, type.type, dynamic_cast<void*>(work.component));
        if (auto* rect = work.component->Owner().Rect(); rect == work.component) GuessSize(*rect, *work.fields);
        TellErrors(work.component->Owner(), *work.fields, std::string(type.Name()));
    }

    // A stretched rectangle without a size has that of its anchors; an image has its sprite's.
    void GuessSize(RectTransform& rect, const Json& fields) {
        // A size or inset was given, or the fields are no object at all: the sprite must not
        // decide any more.
        if (!fields.is_object() || fields.contains("size") || fields.contains("inset")) {
            _unsized.erase(&rect);
        } else if (fields.contains("anchors")) {
            // The size delta comes on top of the distance between the anchors. Anchors from 0 to 1
            // across and both at 0.5 upwards turn {100, 100} into {0, 100}: as wide as the
            // anchors, and still 100 high.
            Vec2 stretched = rect.AnchorMax() - rect.AnchorMin(), size = rect.SizeDelta();
            rect.SetSizeDelta({stretched.x > 0 ? 0 : size.x, stretched.y > 0 ? 0 : size.y});
        }
    }

    // Waits until all fields are read, as the sprite may be named in another component than the
    // rectangle. With anchors apart the size follows them, so the sprite's is not taken.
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
            // Where the child stands now. This holds for what was placed by hand or has no
            // measured sprite, and its own children are reckoned from there.
            Vec2 place = above + child->LocalPosition().Xy();
            if (piece && !_placed.contains(child)) {
                // The sprite's place counts right and down from the corner, and the object stands
                // at its pivot. With the corner at {-100, 50}, a piece at {20, 10} of size {40,
                // 30} and pivot {0.5, 0.5} comes to {-60, 25}.
                place = corner + Vec2{piece->place.x, -piece->place.y} + piece->size * (piece->pivot - Vec2{0, 1});
                child->SetLocalPosition(Vec3(place - above, child->LocalPosition().z));
            }
            PlacePieces(*child, corner, place);
        }
    }

    // The reader's errors begin with their place, if they have one.
    void TellErrors(const SceneObject& object, const Json& about, const std::string& where) {
        // Errors() keeps growing over the run, and `_told` marks how far it has been passed on.
        // This must follow each Read, or its errors would be told of the next object.
        for (; _told < Errors().size(); _told++) {
            const std::string& error = Errors()[_told];
            Complain(object, about, where + ": " + error, error.substr(0, error.find(": ")));
        }
    }

    // Buttons call methods by name, and would find out only when they are tapped.
    void CheckCall(const Call& made) {
        if (!made.target || !made.json->contains("method")) return;
        const std::string method = TextOf(*made.json, "method");
        const size_t dot = method.find('.');
        for (auto& component : made.target->Components()) {
            const base::Class& type = *base::FindClass(typeid(*component));
            if (dot != method.npos && type.Name() != method.substr(0, dot)) continue;
            if (!type.FindMethods(method.substr(dot + 1)).empty()) return;
        }
        Complain(*made.from, *made.json, "nothing on '" + made.target->Name() + "' has a method '" + method + "'");
    }

    void ReadCall(const Json& json, NamedCall& call) {
        // Changed in a copy: an argument of 5 becomes the text "5", while a text stays as it is.
        // The original node is queued, as its address leads to the line.
        Json fields = json;
        // An argument of any type travels as its JSON.
        if (fields.contains("argument") && !fields["argument"].is_string())
            fields["argument"] = fields["argument"].dump();
        ReadFields(fields, base::ClassOf<NamedCall>(), &call);
        _calls.push_back({&json, &_reading->Owner(), call.target.Get()});
    }

    // True means the value is dealt with, even if by Fail; false leaves it to the ordinary reader.
    // A text with '@' is a path in this template, and any other text names a template whose model
    // is meant.
    bool ReadSpecial(const Json& json, const base::Type& type, void* value) override {
        if (type == base::TypeOf<NamedCall>() && json.is_object()) {
            ReadCall(json, *static_cast<NamedCall*>(value));
            return true;
        }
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
        // The object itself is offered first, then its components in their order, and the first
        // that the reference accepts is taken.
        if (type.refer(value, object)) return true;
        for (auto& component : object->Components()) {
            if (type.refer(value, component.get())) return true;
        }
        Fail("'" + text + "' is no " + type.Name());
        return true;
    }

    // From the template's top, or from the object itself: "@./Icon", "@../Other".
    SceneObject* Follow(std::string_view path) {
        // "@" alone is the top and "@." the object being read. "./" is cut off before the search,
        // but ".." is left for Find to follow.
        SceneObject* from = _made._model.get();
        if (path == "." || path.starts_with("./") || path.starts_with("..")) {
            from = &_reading->Owner();
            if (path.starts_with("..")) return from->Find(path);
            path.remove_prefix(std::min<size_t>(path.size(), 2));
        }
        return path.empty() ? from : from->Find(path);
    }

    Template& _made;
    std::string _file, _name;
    const Json* _json = nullptr;
    std::string _text;
    std::optional<base::JsonLines> _lines;  // of that text
    std::vector<Work> _work;
    std::vector<Call> _calls;
    std::set<RectTransform*> _unsized;  // made here, and nobody has said how large
    std::vector<std::pair<SceneObject*, Vec2>> _figures;
    std::set<const SceneObject*> _placed;  // by hand
    Component* _reading = nullptr;
    // how many of Errors() have become complaints
    size_t _told = 0;
};

// Without a file the name stands at the head of each error.
Template::Template(const Json& json, const std::string& name, const std::string& file) {
    TemplateReader(*this, file.empty() ? name : file).Run(json, name);
}

Template::~Template() = default;

namespace {

// Goes down through lists, maps and classes to the sprites they hold. Of a map the values are
// counted, not the keys, and of a class the members that are fields. A list naming one sprite
// three times adds 3 to it.
void CountInValue(const base::Type& type, const void* value, std::unordered_map<std::string, long>& counts) {
    if (type == base::TypeOf<Asset<Sprite>>()) {
        counts[static_cast<const Asset<Sprite>*>(value)->Name()]++;
    } else if (type.kind == base::Kind::List || type.kind == base::Kind::Map) {
        type.Each(value, [&](const void*, const void* element) { CountInValue(*type.element, element, counts); });
    } else if (type.kind == base::Kind::Class) {
        for (const auto& member : type.described().Members()) {
            if (member.what == base::Member::What::Field) CountInValue(*member.type, member.At(value), counts);
        }
    }
}

AssetKind TemplateKind() {
    AssetKind kind;
    kind.name = "view";
    // Works in two steps: the file is read here, and the function returned builds the tree when it
    // is called. It holds its own JSON and name, as `entry` may be gone by then.
    kind.load = [](const AssetEntry& entry) -> AssetKind::Finish {
        return [json = base::ReadJson(entry.file), name = entry.name]() -> AssetKind::Value {
            auto made = std::make_shared<Template>(json, name, "views/" + name + ".json");
            // Mistakes are logged, yet the template is handed out with whatever could be read.
            for (const auto& error : made->Errors()) base::LogError("{}", error);
            return made;
        };
    };
    // An empty object in JSON makes a template of a single bare object with that name and no
    // errors.
    kind.placeholder = [](const std::string& name) { return std::make_shared<Template>(Json::object(), name); };
    return kind;
}

}  // namespace

// Counts by the values in the components, so a sprite used by two objects counts twice. Components
// without a described class are left out.
store::SpriteCounts store::CountSprites(SceneObject& view) {
    SpriteCounts counts;
    view.Visit([&](SceneObject& object) {
        for (auto& component : object.Components()) {
            const base::Class* type = base::FindClass(typeid(*component));
            if (type) CountInValue(type->type, dynamic_cast<const void*>(component.get()), counts);
        }
    });
    return counts;
}

}  // namespace engine

DEFINE_ASSET_KIND(engine::Template, engine::TemplateKind())
