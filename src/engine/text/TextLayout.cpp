/*
 * Turns a tagged text into placed signs in stages. The constructor parses and shapes it once into
 * `_signs`, in reading order and with lengths as shares of the type size, and marks where lines
 * may break. Since signs hold no final size, Measure() and Fit() can try many sizes and widths
 * without shaping again. Set() picks the size, splits the signs into lines, shortens them if asked
 * and writes the result into a TextBlock. Direction comes in at the end, when SetLine() orders
 * each line from the left.
 */
#include "engine/text/TextLayout.h"

#include "engine/text/TextDirection.h"

#include <hb.h>
#include <linebreak.h>

#include <algorithm>

namespace engine {

namespace {

// Shares of the type size. Bold signs keep their face and are thickened in the distance field when
// drawn; italic ones are moved right in proportion to their height, so the baseline stays put.
constexpr float FalseBold = 0.022f, Slant = 0.2f;
constexpr float FullEnough = 0.4f;  // of a line that ends with a phrase
constexpr float SmallerForWholeWords = 0.75f;
constexpr int LonelyLetters = 2;                             // look like a mistake in a line of their own
constexpr float PictureHeight = 1.15f, PictureDrop = 0.22f;  // below the baseline

bool IsSpace(char32_t c) { return c == ' ' || c == '\n' || c == '\t' || c == 0x3000 || c == 0x200b; }

// Behind a character these ask for its coloured form, so FaceAt() looks one character ahead.
constexpr char32_t AsPicture = 0xfe0f, Keycap = 0x20e3;
constexpr char32_t SoftHyphen = 0xad;  // shows only where a line ends

// Marks of direction and their like.
bool IsHidden(char32_t c) { return c == SoftHyphen || (c >= 0x200c && c <= 0x200f) || (c >= 0x2060 && c <= 0x2069); }

// Null where neither the font nor what stands behind it has that character.
Font::Face* FindFace(Font& font, char32_t character, bool onlyColoured = false) {
    // The font comes first, then its fallbacks in their order, each with its own fallbacks before
    // the next. With `onlyColoured`, a font that has the character in a plain face is passed over
    // and the search goes on.
    if (font.HasGlyph(character) && (!onlyColoured || font.GetFace().IsColoured())) return &font.GetFace();
    for (const auto& fallback : font.Fallbacks()) {
        if (Font::Face* found = fallback ? FindFace(*fallback, character, onlyColoured) : nullptr) return found;
    }
    return nullptr;
}

// Signs that only make sense in the font of what they stand on.
bool Follows(char32_t c) {
    return (c >= 0x300 && c < 0x370) || c == 0x200b || IsHidden(c) || (c >= 0xfe00 && c <= AsPicture) || c == Keycap ||
           (c >= 0xe0020 && c <= 0xe007f);
}

// The blank of 1 500.
bool IsWithinNumber(std::u32string_view text, std::size_t at) {
    const auto isDigit = [&](std::size_t i) { return i < text.size() && text[i] >= '0' && text[i] <= '9'; };
    return text[at] == ' ' && at > 0 && isDigit(at - 1) && isDigit(at + 1);
}

// For the library that finds line breaks. Pictures keep to the word that they stand in, and Korean breaks between words
// like other spaced writing. At some characters the library ends the program: at U+FFFF, and at the letters that make a
// flag, two by two. One may break before and after a flag, as at any emoji, but never within.
std::u32string WithoutHardCases(std::u32string text) {
    // Each character is exchanged for one other, so places in the result fit the original text.
    // The first letter of a flag becomes an emoji, the second a combining mark, which cannot begin
    // a line. Four flag letters in a row become emoji, mark, emoji, mark: two flags with a break
    // allowed between them.
    constexpr char32_t emoji = 0x1f600, mark = 0x301;
    bool isWithinFlag = false;
    for (char32_t& c : text) {
        const bool isOfFlag = c >= 0x1f1e6 && c <= 0x1f1ff;
        if (isOfFlag) c = isWithinFlag ? mark : emoji;
        isWithinFlag = isOfFlag && !isWithinFlag;
        if (c == TextMarkup::PictureMark || c == 0xffff || (c >= 0xac00 && c < 0xd7b0)) c = 'a';
    }
    return text;
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style)
    : _font(style.font), _markup(TextMarkup::Parse(text, style)) {
    // In this order, since FindBreaks() writes into the signs that Shape() makes.
    Shape();
    FindBreaks();
}

// Characters under the same tags share one entry; SetLines() relies on this when it compares
// addresses.
const TextAttributes& TextLayout::Attributes(const Sign& sign) const {
    return _markup.attributes[std::size_t(_markup.attributeOf[std::size_t(sign.character)])];
}

// When no coloured face has the character, a plain one serves. If none has it at all, the main
// face is used and shows its sign for missing characters, so the result is not null.
Font::Face* TextLayout::FaceAt(int character) const {
    const std::u32string& text = _markup.characters;
    const std::size_t at = std::size_t(character);
    const bool isPicture = at + 1 < text.size() && (text[at + 1] == AsPicture || text[at + 1] == Keycap);
    Font::Face* face = isPicture ? FindFace(*_font, text[at], true) : nullptr;
    if (!face) face = FindFace(*_font, text[at]);
    return face ? face : &_font->GetFace();
}

// Cuts the text into runs with one face, one boldness and one level, and shapes each as a whole so
// that its letters can join and kern. Pictures become signs of their own, between runs. They are
// listed in the order of the text, so one index that moves forward finds them.
void TextLayout::Shape() {
    const std::u32string& text = _markup.characters;
    const int count = int(text.size());
    const std::vector<std::uint8_t> levels = FindDirections(text);
    const auto levelAt = [&](int i) { return levels.empty() ? std::uint8_t(0) : levels[std::size_t(i)]; };
    std::size_t picture = 0;
    const auto isBold = [&](int i) {
        return _markup.attributes[std::size_t(_markup.attributeOf[std::size_t(i)])].bold;
    };
    for (int i = 0; i < count;) {
        if (picture < _markup.pictures.size() && _markup.pictures[picture].first == i) {
            const Sprite* sprite = _markup.pictures[picture++].second.get();
            // A picture's width follows from the common height: a sprite of 64 by 32 has the shape
            // 2 and takes 2.3 of the type size. One without height counts as square.
            const float shape = sprite->size.y > 0 ? sprite->size.x / sprite->size.y : 1;
            _signs.push_back(
                {.character = i, .advance = PictureHeight * shape, .picture = sprite, .level = levelAt(i)});
            ++i;
            continue;
        }
        const bool bold = isBold(i);
        Font::Face* face = FaceAt(i);
        int end = i + 1;
        // Spaces and marks stay in the run without a search for their face, which could differ and
        // tear a word from its accents. A picture mark ends the run, so that the outer loop meets
        // it at its start.
        for (; end < count && isBold(end) == bold && levelAt(end) == levelAt(i); ++end) {
            const char32_t next = text[std::size_t(end)];
            if (next == TextMarkup::PictureMark) break;
            if (Follows(next) || (IsSpace(next) && !face->IsColoured())) continue;  // emoji have wide spaces
            if (FaceAt(end) != face) break;
        }
        ShapeRun(i, end, face, bold, levelAt(i));
        i = end;
    }
    // Made in advance because Finish() and Shorten() need their widths. If no font has the
    // character, the sign is left without a face, and the others test for that before they draw
    // it.
    for (const auto& [sign, character] : {std::pair(&_ellipsis, U'…'), std::pair(&_hyphen, U'-')}) {
        Font::Face* face = FindFace(*_font, character);
        if (!face) continue;
        *sign = {.face = face, .glyph = face->GlyphOf(character)};
        sign->advance = float(hb_font_get_glyph_h_advance(face->shaper, sign->glyph)) / face->unit;
    }
}

// Shapes one run and appends its signs in reading order, which Break() and FindBreaks() count on.
// The buffer is shared by all layouts, so shaping must stay on one thread.
void TextLayout::ShapeRun(int from, int to, Font::Face* face, bool bold, std::uint8_t level) {
    static hb_buffer_t* const buffer = hb_buffer_create();
    const std::u32string& text = _markup.characters;
    hb_buffer_clear_contents(buffer);
    // The whole text goes in, with the run as a part of it. So the shaper sees the neighbours,
    // which decide the form of joined letters, and the clusters it returns are places in the whole
    // text.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), int(text.size()), unsigned(from),
                        to - from);
    hb_buffer_guess_segment_properties(buffer);
    // After the guess, which sets a direction by itself; the level must win. Odd levels run from
    // right to left.
    hb_buffer_set_direction(buffer, level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // One sign for each letter, so that letters can appear and move one by one.
    const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)},
                                     {HB_TAG('c', 'l', 'i', 'g'), 0, 0, unsigned(-1)}};
    hb_shape(face->shaper, buffer, features, 2);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    const float unit = face->unit;
    const std::size_t first = _signs.size();
    for (unsigned i = 0; i < count; ++i) {
        Sign sign{.face = face, .glyph = glyphs[i].codepoint, .character = int(glyphs[i].cluster), .level = level};
        const char32_t character = text[std::size_t(sign.character)];
        // Hidden characters count as spaces: neither kind is drawn, and neither adds to the width
        // at the end of a line.
        sign.space = IsSpace(character) || IsHidden(character);
        // Division by the face's unit gives shares of the type size: 600 of 1000 becomes 0.6. A
        // line feed keeps no width of its own.
        if (character != '\n') sign.advance = float(places[i].x_advance) / unit;
        sign.offset = {float(places[i].x_offset) / unit, float(places[i].y_offset) / unit};
        if (bold) sign.bold = FalseBold;
        _signs.push_back(sign);
    }
    // The shaper gives them from the left.
    if (level % 2) std::reverse(_signs.begin() + long(first), _signs.end());
}

