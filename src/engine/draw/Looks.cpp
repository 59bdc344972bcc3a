/*
 * Holds the table of looks that materials choose from by name. Each entry joins properties and
 * their start values with the GLSL body that reads them; an empty body means that the look has no
 * code of its own. The bodies take and return premultiplied colours, so light is limited by alpha
 * and fading scales all four channels. Where a texture is optional, its code stands behind a HAS
 * define and drops out when the material has not set it.
 */
#include "engine/draw/Looks.h"

namespace engine {

namespace {

// Starts at 1, so a material of this look reads 1 from GetVector() until something else is set.
constexpr LookProperty GreyProperties[] = {{"_Grey", {1, 0, 0, 0}}};

constexpr LookProperty HueProperties[] = {{"_HSVAAdjust", {}}};
// Undoes the premultiplying, goes from RGB to hue, saturation and value, shifts them and goes
// back. Hue counts in sixths of a turn, so x = 1/3 adds 2: pure red has hue 0, k becomes (1, 5,
// 3), the clamped part (1, 0, 1), and the colour (0, 1, 0), green. An adjustment of zeros changes
// nothing but rounding. Clear pixels leave at once, as their alpha would be a divisor of 0.
constexpr std::string_view HueCode = R"(
    if (pixel.a <= 0.0) return pixel;
    vec3 c = pixel.rgb / pixel.a;
    float value = max(c.r, max(c.g, c.b)), range = value - min(c.r, min(c.g, c.b));
    float hue = 0.0;
    if (range > 0.0) {
        hue = value == c.r ? (c.g - c.b) / range : value == c.g ? (c.b - c.r) / range + 2.0 : (c.r - c.g) / range + 4.0;
    }
    float saturation = value > 0.0 ? range / value : 0.0;
    hue += _HSVAAdjust.x * 6.0;
    saturation = clamp(saturation + _HSVAAdjust.y, 0.0, 1.0);
    value = clamp(value + _HSVAAdjust.z, 0.0, 1.0);
    vec3 k = mod(vec3(5.0, 3.0, 1.0) + hue, 6.0);
    c = value - value * saturation * clamp(min(k, 4.0 - k), 0.0, 1.0);
    float alpha = clamp(pixel.a * (1.0 + _HSVAAdjust.w), 0.0, 1.0);
    return vec4(c * alpha, alpha);
)";

constexpr LookProperty GlowProperties[] = {{"_Glow", {}}, {"_GlowColor", {1, 0.95f, 0.75f, 1}}, {"_Shine", {}}};
// The light is laid over the picture like a second slide, so that bright parts do not burn out. The band enters at the
// upper left and leaves at the lower right.
constexpr std::string_view GlowCode = R"(
    float band = _Shine.x * 2.6 - 0.8 - (place.x + (1.0 - place.y) * 0.5);
    float light = _Glow.x * 0.7 + 0.75 * smoothstep(0.16, 0.04, abs(band)) * step(0.001, _Shine.x);
    vec3 glow = _GlowColor.rgb * (_GlowColor.a * min(light, 1.0));
    return vec4(pixel.rgb + glow * (pixel.a - pixel.rgb), pixel.a);
)";

constexpr LookProperty MaskProperties[] = {{"_MaskTex", {}, true}};
// All four channels are scaled, to keep the colour premultiplied: a mask alpha of 0.5 makes (0.8,
// 0.4, 0, 1) into (0.4, 0.2, 0, 0.5).
constexpr std::string_view MaskCode = R"(
#ifdef HAS_MaskTex
    pixel *= texture(_MaskTex, place).a;
#endif
    return pixel;
)";

constexpr LookProperty BrushProperties[] = {{"_BrushMaskTex", {}, true}};
// Reads the mask's red channel, not its alpha. The three weights add up to 1, so greys keep their
// brightness, and the result stays premultiplied. Opaque pure red under a mask of 1 becomes a grey
// of 0.3.
constexpr std::string_view BrushCode = R"(
#ifdef HAS_BrushMaskTex
    pixel.rgb = mix(pixel.rgb, vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), texture(_BrushMaskTex, place).r);
#endif
    return pixel;
)";

