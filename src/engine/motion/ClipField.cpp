/*
 * Gives clips a handle on an object's active switch or on a described member of one of its
 * components. Find looks the name up, keeps the current value as the rest value and starts from
 * it; after that Clear, changes to value or step, and Write follow each other in that order.
 * Members pass through _room, a buffer of the member's own type, so fields and properties take the
 * same path.
 */
#include "engine/motion/ClipField.h"

#include "base/Json.h"

#include <nlohmann/json.hpp>

namespace engine {

using base::Member;

namespace {

bool IsNumber(const base::Type& type) {
    return type.kind == base::Kind::Real || type.kind == base::Kind::Integer || type.kind == base::Kind::Bool;
}

}  // namespace

std::unique_ptr<ClipField> ClipField::Find(SceneObject& object, const std::string& name) {
    auto field = std::make_unique<ClipField>();
    field->_object = &object;
    field->_name = name;
    // Choose comes first because it settles the kind and member that Read needs; Clear comes last
    // because it copies the rest value that Read stores.
    if (!field->Choose(name)) return nullptr;
    field->Read();
    field->Clear();
    return field;
}

bool ClipField::Choose(const std::string& name) {
    if (name == "active") return true;
    const size_t dot = name.find('.');
    // The first component with a usable member wins. Once the prefix matches a class name, that
    // component's answer is final, even if it is a failure.
    for (size_t i = 0; i < _object->Components().size(); i++) {
        Component& component = *_object->Components()[i];
        const base::Class* type = base::FindClass(typeid(component));
        if (!type) continue;
        // "Image.sprite" names the component too.
        if (dot != name.npos && type->Name() == name.substr(0, dot)) return FindIn(component, name.substr(dot + 1));
        if (FindIn(component, name)) return true;
    }
    return false;
}

bool ClipField::FindIn(Component& component, const std::string& name) {
    const base::Class& type = *base::FindClass(typeid(component));
    const size_t dot = name.find('.');
    _member = type.Find(name.substr(0, dot));
    // A property without a setter could not be written, so it counts as not found.
    if (!_member || (_member->what == Member::What::Property && !_member->set)) return false;
    _component = &component;
    _whole = dynamic_cast<void*>(&component);
    if (dot != name.npos) {
        _part =
            _member->type->kind == base::Kind::Class ? _member->type->described().Find(name.substr(dot + 1)) : nullptr;
        // Only a plain numeric field will do, since a part is read and written at its place inside
        // _room.
        if (!_part || _part->what != Member::What::Field || !IsNumber(*_part->type)) return false;
    }
    _kind = _part || IsNumber(*_member->type)                 ? Kind::Number
            : *_member->type == base::TypeOf<engine::Color>() ? Kind::Color
                                                              : Kind::Step;
    _room = std::make_unique<base::Value>(*_member->type);
    return true;
}

void ClipField::Read() {
    // A switch has neither _member nor _room, so it must leave before they are used.
    if (_kind == Kind::Switch) {
        _rest.r = _object->Active();
        return;
    }
    _member->Get(_whole, _room->At());
    if (_kind == Kind::Color) {
        _rest = _room->As<engine::Color>();
    } else if (_kind == Kind::Step) {
        _restStep = std::make_unique<base::Value>(*_member->type);
        _member->Get(_whole, _restStep->At());
    } else {
        const base::Type& type = _part ? *_part->type : *_member->type;
        const void* at = _part ? _part->At(_room->At()) : _room->At();
        _rest.r = float(type.kind == base::Kind::Real ? type.Real(at) : double(type.Integer(at)));
    }
}

std::unique_ptr<base::Value> ClipField::ReadStep(const std::string& text) const {
    if (_kind != Kind::Step) return nullptr;
    auto value = std::make_unique<base::Value>(*_member->type);
    base::JsonReader reader;
    reader.Read(base::Json(text), *_member->type, value->At());
    return reader.Errors().empty() ? std::move(value) : nullptr;
}

void ClipField::Write() {
    if (_kind == Kind::Switch) {
        if (_object && _object->Active() != (value.r > 0.5f)) _object->SetActive(value.r > 0.5f);
        return;
    }
    if (!_component) return;
    if (_kind == Kind::Step) {
        // Pointers are compared, not contents, so the member is set only when another step takes
        // over. _written starts as null, so the first call sets it.
        const base::Value* now = step ? step : _restStep.get();
        if (now != _written) _member->Set(_whole, now->At());
        _written = now;
        return;
    }
    if (_kind == Kind::Color) {
        _room->As<engine::Color>() = value;
    } else {
        if (_part) _member->Get(_whole, _room->At());  // the other parts stay
        const base::Type& type = _part ? *_part->type : *_member->type;
        void* at = _part ? _part->At(_room->At()) : _room->At();
        if (type.kind == base::Kind::Real) {
            type.SetReal(at, value.r);
        } else {
            // A bool is on above 0.5; integers are rounded, so 2.6 is stored as 3.
            type.SetInteger(at, type.kind == base::Kind::Bool ? value.r > 0.5f : std::lround(value.r));
        }
    }
    _member->Set(_whole, _room->At());
}

}  // namespace engine