// Breaks are found between characters and then carried over to the signs. Afterwards a second pass
// takes back breaks that would leave too little of a Japanese phrase on the next line.
void TextLayout::FindBreaks() {
    const std::u32string text = WithoutHardCases(_markup.characters);
    std::vector<char> breaks(text.size());
    set_linebreaks_utf32(reinterpret_cast<const utf32_t*>(text.data()), text.size(), "", breaks.data());
    const std::vector<BreakPlace> places = FindJapaneseBreaks(text);
    for (std::size_t i = 0; i < _signs.size(); ++i) {
        Sign& sign = _signs[i];
        const int next = i + 1 < _signs.size() ? _signs[i + 1].character : int(text.size());
        // Signs of one character, such as a letter and its accent, must not be parted, so just the
        // last of them can get a break.
        if (next == sign.character) continue;
        // One sign can stand for several characters, such as a flag.
        const auto last = std::size_t(std::max(sign.character, next - 1));
        const char kind = breaks[last];
        sign.mustBreak = _markup.characters[std::size_t(sign.character)] == '\n';
        // Both neighbours must be marked as together: a line may still break right before or after
        // such a passage.
        const bool together = i + 1 < _signs.size() && Attributes(sign).together && Attributes(_signs[i + 1]).together;
        sign.mayBreak = kind == LINEBREAK_ALLOWBREAK && !together && !IsWithinNumber(text, last);
        if (!places.empty()) sign.place = places[last];
        // A break here cuts a word in any language, so it counts as the weakest kind.
        if (text[last] == SoftHyphen) sign.place = BreakPlace::WithinWord;
    }
    if (places.empty()) return;
    int letters = 0;  // to the end of the phrase
    // Runs backwards so that `letters` holds how many kana and kanji follow up to the end of the
    // phrase. In a phrase of five without inner word ends, one letter follows the fourth and two
    // follow the third, so neither may break; after the second there are three, and it may.
    for (std::size_t i = _signs.size(); i-- > 0;) {
        Sign& sign = _signs[i];
        if (sign.place == BreakPlace::BetweenPhrases) letters = 0;
        if (sign.place == BreakPlace::WithinWord && letters <= LonelyLetters) sign.mayBreak = false;
        const char32_t c = text[std::size_t(sign.character)];
        letters += c >= 0x3041 && c < 0xa000;
    }
}