// Three veils and three lights, told apart by the last digit. A veil needs both its mask and its
// fabric, a light only its mask; the veils are laid first, so the lights shine over the cloth.
// UVInfo starts with size 0, which the code raises to 0.0001, so an unplaced mask covers next to
// nothing. With a UVInfo of (0.2, 0.2, 0.4, 0.4) and a scale of 2, the mask reaches from 0 to 0.8,
// still about its middle at 0.4.
constexpr LookProperty VeilProperties[] = {
    {"_GradientColor", {0.3f, 0.5f, 0.8f, 1}},
    {"_GlowColor", {1, 0.95f, 0.75f, 1}},
    {"_GlowMaskTex0", {}, true},
    {"_GlowMaskTex1", {}, true},
    {"_GlowMaskTex2", {}, true},
    {"_VailMaskTex0", {}, true},
    {"_VailMaskTex1", {}, true},
    {"_VailMaskTex2", {}, true},
    {"_FabricTex0", {}, true},
    {"_FabricTex1", {}, true},
    {"_FabricTex2", {}, true},
    {"_GlowUVInfo0", {}},
    {"_GlowUVInfo1", {}},
    {"_GlowUVInfo2", {}},
    {"_GlowUVRange0", {0, 0, 1, 1}},
    {"_GlowUVRange1", {0, 0, 1, 1}},
    {"_GlowUVRange2", {0, 0, 1, 1}},
    {"_VailUVInfo0", {}},
    {"_VailUVInfo1", {}},
    {"_VailUVInfo2", {}},
    {"_VailUVRange0", {0, 0, 1, 1}},
    {"_VailUVRange1", {0, 0, 1, 1}},
    {"_VailUVRange2", {0, 0, 1, 1}},
    {"_FabricUVInfo0", {0, 0, 1, 1}},
    {"_FabricUVInfo1", {0, 0, 1, 1}},
    {"_FabricUVInfo2", {0, 0, 1, 1}},
    {"_GlowBlendValue0", {1, 0, 0, 0}},
    {"_GlowBlendValue1", {1, 0, 0, 0}},
    {"_GlowBlendValue2", {1, 0, 0, 0}},
    {"_VailBlendValue0", {1, 0, 0, 0}},
    {"_VailBlendValue1", {1, 0, 0, 0}},
    {"_VailBlendValue2", {1, 0, 0, 0}},
    {"_Scale0", {1, 0, 0, 0}},
    {"_Scale1", {1, 0, 0, 0}},
    {"_Scale2", {1, 0, 0, 0}},
};
// UVInfo places a mask on the picture: its lower left corner, then its size, as fractions. UVRange is where the mask
// lies in its own texture. WITHIN(...) is the place within the mask, scaled about its middle; IN is 0 outside of it.
constexpr std::string_view VeilCode = R"(
#define WITHIN(info, scale) (((place - info.xy) / max(info.zw, vec2(0.0001)) - 0.5) / max(scale.x, 0.01) + 0.5)
#define IN(p) (step(0.0, p.x) * step(0.0, p.y) * step(p.x, 1.0) * step(p.y, 1.0))
#define VEIL(mask, fabric, info, range, fabricInfo, blend, scale) { \
        vec2 p = WITHIN(info, scale); \
        float a = texture(mask, range.xy + clamp(p, 0.0, 1.0) * range.zw).a * IN(p) * blend.x; \
        vec4 cloth = texture(fabric, fract(fabricInfo.xy + p * fabricInfo.zw)); \
        vec3 shade = cloth.rgb * mix(_GradientColor.rgb, vec3(1.0), clamp(p.y, 0.0, 1.0)); \
        pixel.rgb = mix(pixel.rgb, shade * pixel.a, a * cloth.a); }
#define LIGHT(mask, info, range, blend, scale) { \
        vec2 p = WITHIN(info, scale); \
        float a = texture(mask, range.xy + clamp(p, 0.0, 1.0) * range.zw).a * IN(p) * blend.x * _GlowColor.a; \
        pixel.rgb += _GlowColor.rgb * a * (pixel.a - pixel.rgb); }
#if defined(HAS_VailMaskTex0) && defined(HAS_FabricTex0)
    VEIL(_VailMaskTex0, _FabricTex0, _VailUVInfo0, _VailUVRange0, _FabricUVInfo0, _VailBlendValue0, _Scale0)
#endif
#if defined(HAS_VailMaskTex1) && defined(HAS_FabricTex1)
    VEIL(_VailMaskTex1, _FabricTex1, _VailUVInfo1, _VailUVRange1, _FabricUVInfo1, _VailBlendValue1, _Scale1)
#endif
#if defined(HAS_VailMaskTex2) && defined(HAS_FabricTex2)
    VEIL(_VailMaskTex2, _FabricTex2, _VailUVInfo2, _VailUVRange2, _FabricUVInfo2, _VailBlendValue2, _Scale2)
#endif
#ifdef HAS_GlowMaskTex0
    LIGHT(_GlowMaskTex0, _GlowUVInfo0, _GlowUVRange0, _GlowBlendValue0, _Scale0)
#endif
#ifdef HAS_GlowMaskTex1
    LIGHT(_GlowMaskTex1, _GlowUVInfo1, _GlowUVRange1, _GlowBlendValue1, _Scale1)
#endif
#ifdef HAS_GlowMaskTex2
    LIGHT(_GlowMaskTex2, _GlowUVInfo2, _GlowUVRange2, _GlowBlendValue2, _Scale2)
#endif
    return pixel;
)";

// Texts read these when they hand over their signs; no shader needs them.
constexpr LookProperty TextProperties[] = {
    {"_FaceColor", {1, 1, 1, 1}}, {"_FaceColor2", {1, 1, 1, 1}},  {"_OutlineColor", {0, 0, 0, 1}},
    {"_OutlineWidth", {}},        {"_ShadowColor", {0, 0, 0, 0}}, {"_ShadowOffset", {0, -0.06f, 0, 0}},
    {"_ShadowSoftness", {}},
};

// "Plain" must stay first: FindLook() in Material.cpp falls back to index 0. The last flag is set
// for the looks whose code reads `place`; Hue has code too, but works on the pixel alone.
constexpr Look All[] = {
    {"Plain", {}, ""},
    {"Grey", GreyProperties, ""},
    {"Hue", HueProperties, HueCode},
    {"Glow", GlowProperties, GlowCode, true},
    {"Mask", MaskProperties, MaskCode, true},
    {"Brush", BrushProperties, BrushCode, true},
    {"Veils", VeilProperties, VeilCode, true},
    {"Text", TextProperties, ""},
};

}  // namespace

// The table is static, so pointers and views into it stay valid.
std::span<const Look> Looks() { return All; }

}  // namespace engine
