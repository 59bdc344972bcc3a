#pragma once

#include "engine/Math.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Texture;

// The name of a material's colour, number, vector or texture, looked up once: `static const Property Glow("_Glow");`
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}
    Property(const std::string& name) : Property(std::string_view(name)) {}

    const std::string& Name() const;
    int Id() const { return _id; }
    bool operator==(const Property&) const = default;

private:
    int _id;
};

// How something is drawn beyond its picture and tint: one of the renderer's looks and the values it reads.
// Copy one to give an object its own: `std::make_shared<Material>(*shared)`.
class Material {
public:
    // Looks and what they read. All know "_Grey" 0..1, and "_Color" and "_Alpha", which once set take the place of the
    // drawn object's own colour and opacity:
    //   "Plain"   nothing more
    //   "Grey"    "_Grey" starts at 1
    //   "Hue"     "_HSVAAdjust": added to hue, saturation, value and opacity
    //   "Glow"    "_Glow" 0..1 lights the picture up in "_GlowColor"; "_Shine" 0..1 moves a light band across it
    //   "Mask"    "_MaskTex": its opacity, over the whole picture, cuts the picture out
    //   "Brush"   grey where the red of "_BrushMaskTex", over the whole picture, is 1
    //   "Veils"   map pieces: three slots of glow and fabric, each with its masks
    //   "Text"    "_FaceColor", "_FaceColor2" (lower end of a gradient), "_OutlineColor", "_OutlineWidth",
    //             "_ShadowColor", "_ShadowOffset", "_ShadowSoftness"; lengths as fractions of the type size
    // An unknown look draws as "Plain" and is logged once.
    explicit Material(std::string name = {}, std::string_view look = "Plain");

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    std::string_view Look() const;

    // Whether the look reads this property, or somebody has set it.
    bool Has(const Property& property) const;

    // What was set, else what the look starts with, else zeros.
    float GetFloat(const Property& property) const { return GetVector(property).x; }
    Color GetColor(const Property& property) const;
    Vec4 GetVector(const Property& property) const;
    std::shared_ptr<Texture> GetTexture(const Property& property) const;

    void Set(const Property& property, float value) { Set(property, Vec4{value, 0, 0, 0}); }
    void Set(const Property& property, const Color& value) { Set(property, Vec4{value.r, value.g, value.b, value.a}); }
    void Set(const Property& property, const Vec4& value);
    void Set(const Property& property, std::shared_ptr<Texture> texture);

    struct Value {
        int id;
        Vec4 vector;
        std::shared_ptr<Texture> texture;
    };
    const std::vector<Value>& Values() const { return _values; }  // for the renderer
    int LookIndex() const { return _look; }                       // for the renderer
    unsigned Revision() const { return _revision; }               // differs between materials and after every Set

private:
    Value& Entry(const Property& property);
    const Value* Find(const Property& property) const;

    std::string _name;
    int _look = 0;
    unsigned _revision = 0;
    std::vector<Value> _values;
};

}  // namespace engine