float TextLayout::Advance(const Sign& sign, const TextStyle& style, float size) const {
    // Sizes from tags and the letter spacing grow along with best fit: a sign tagged 18 in a style
    // of 36, laid out at 72, gets 36. A line feed takes no spacing either, so it has no width at
    // all.
    const float own = Attributes(sign).Size(style.size) * size / style.size;
    return sign.advance * own + (sign.mustBreak ? 0 : style.letterSpacing * size / style.size);
}

// Tells whether the line stops at a soft hyphen with more text to come, so that a hyphen has to
// show. Finish() adds its width and SetLine() its sign; both ask here so that they agree.
bool TextLayout::EndsInWord(const Line& line) const {
    if (line.end == line.first || line.end == int(_signs.size()) || !_hyphen.face) return false;
    return _markup.characters[std::size_t(_signs[std::size_t(line.end) - 1].character)] == SoftHyphen;
}

// Works out width and height from `first` and `end`, so it must run again whenever `end` changes.
// Spaces at the end stay in the line but not in its width. The largest sign sets the height, and a
// line without signs is as high as plain text.
void TextLayout::Finish(Line& line, const TextStyle& style, float size) const {
    const Font::Face& face = _font->GetFace();
    int end = line.end;
    while (end > line.first && _signs[std::size_t(end) - 1].space) --end;
    line.width = 0;
    float largest = 0;
    for (int i = line.first; i < line.end; ++i) {
        const Sign& sign = _signs[std::size_t(i)];
        largest = std::max(largest, Attributes(sign).Size(style.size) * size / style.size);
        if (i < end) line.width += Advance(sign, style, size);
    }
    if (EndsInWord(line)) line.width += _hyphen.advance * size;
    if (line.first == line.end) largest = size;
    line.ascent = face.ascent * largest;
    line.descent = face.descent * largest;
    line.gap = face.lineGap * largest;
}

