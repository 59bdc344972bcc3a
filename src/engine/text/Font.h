#pragma once

#include <filesystem>
#include <memory>
#include <vector>

namespace engine {

// A typeface read from a file (TrueType, OpenType, WOFF). Main thread only.
// What it has no sign for comes from its fallbacks, in their order; changing them also changes the texts already
// shown.
class Font {
public:
    // Throws a std::runtime_error that says why. `face` picks one of a collection.
    static std::shared_ptr<Font> Load(const std::filesystem::path& file, int face = 0);
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    void SetFallbacks(std::vector<std::shared_ptr<Font>> fallbacks);
    const std::vector<std::shared_ptr<Font>>& Fallbacks() const { return _fallbacks; }

    bool HasGlyph(char32_t character) const;
    // Grows whenever texts in this font must be laid out anew.
    unsigned Revision() const { return _revision; }

    struct Face;
    Face& GetFace() { return *_face; }  // for the text layout

private:
    Font();

    std::unique_ptr<Face> _face;
    std::vector<std::shared_ptr<Font>> _fallbacks;
    unsigned _revision = 1;
};

}  // namespace engine
