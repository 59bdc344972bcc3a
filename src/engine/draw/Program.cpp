/*
 * Builds the shader programs from pieces of text and keeps each one under its key. Programs::Get
 * returns a known program at once; otherwise FragmentSource puts the look's own code between
 * Header's switches and the common fragment code, Link compiles and joins both stages, and Get
 * notes where the uniforms are and ties each sampler to a texture unit. A graphics context must be
 * current whenever a new program is made, and that program is then left in use.
 */
#include "engine/draw/Program.h"

#include "base/Error.h"

#include <GLES3/gl3.h>

#include <string>

namespace engine {

namespace {

// The four bytes of effect are what Effect() in the renderer packs: texture unit, 255 for
// additive, greyness. Half opaque red becomes the tint (0.5, 0, 0, 0.5), or (0.5, 0, 0, 0) when
// additive. The unit is flat, since a value blended between corners would name a wrong texture.
constexpr std::string_view VertexCode = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in uvec4 effect;
layout(location = 4) in vec2 edge;
uniform mat4 camera;
out vec2 at;
out vec4 tint;
out vec2 band;
out float grey;
flat out int unit;

void main() {
    gl_Position = camera * vec4(position, 1.0);
    at = uv;
    // Colours are premultiplied from here on; without opacity they only add light.
    tint = vec4(color.rgb * color.a, color.a * (1.0 - float(effect.y) / 255.0));
    band = edge;
    grey = float(effect.z) / 255.0;
    unit = int(effect.x);
}
)";

// The order matters: a distance field first becomes coverage, the look then sees the untinted
// pixel, and the cut counts the tint's opacity. A unit beyond 7 falls through the switch to white,
// which leaves the plain tint. With many textures, band.x above 0 marks the corners of a distance
// field; others carry 0 and keep their picture. Look gets its place as 0..1 within the picture: at
// 0.5, in a picture from 0.25 that is 0.5 wide, it is 0.5.
constexpr std::string_view FragmentCode = R"(
in vec2 at;
in vec4 tint;
in vec2 band;
in float grey;
flat in int unit;
out vec4 result;

vec4 Picture() {
#ifdef MANY_TEXTURES
    // Neighbouring pixels may take other branches, so the steps are measured outside.
    vec2 dx = dFdx(at), dy = dFdy(at);
    switch (unit) {
    case 0: return textureGrad(pictures[0], at, dx, dy);
    case 1: return textureGrad(pictures[1], at, dx, dy);
    case 2: return textureGrad(pictures[2], at, dx, dy);
    case 3: return textureGrad(pictures[3], at, dx, dy);
    case 4: return textureGrad(pictures[4], at, dx, dy);
    case 5: return textureGrad(pictures[5], at, dx, dy);
    case 6: return textureGrad(pictures[6], at, dx, dy);
    case 7: return textureGrad(pictures[7], at, dx, dy);
    }
    return vec4(1.0);
#elif defined(TEXTURED)
    return texture(pictures[0], at);
#else
    return vec4(1.0);
#endif
}

void main() {
    vec4 pixel = Picture();
#ifdef DISTANCE_FIELD
    float width = max(max(fwidth(pixel.r) * 0.7, band.y), 0.002);
    float inside = smoothstep(band.x - width, band.x + width, pixel.r);
#ifdef MANY_TEXTURES
    if (band.x > 0.0) pixel = vec4(inside);
#else
    pixel = vec4(inside);
#endif
#endif
#ifdef LOOK
    pixel = Look(pixel, (at - picture.xy) / picture.zw);
#endif
#ifdef CUT
    if (pixel.a * tint.a < 0.5) discard;
#endif
    pixel *= tint;
#ifdef GREYED
    pixel.rgb = mix(pixel.rgb, vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), grey);
#endif
    result = pixel;
}
)";

// Starts both stages, because GLSL wants #version before everything else. The switches must be
// defined before the code that asks for them.
std::string Header(const ProgramKey& key, const Look& look) {
    std::string code = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    if (key.features & Textured) code += "#define TEXTURED\n";
    if (key.features & DistanceField) code += "#define DISTANCE_FIELD\n";
    if (key.features & Greyed) code += "#define GREYED\n";
    if (key.features & ManyTextures) code += "#define MANY_TEXTURES\n";
    if (key.features & Cut) code += "#define CUT\n";
    if (!look.code.empty()) code += "#define LOOK\n";
    return code;
}

std::string FragmentSource(const ProgramKey& key, const Look& look) {
    std::string code = Header(key, look);
    code += "uniform sampler2D pictures[" + std::to_string(key.features & ManyTextures ? Programs::MostTextures : 1) +
            "];\n";
    if (!look.code.empty()) {
        code += "uniform vec4 picture;\n";
        for (std::size_t i = 0; i < look.properties.size(); ++i) {
            const LookProperty& property = look.properties[i];
            const std::string name(property.name);
            if (!property.texture) {
                code += "uniform vec4 " + name + ";\n";
            } else if (key.textures >> i & 1) {
                code += "uniform sampler2D " + name + ";\n#define HAS" + name + "\n";
            }
        }
        code += "vec4 Look(vec4 pixel, vec2 place) {" + std::string(look.code) + "}\n";
    }
    return code += FragmentCode;
}

GLuint Compile(GLenum kind, const std::string& source) {
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (!done) {
        char reason[1000] = "";
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        throw base::Unavailable(std::string("the graphics driver refuses a shader: ") + reason);
    }
    return shader;
}

Program Link(const ProgramKey& key, const Look& look) {
    const GLuint vertex = Compile(GL_VERTEX_SHADER, Header(key, look) + std::string(VertexCode));
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, FragmentSource(key, look));
    Program program;
    program.id = glCreateProgram();
    glAttachShader(program.id, vertex);
    glAttachShader(program.id, fragment);
    glLinkProgram(program.id);
    // A shader still attached is only marked here; it goes when its program does.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint done = 0;
    glGetProgramiv(program.id, GL_LINK_STATUS, &done);
    if (!done) throw base::Unavailable("the graphics driver cannot link a shader");
    return program;
}

}  // namespace

// The map never moves its entries, so the reference stays good while further programs are added.
const Program& Programs::Get(const ProgramKey& key) {
    const auto found = _programs.find(key);
    if (found != _programs.end()) return found->second;
    const Look& look = Looks()[key.look];
    Program program = Link(key, look);
    // glUniform calls act on the program in use, so this comes before the units are set.
    glUseProgram(program.id);
    program.camera = glGetUniformLocation(program.id, "camera");
    program.picture = glGetUniformLocation(program.id, "picture");
    // The look's textures take the units after the pictures, in the order of its properties. With
    // one picture and the textures 0b101, property 0 reads unit 1 and property 2 unit 2. The
    // renderer's list of material textures has the same order.
    int unit = key.features & ManyTextures ? MostTextures : 1;
    GLint units[MostTextures] = {0, 1, 2, 3, 4, 5, 6, 7};
    glUniform1iv(glGetUniformLocation(program.id, "pictures"), unit, units);
    for (std::size_t i = 0; i < look.properties.size(); ++i) {
        const int place = glGetUniformLocation(program.id, std::string(look.properties[i].name).c_str());
        // Properties the program does not use are kept as -1, which GL ignores when set, so
        // positions still match the look's list.
        program.properties.push_back(place);
        if (key.textures >> i & 1) glUniform1i(place, unit++);
    }
    return _programs.emplace(key, std::move(program)).first->second;
}

}  // namespace engine