// Fills each line as far as it goes and cuts at the best break seen since its start. The result
// has at least one line, even for an empty text, which Height() and Set() rely on. With a width of
// 0 just line feeds end a line, and a line feed at the very end leaves an empty line after it.
std::vector<TextLayout::Line> TextLayout::Break(const TextStyle& style, float size, float width) const {
    std::vector<Line> lines(1);
    const int count = int(_signs.size());
    float x = 0;
    int lastBreak = -1;
    auto worth = BreakPlace::WithinWord;  // of that; a line that is almost empty is no better than a cut word
    for (int i = 0; i < count; ++i) {
        const Sign& sign = _signs[std::size_t(i)];
        x += Advance(sign, style, size);
        // A hair's breadth more is no reason to break: the width may be what Measure() gave.
        if (width > 0 && !sign.space && x > width + 0.01f && i > lines.back().first) {
            const bool atWord = lastBreak > lines.back().first;
            int cut = i;
            while (cut - 1 > lines.back().first &&
                   _signs[std::size_t(cut)].character == _signs[std::size_t(cut) - 1].character) {
                --cut;  // a letter keeps its marks
            }
            lines.back().end = atWord ? lastBreak : cut;
            lines.back().cutWord = !atWord;
            if (atWord) lines.back().endsAt = _signs[std::size_t(lastBreak) - 1].place;
            lines.push_back({.first = lines.back().end});
            // The loop adds one again, so the new line is measured from its first sign. With signs
            // of 30 in a width of 100, the fourth is too much; if the last break was after the
            // second, the third and fourth are gone over again.
            i = lines.back().first - 1;
            x = 0;
            lastBreak = -1;
            worth = BreakPlace::WithinWord;
            continue;
        }
        if (sign.mustBreak) {
            lines.back().end = i + 1;
            // Last of its paragraph, which SetLine() does not stretch when justified.
            lines.back().last = true;
            lines.push_back({.first = i + 1});
            x = 0;
            lastBreak = -1;
            worth = BreakPlace::WithinWord;
        } else if (sign.mayBreak && sign.place >= worth) {
            lastBreak = i + 1;
            worth = x > width * FullEnough ? sign.place : BreakPlace::WithinWord;
        }
    }
    lines.back().end = count;
    lines.back().last = true;
    for (Line& line : lines) Finish(line, style, size);
    return lines;
}

// A short centred text looks best in lines of one length; else its last word may stand alone.
std::vector<TextLayout::Line> TextLayout::BreakEvenly(const TextStyle& style, float size, float width) const {
    // Searches for the narrowest width that needs no more lines and has no more flaws than the
    // full one; the narrower the width, the more text moves down into the last line. The result is
    // the last attempt that was as good, or the plain lines if none was.
    std::vector<Line> lines = Break(style, size, width);
    if (style.align != TextAlign::Centre || width <= 0 || lines.size() < 2 || lines.size() > 4) return lines;
    const auto flaws = [](const std::vector<Line>& of) {
        // A flaw is a line that ends in a cut word or anywhere but at the end of a phrase.
        return std::ranges::count_if(
            of, [](const Line& line) { return line.cutWord || line.endsAt != BreakPlace::BetweenPhrases; });
    };
    const auto most = flaws(lines);
    float low = width / 2, high = width;
    // Five halvings: for a width of 400 it tries 300, then 250 or 350, and ends within 6.25 of the
    // limit.
    for (int step = 0; step < 5; ++step) {
        const float middle = (low + high) / 2;
        std::vector<Line> narrower = Break(style, size, middle);
        const bool isAsGood = narrower.size() == lines.size() && flaws(narrower) <= most;
        (isAsGood ? high : low) = middle;
        if (isAsGood) lines = std::move(narrower);
    }
    return lines;
}

// Line spacing stretches the steps between baselines, not the outer edges. Two lines with ascent
// 30, descent 10 and gap 4 at a spacing of 1.5 give 40 + 44 * 1.5 = 106.
float TextLayout::Height(const std::vector<Line>& lines, const TextStyle& style) {
    float height = lines.front().ascent + lines.back().descent;
    for (std::size_t i = 1; i < lines.size(); ++i) {
        height += (lines[i - 1].descent + lines[i].gap + lines[i].ascent) * style.lineSpacing;
    }
    return height;
}

Vec2 TextLayout::Measure(const TextStyle& style, float size, float width) const {
    const std::vector<Line> lines = Break(style, size, width);
    float widest = 0;
    for (const Line& line : lines) widest = std::max(widest, line.width);
    return {widest, Height(lines, style)};
}

// Finds a size in two passes with the same test, which sees `mayCutJapanese` by reference and
// becomes stricter when that changes. If nothing fits, the result is the smallest size allowed.
float TextLayout::Fit(const TextStyle& style, Vec2 area) const {
    bool mayCutJapanese = true;
    const auto fits = [&](float size) {
        const std::vector<Line> lines = Break(style, size, style.wrap ? area.x : 0);
        // A word cut for want of any break rules a size out in both passes. A line that ends
        // within a word at an allowed break, also at a soft hyphen, does so in the second.
        return Height(lines, style) <= area.y + 0.01f && std::ranges::none_of(lines, [&](const Line& line) {
                   return line.cutWord || line.width > area.x + 0.01f ||
                          (!mayCutJapanese && line.endsAt == BreakPlace::WithinWord);
               });
    };
    const auto largest = [&](float low, float high) {
        if (fits(high)) return high;
        // Eight halvings bring a range from 18 to 72 down to about 0.2 points. `low` is what is
        // returned, since `high` is known not to fit.
        for (int step = 0; step < 8; ++step) {
            const float middle = (low + high) / 2;
            (fits(middle) ? low : high) = middle;
        }
        return low;
    };
    const float size = largest(style.minSize, std::max(style.minSize, style.maxSize));
    // Letters that are a little smaller are easier to read than a word in two pieces.
    mayCutJapanese = false;
    // A size of 40 may shrink to 30 for whole words, but not below the style's minimum. If even
    // that leaves a word cut, shrinking gains nothing and the first size stays.
    const float smallest = std::max(style.minSize, size * SmallerForWholeWords);
    return fits(size) || !fits(smallest) ? size : largest(smallest, size);
}

// Keeps the lines that fit the height, though at least one, and puts an ellipsis on the last if
// others were dropped, and on each line that is too wide.
void TextLayout::Shorten(std::vector<Line>& lines, const TextStyle& style, float size, Vec2 area) const {
    std::size_t fitting = 1;
    while (fitting < lines.size() &&
           Height({lines.begin(), lines.begin() + long(fitting) + 1}, style) <= area.y + 0.01f) {
        ++fitting;
    }
    const bool tooMany = fitting < lines.size();
    lines.resize(fitting);
    for (Line& line : lines) {
        if (line.width <= area.x + 0.01f && !(tooMany && &line == &lines.back())) continue;
        // With an area of 120 and an ellipsis that takes 20, signs go until the line is at most
        // 100 wide. Spaces before the ellipsis go too, so that it touches the last word. Finish()
        // sets the width anew each time, so the ellipsis is added after the loop.
        const float room = area.x - _ellipsis.advance * size;
        while (line.end > line.first && (line.width > room || _signs[std::size_t(line.end) - 1].space)) {
            --line.end;
            Finish(line, style, size);
        }
        line.shortened = true;
        line.width += _ellipsis.advance * size;
    }
}

// Makes the drawn sign from a shaped one, with `pen` on the baseline. Boxes are shares of the type
// size until the corners are set, where they are multiplied by the sign's own size.
TextGlyph TextLayout::Glyph(const Sign& sign, const TextStyle& style, Vec2 pen, float size) const {
    const TextAttributes& attributes = Attributes(sign);
    TextGlyph glyph;
    glyph.character = sign.character;
    glyph.baseline = pen.y;
    glyph.size = attributes.Size(style.size) * size / style.size;
    glyph.bold = sign.bold;
    glyph.ownColor = attributes.color.has_value();
    Color color = attributes.color.value_or(White);
    color.a *= attributes.alpha;
    std::fill(std::begin(glyph.colors), std::end(glyph.colors), color);
    Rect box, uv;
    if (sign.picture) {
        const Sprite& sprite = *sign.picture;
        // The full height of the sprite becomes 1.15 of the type size and starts 0.22 below the
        // baseline, so it ends 0.93 above it. The trimmed part keeps its place within that.
        const float scale = PictureHeight / sprite.size.y;
        box = {sprite.trim.x * scale, sprite.trim.y * scale - PictureDrop, sprite.trim.width * scale,
               sprite.trim.height * scale};
        uv = sprite.Uv();
        glyph.texture = sprite.texture;
        glyph.picture = true;
    } else {
        const Font::Face::Glyph& shape = sign.face->Get(sign.glyph);
        box = shape.box;
        uv = shape.place.uv;
        glyph.texture = shape.place.texture;
        // A coloured sign of a font goes the way of pictures, so TextBlock::DrawPictures() draws
        // it and not the distance field.
        glyph.picture = shape.coloured;
    }
    glyph.visible = glyph.texture && !sign.space;
    glyph.bottom = box.y;
    glyph.top = box.y + box.height;
    const float slant = attributes.italic && !sign.picture ? Slant : 0;
    constexpr Vec2 corners[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) {
        const Vec2 at = box.At(corners[i]) + sign.offset;
        // A corner 0.7 above the baseline moves right by 0.14 of the size, and one below it moves
        // left.
        glyph.corners[i] = pen + Vec2{at.x + at.y * slant, at.y} * glyph.size;
        glyph.uv[i] = uv.At(corners[i]);
    }
    return glyph;
}

// Appends one line and its signs to the block. The signs are stored in reading order, as lines,
// links and gradual showing need them, while the pen visits them from left to right.
void TextLayout::SetLine(TextBlock& block, const Line& line, float baseline, float size) const {
    const TextStyle& style = block._style;
    TextAlign align = style.align;
    if (line.first < line.end) align = Attributes(_signs[std::size_t(line.first)]).align.value_or(align);
    // Negative for a line that is too wide: a centred one then sticks out equally on both sides,
    // and one aligned right sticks out on the left.
    const float spare = block._area.x - line.width;
    float stretch = 0;
    if (align == TextAlign::Justified && !line.last && spare > 0) {
        int end = line.end, spaces = 0;
        while (end > line.first && _signs[std::size_t(end) - 1].space) --end;
        // Shares the spare room among the spaces between words: 30 points over 6 spaces add 5 to
        // each. Those at the end do not count, as they hang over.
        for (int i = line.first; i < end; ++i) spaces += _signs[std::size_t(i)].space;
        if (spaces > 0) stretch = spare / float(spaces);
    }
    Vec2 pen{align == TextAlign::Centre ? spare / 2 : align == TextAlign::Right ? spare : 0, baseline};
    std::vector<Sign> signs(_signs.begin() + line.first, _signs.begin() + line.end);
    // An ellipsis or hyphen has no character of its own. It takes that of the line's last sign, so
    // that it appears together with it, has its size and colour and stands on the proper side of
    // it.
    const auto add = [&](Sign sign) {
        if (!_signs.empty()) {
            const Sign& last = _signs[std::size_t(std::max(0, line.end - 1))];
            sign.character = last.character;
            sign.level = last.level;
        }
        signs.push_back(sign);
    };
    if (line.shortened && _ellipsis.face) {
        add(_ellipsis);
    } else if (EndsInWord(line)) {
        add(_hyphen);
    }
    std::vector<std::uint8_t> levels;
    for (const Sign& sign : signs) levels.push_back(sign.level);
    for (std::size_t i = signs.size(); i > 0 && signs[i - 1].space; --i) levels[i - 1] = 0;  // hang over on the right

    const std::size_t first = block._glyphs.size();
    block._lines.push_back({int(first), int(signs.size()), baseline, line.ascent, line.descent, pen.x, line.width});
    block._glyphs.resize(first + signs.size());
    for (const int place : OrderFromLeft(levels)) {
        const Sign& sign = signs[std::size_t(place)];
        TextGlyph& glyph = block._glyphs[first + std::size_t(place)] = Glyph(sign, style, pen, size);
        const float left = pen.x;
        pen.x += Advance(sign, style, size) + (sign.space ? stretch : 0);
        // Where reading goes to the left, the next sign starts at this one's left edge.
        glyph.end = levels[std::size_t(place)] % 2 ? left : pen.x;
    }
}

// Lines under and through the text, after all its signs.
void TextLayout::SetLines(TextBlock& block, float size) const {
    // Draws each line as a bar that is one more sign, in the colours of the first sign it belongs
    // to. The bars come after all others, so the ranges in lines and links stay right while signs
    // are added.
    const std::size_t count = block._glyphs.size();
    const auto draw = [&](bool TextAttributes::* field, float from, float to) {
        for (const TextLine& line : block._lines) {
            for (int i = line.firstGlyph; i < line.firstGlyph + line.glyphCount;) {
                const auto attributes = [&](int glyph) -> const TextAttributes& {
                    const int character = block._glyphs[std::size_t(glyph)].character;
                    return _markup.attributes[std::size_t(_markup.attributeOf[std::size_t(character)])];
                };
                // A run lasts as long as the signs share one entry of attributes. A colour that
                // changes within an underlined passage therefore gives a new bar with its own
                // colour.
                const int first = i++;
                if (!(attributes(first).*field)) continue;
                const TextAttributes& same = attributes(first);
                while (i < line.firstGlyph + line.glyphCount && &attributes(i) == &same) ++i;
                const float left = first == line.firstGlyph ? line.left : block._glyphs[std::size_t(first) - 1].end;
                // Spaces at the end of a line hang over.
                const float right = std::min(block._glyphs[std::size_t(i) - 1].end, line.left + line.width);
                if (right <= left) continue;
                TextGlyph bar = block._glyphs[std::size_t(first)];
                const GlyphAtlas::Place solid = GlyphAtlas::Instance().Solid();
                bar.texture = solid.texture;
                // No index into the text: whatever looks up attributes by character has to run
                // before the bars are added, which is why Set() calls this last.
                bar.character = -1;
                bar.visible = true;
                bar.picture = false;
                const Rect box =
                    Rect::FromCorners({left, line.baseline + from * size}, {right, line.baseline + to * size});
                constexpr Vec2 corners[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
                for (int corner = 0; corner < 4; ++corner) {
                    bar.corners[corner] = box.At(corners[corner]);
                    // All corners point to the same filled spot, so the whole bar counts as
                    // inside.
                    bar.uv[corner] = solid.uv.Min();
                }
                block._glyphs.push_back(bar);
            }
        }
    };
    if (count == 0) return;
    // Shares of the size from the baseline: at 50 points an underline lies from 8 to 4.5 below it.
    draw(&TextAttributes::underline, -0.16f, -0.09f);
    draw(&TextAttributes::strike, 0.2f, 0.27f);
}

// Replaces all results in the block. The steps build on each other: the size decides the lines,
// shortening decides how many remain, and their height decides where the first baseline goes.
void TextLayout::Set(TextBlock& block) const {
    const TextStyle& style = block._style;
    const Vec2 area = block._area;
    const float size = style.bestFit ? Fit(style, area) : style.size;
    block._fittedSize = size;
    block._glyphs.clear();
    block._lines.clear();
    block._links.clear();
    std::vector<Line> lines = BreakEvenly(style, size, style.wrap ? area.x : 0);
    if (style.overflow == TextOverflow::Ellipsis) Shorten(lines, style, size, area);

    const float height = Height(lines, style);
    // Heights count upwards from the lower edge of the area, so the first line has the highest
    // baseline and the loop below goes down from there.
    float baseline = area.y - lines.front().ascent;
    if (style.place == TextPlace::Bottom) baseline = height - lines.front().ascent;
    if (style.place == TextPlace::Middle) {
        // Capitals and figures look centred when the room below them equals that above.
        const float capitals = _font->GetFace().capHeight * size;
        const float between = height - lines.front().ascent - lines.back().descent;
        // `between` reaches from the first baseline to the last. With an area of 100, capitals of
        // 20 and baselines 50 apart, the first lies at 65 and the last at 15, which leaves 15
        // above the capitals and 15 below.
        baseline = (area.y + between - capitals) / 2;
    }
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (i > 0) baseline -= (lines[i - 1].descent + lines[i].gap + lines[i].ascent) * style.lineSpacing;
        SetLine(block, lines[i], baseline, size);
    }

    block._links.resize(_markup.links.size());
    for (std::size_t i = 0; i < block._links.size(); ++i) block._links[i].id = _markup.links[i];
    block._bounds = {};
    bool any = false;
    for (std::size_t i = 0; i < block._glyphs.size(); ++i) {
        TextGlyph& glyph = block._glyphs[i];
        const int link = _markup.attributes[std::size_t(_markup.attributeOf[std::size_t(glyph.character)])].link;
        if (link >= 0) {
            TextLink& entry = block._links[std::size_t(link)];
            // The range goes from a link's first sign to its last, also across lines. A link
            // without signs keeps a count of 0.
            if (entry.glyphCount == 0) entry.firstGlyph = int(i);
            entry.glyphCount = int(i) - entry.firstGlyph + 1;
        }
    }
    // Bounds come from the lines with their full ascent and descent, not from the shapes. `any`
    // keeps the empty start value out of the union, which would pull in the corner of the area.
    for (const TextLine& line : block._lines) {
        const Rect box{line.left, line.baseline - line.descent, line.width, line.ascent + line.descent};
        block._bounds = any ? block._bounds.Union(box) : box;
        any = true;
    }
    if (style.overflow == TextOverflow::Cut) {
        for (TextGlyph& glyph : block._glyphs) {
            // Whole signs are hidden, not parts of them, with half a point to spare. Height is
            // judged from the baseline to the top of capitals, so a tail below the area does not
            // hide its letter.
            const bool inside = glyph.end <= area.x + 0.5f && glyph.baseline >= -0.5f &&
                                glyph.baseline + _font->GetFace().capHeight * glyph.size <= area.y + 0.5f;
            glyph.visible = glyph.visible && inside;
        }
    }
    SetLines(block, size);
}

}  // namespace engine
