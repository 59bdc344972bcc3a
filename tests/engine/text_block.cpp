/*
 * Checks how a text block turns a tagged string into characters, glyphs, lines, links and finally
 * pixels. Several tests change the fixture's style and pass a string to Lines or Plain, which hand
 * both to the text block and give back ASCII with a question mark for any other character. Others
 * read the glyphs directly, and the drawing tests render a frame and compare single pixels at
 * places worked out from glyph corners or the area. The fonts come from fixed system paths, so
 * these must be installed for the tests to run.
 */
#include "base/Error.h"
#include "base/Utf8.h"
#include "draw_fixture.h"
#include "engine/text/JapanesePhrases.h"
#include "engine/text/TextBlock.h"
#include "engine/ui/Label.h"

#include <gmock/gmock.h>

#include <map>
#include <random>

namespace engine {

namespace {

using testing::ElementsAre;

constexpr const char* Latin = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
constexpr const char* LatinBold = "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf";
constexpr const char* Japanese = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc";

class Texts : public DrawTest {
protected:
    Texts() {
        style.font = Font::Load(Latin);
        style.size = 20;
        style.align = TextAlign::Left;
        text.SetArea({200, 100});
    }

    // What each line says, without the spaces at its end.
    std::vector<std::string> Lines(const std::string& of) {
        // Style and text are set anew on each call, so a test only has to change the style member
        // beforehand. Some tests call this just for that effect and then ask the text block
        // itself.
        text.SetStyle(style);
        text.SetText(of);
        std::vector<std::string> lines;
        for (const TextLine& line : text.Lines()) {
            std::string& said = lines.emplace_back();
            for (int i = line.firstGlyph; i < line.firstGlyph + line.glyphCount; ++i) {
                // A glyph holds an index into Characters, not the letter. Letters joined into one
                // glyph therefore count once here, while Plain counts each character.
                const char32_t c = text.Characters()[std::size_t(text.Glyphs()[std::size_t(i)].character)];
                said += c < 128 ? char(c) : '?';
            }
            while (!said.empty() && (said.back() == ' ' || said.back() == '\n')) said.pop_back();
        }
        return lines;
    }

    std::string Plain(const std::string& of) {
        text.SetStyle(style);
        text.SetText(of);
        std::string plain;
        for (const char32_t c : text.Characters()) plain += c < 128 ? char(c) : '?';
        return plain;
    }

    TextBlock text;
    TextStyle style;
};

TEST_F(Texts, ReadsTagsAndShowsWhatIsNone) {
    EXPECT_EQ(Plain("a<b>b</b> <i>c<br>d"), "ab c\nd");
    // A closing tag with nothing to close vanishes, but an opening tag with an unknown name or
    // value stays as text. So the unknown colour is shown while its closing tag is not.
    EXPECT_EQ(Plain("</b>1 < 2 > <heart> <color=nothing>x</color> <"), "1 < 2 > <heart> <color=nothing>x <");
    EXPECT_EQ(Plain("<noparse><b>x</b></noparse><b>y"), "<b>x</b>y");
    // A sprite that cannot be found leaves no character, and each of the two broken bytes becomes
    // one replacement character instead of ending the text.
    EXPECT_EQ(Plain("<sprite name=unknown>x\xff\xc3"), "x??");
    style.tags = false;
    EXPECT_EQ(Plain("<b>x</b>"), "<b>x</b>");
}

TEST_F(Texts, TagsNestInAnyOrder) {
    text.SetStyle(style);
    // The tags overlap instead of nesting: the first closing colour tag ends blue although the
    // size was opened before it and is still open. Colour and size thus each need their own stack.
    // Blue falls back to red at size 40, then the size falls back to 20, and last the colour to
    // the style's white.
    text.SetText("<color=red>r<size=200%>R<#00f>b</color>R</size>r</color>w");
    const auto& glyphs = text.Glyphs();
    ASSERT_EQ(glyphs.size(), 6u);
    const auto look = [&](std::size_t i) { return std::pair(glyphs[i].size, glyphs[i].colors[0]); };
    EXPECT_EQ(look(0), std::pair(20.0f, Red));
    EXPECT_EQ(look(1), std::pair(40.0f, Red));
    EXPECT_EQ(look(2), std::pair(40.0f, Blue));
    EXPECT_EQ(look(3), std::pair(40.0f, Red));
    EXPECT_EQ(look(4), std::pair(20.0f, Red));
    EXPECT_EQ(look(5), std::pair(20.0f, White));
    EXPECT_FALSE(glyphs[5].ownColor);
}

TEST_F(Texts, WrapsBetweenWordsAndFits) {
    EXPECT_THAT(Lines("one two three four five six seven"), ElementsAre("one two three four", "five six seven"));
    EXPECT_THAT(Lines("a\n\nb"), ElementsAre("a", "", "b"));
    EXPECT_THAT(Lines("one two three four <nobr>five six</nobr> seven eight"),
                ElementsAre("one two three four", "five six seven eight"));
    EXPECT_THAT(Lines(""), ElementsAre(""));
    // The space between 1 and 500 is no place to break, so the line ends after the third pair and
    // not after a lone 1.
    EXPECT_THAT(Lines("1 500 1 500 1 500 1 500"), ElementsAre("1 500 1 500 1 500", "1 500")) << "numbers stay whole";
    text.SetArea({120, 100});
    // The soft hyphen keeps a glyph even where it is not used, which reads as one question mark.
    // At a break a second glyph joins it, hence two.
    EXPECT_THAT(Lines("Freiheits\u00adstatue"), ElementsAre("Freiheits??", "statue")) << "the hyphen shows";
    text.SetArea({200, 100});
    EXPECT_THAT(Lines("Freiheits\u00adstatue"), ElementsAre("Freiheits?statue"));
    const Vec2 size = text.PreferredSize();
    text.SetText("exactly as wide as asked");
    // The area gets exactly the width the text asked for. Rounding in the sum of the advances must
    // not push the last word onto a second line.
    text.SetArea({text.PreferredSize().x, 100});
    EXPECT_EQ(text.Lines().size(), 1u);
    EXPECT_GT(size.y, 0);

    text.SetArea({200, 100});
    style.overflow = TextOverflow::Ellipsis;
    style.wrap = false;
    Lines("one two three four five six seven");
    EXPECT_EQ(text.Lines().size(), 1u);
    EXPECT_LE(text.Lines()[0].width, 200.1f);

    // Best fit may go up as well as down: a short word grows from the style's 20 to beyond 60,
    // until the area's width or height stops it.
    style.wrap = style.bestFit = true;
    style.maxSize = 300;
    Lines("Play");
    EXPECT_GT(text.FittedSize(), 60);
    EXPECT_LE(text.Bounds().width, 200.1f);
    EXPECT_LE(text.Bounds().height, 100.1f);
    const float large = text.FittedSize();
    Lines("Extraordinarily long words");
    EXPECT_LT(text.FittedSize(), large);
    for (const TextLine& line : text.Lines()) EXPECT_LE(line.width, 200.1f);
}

TEST_F(Texts, ShortCentredTextsHaveEvenLines) {
    text.SetArea({200, 100});
    const char* sentence = "Every star that you win builds";
    EXPECT_THAT(Lines(sentence), ElementsAre("Every star that you", "win builds"));
    style.align = TextAlign::Centre;
    // Left-aligned lines are filled greedily, giving 19 and 10 letters. Centred, the word "you"
    // moves down so that the lines have 15 and 14.
    EXPECT_THAT(Lines(sentence), ElementsAre("Every star that", "you win builds"));
}

TEST_F(Texts, JapaneseBreaksBetweenPhrases) {
    // Writes the break places into the text: a bar between phrases, a slash at a weaker place, and
    // nothing inside a word. There is one place for each letter, saying what follows it, and the
    // last letter gets no mark.
    const auto broken = [](std::u32string_view text) {
        std::u32string parts;
        const std::vector<BreakPlace> places = FindJapaneseBreaks(text);
        for (std::size_t i = 0; i < places.size(); ++i) {
            parts += text[i];
            if (i + 1 == places.size() || places[i] == BreakPlace::WithinWord) continue;
            parts += places[i] == BreakPlace::BetweenPhrases ? U'|' : U'/';
        }
        return parts;
    };
    EXPECT_EQ(broken(U"次のレベルをクリアして、お金を受け取ろう！"), U"次の|レベルを|クリアして、|お金を|受け取ろう！");
    EXPECT_EQ(broken(U"毎日の「お祭り」で町の人と会う"), U"毎日の|「お祭り」で|町の|人と|会う");
    EXPECT_EQ(broken(U"無料ルーレットで20コイン"), U"無料/ルーレットで|20コイン");
    // Without any kana the text is not taken for Japanese and no places come back at all, so the
    // loop writes nothing, not even the letters.
    EXPECT_EQ(broken(U"中文沒有空格"), U"");

    style.font = Font::Load(Japanese);
    text.SetArea({20 * 7 + 1, 100});  // as wide as seven letters
    const auto lengths = [&](const char* of) {
        std::vector<std::size_t> letters;
        for (const std::string& line : Lines(of)) letters.push_back(line.size());
        return letters;
    };
    // Seven letters would fit, but the phrase ends after six, so the line stops there.
    EXPECT_THAT(lengths("次のレベルをクリアして"), testing::ElementsAre(6, 5));
    // The phrase ends after two letters here. Stopping there would waste five of seven places, so
    // the long word is cut where the line is full.
    EXPECT_THAT(lengths("次のスーパーマーケット"), testing::ElementsAre(7, 4)) << "the line would be almost empty";

    // Eight letters need two lines. A break after the sixth would leave the two letters of the
    // ending by themselves, so it falls one letter earlier.
    EXPECT_THAT(lengths("スーパーマーです"), testing::ElementsAre(5, 3)) << "です does not stand alone";

    style.bestFit = true;
    style.minSize = 10, style.maxSize = 20;
    // Eight letters at size 20 need 160 of the 141 units. At about 17 they fit on one line, and
    // shrinking is preferred to cutting the word as long as minSize allows it.
    EXPECT_THAT(lengths("アートセルフィー"), testing::ElementsAre(8)) << "a little smaller, but whole";
}

TEST_F(Texts, FallbacksCanChangeWhileTheTextShows) {
    text.SetStyle(style);
    text.SetText("A旅");
    const Vec2 missing = text.PreferredSize();
    // The text block is not told of this change. It has to notice by itself that the font it
    // shares has new fallbacks and measure again, or it would go on with the glyph for a missing
    // letter.
    style.font->SetFallbacks({Font::Load(Japanese)});
    EXPECT_NE(text.PreferredSize(), missing);
    EXPECT_EQ(text.Glyphs().size(), 2u);
    EXPECT_THROW(Font::Load("/usr/share/no/font.ttf"), base::Error);
    EXPECT_THROW(Font::Load("/etc/hostname"), base::Error);
}

TEST_F(Texts, ArabicRunsFromTheRightAndNumbersInItFromTheLeft) {
    const auto fromLeft = [&](const std::string& of) {
        text.SetStyle(style);
        text.SetText(of);
        // The map sorts the letters by their left edge, which gives the order on the screen
        // whatever the order in memory. Invisible glyphs such as spaces are left out, so none
        // appear in the expected strings.
        std::map<float, char32_t> letters;
        for (const TextGlyph& glyph : text.Glyphs()) {
            if (glyph.visible) letters[glyph.corners[0].x] = text.Characters()[std::size_t(glyph.character)];
        }
        std::u32string seen;
        for (const auto& [x, letter] : letters) seen += letter;
        return seen;
    };
    EXPECT_EQ(fromLeft("سلام 12"), U"12ملس") << "its second and third letter are drawn as one";
    EXPECT_EQ(fromLeft("Hi عمر!"), U"Hiرمع!");
    // The first strong letter is Arabic, so the whole line runs from the right and the exclamation
    // mark ends up at the far left. In the line before, "Hi" came first and the mark stayed at the
    // right.
    EXPECT_EQ(fromLeft("عمر is here!"), U"!ishereرمع") << "whose text it is decides";
    EXPECT_EQ(fromLeft(Label::Literal("عمر") + " is here!"), U"رمعishere!") << "a name turns no sentence round";
}

TEST_F(Texts, EmojiAreColouredAndWhole) {
    style.font->SetFallbacks({Font::Load("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf")});
    text.SetStyle(style);
    text.SetText("a 👍🏽🇩🇪1️⃣ 1");
    const auto pictures = std::ranges::count_if(text.Glyphs(), &TextGlyph::picture);
    EXPECT_EQ(pictures, 3) << "a thumb with its colour, a flag, a key";
    EXPECT_FALSE(text.Glyphs().back().picture);
    // Glyph 2 follows the letter and the space. The thumb and its skin colour are two characters
    // but one glyph, about 25 wide at size 20.
    const TextGlyph thumb = text.Glyphs()[2];
    EXPECT_NEAR(thumb.corners[2].x - thumb.corners[0].x, 25, 1);
    renderer.Begin(camera);
    text.Draw(renderer, {});
    const Vec3 centre = (thumb.corners[0] + thumb.corners[2]) / 2;
    const Color skin = Finish().Get(int(centre.x), int(centre.y));
    EXPECT_GT(skin.r, skin.b + 0.2f);
}

TEST_F(Texts, LinksAndPicturesHaveAPlace) {
    const auto coin = std::make_shared<Sprite>(Sprite::Of(DrawTest::Plain(Green)));
    // The hook is static and its lambda refers to the local coin, so it must be cleared before the
    // test ends. The picture already placed in the text keeps working without it.
    TextBlock::FindSprite = [&](std::string_view name) { return name == "coin" ? coin : nullptr; };
    text.SetStyle(style);
    text.SetText("go <link=\"shop\">here</link> <sprite name=\"coin\">");
    ASSERT_EQ(text.Links().size(), 1u);
    TextBlock::FindSprite = nullptr;
    const TextLine line = text.Lines()[0];
    const float middle = line.baseline + 5;
    // Glyph 4 is the first "e" of "here" and so inside the link, while glyph 0 belongs to "go" and
    // must find none.
    const TextLink* link = text.LinkAt({text.Glyphs()[4].end, middle});
    ASSERT_NE(link, nullptr);
    EXPECT_EQ(link->id, "shop");
    EXPECT_EQ(text.LinkAt({text.Glyphs()[0].end, middle}), nullptr);
    EXPECT_TRUE(text.Glyphs().back().picture);
    renderer.Begin(camera);
    text.Draw(renderer, {});
    const Vec3 centre = (text.Glyphs().back().corners[0] + text.Glyphs().back().corners[2]) / 2;
    ExpectColor(Finish(), int(centre.x), int(centre.y), Green);
}

TEST_F(Texts, SurvivesAnyTextInAnyArea) {
    // Some pieces are halves of tags, which become whole, or stay broken, depending on what chance
    // puts behind them.
    const std::string_view pieces[] = {"<b>",
                                       "</b>",
                                       "<size=",
                                       "200%>",
                                       "<size=-99>",
                                       "<sprite name=coin>",
                                       "</u>",
                                       "<u>",
                                       "word",
                                       " ",
                                       "\n",
                                       "<",
                                       ">",
                                       "旅",
                                       "\xff",
                                       "<s>",
                                       "<link=a>",
                                       "</link>",
                                       "<align=justified>",
                                       "<color=#12",
                                       "\u0301",
                                       "<nobr>",
                                       "\t"};
    const auto coin = std::make_shared<Sprite>(Sprite::Of(DrawTest::Plain(Green)));
    TextBlock::FindSprite = [&](std::string_view) { return coin; };
    // The fixed seed makes each run try the same texts, so a failure can be repeated.
    std::minstd_rand random(7);
    renderer.Begin(camera);
    for (int round = 0; round < 400; ++round) {
        std::string of;
        for (unsigned i = random() % 12; i > 0; --i) of += pieces[random() % std::size(pieces)];
        // These divisors have to match the number of values in each enum. A value added to one is
        // not tried until its divisor grows.
        style.overflow = TextOverflow(random() % 3);
        style.place = TextPlace(random() % 3);
        style.align = TextAlign(random() % 4);
        style.wrap = random() % 2;
        style.bestFit = random() % 2;
        text.SetStyle(style);
        // Widths of 0 to 120 and heights of 0 to 60 include an area without any room, which must
        // not hang or crash the wrapping and fitting.
        text.SetArea({float(random() % 4) * 40, float(random() % 3) * 30});
        text.SetText(of);
        text.Draw(renderer, {});
        text.LinkAt(text.Area() / 2);
        EXPECT_GE(text.PreferredSize(50).y, 0) << of;
        // Even an empty text has one line, so callers may read the first line without asking.
        ASSERT_FALSE(text.Lines().empty());
    }
    TextBlock::FindSprite = nullptr;
    Finish();
}

TEST_F(Texts, ShowsAllOfUnicode) {
    constexpr int characters = 0x110000, inOneText = 0x4000;
    text.SetStyle(style);
    for (int first = 0; first < characters; first += inOneText) {
        std::u32string all;
        // Each character comes twice, so it also meets itself as a neighbour. The 68 texts
        // together cover all code points, including those that are not assigned.
        for (char32_t c = char32_t(first); c < char32_t(first + inOneText); ++c) all += {c, c};
        text.SetText(base::ToUtf8(all));
        EXPECT_GT(text.PreferredSize(200).y, 0);
    }
}

TEST_F(Texts, FlagsAreNeverCutInTwo) {
    // Two letters each, which a font with flags joins.
    EXPECT_THAT(Lines("Hello from 🇩🇪 and 🇫🇷🇮🇹 again"), ElementsAre("Hello from ?? and", "???? again"));
}

TEST_F(Texts, OutlineShadowAndGreyShow) {
    style.font = Font::Load(LatinBold);
    style.size = 100;
    style.align = TextAlign::Centre;
    style.color = Red;
    text.SetStyle(style);
    text.SetText("I");
    Material look("", "Text");
    look.Set("_OutlineColor", Green);
    look.Set("_OutlineWidth", 0.1f);
    look.Set("_ShadowColor", Blue);
    look.Set("_ShadowOffset", Vec4{0.4f, 0, 0, 0});
    const auto draw = [&](float grey) {
        renderer.Begin(camera);
        text.Draw(renderer, {}, {.material = &look, .grey = grey});
        return Finish();
    };
    const Bitmap image = draw(0);
    ExpectColor(image, 100, 50, Red);
    ExpectColor(image, 86, 50, Green);
    // The shadow's offset is a fraction of the font size: 0.4 of 100 puts it 40 to the right of
    // the stem, which is centred at 100.
    ExpectColor(image, 140, 50, Blue);
    ExpectColor(image, 30, 50, Black);
    // Full grey keeps the brightness: pure red counts for about 0.3.
    ExpectColor(draw(1), 100, 50, {0.3f, 0.3f, 0.3f, 1});
    // Its letters can be hidden one by one, and their corners moved.
    text.SetShown(0);
    ExpectColor(draw(0), 100, 50, Black);
    text.SetShown(-1);
    // Glyph corners can be changed in place and are drawn as they are. Moved by 70, the stem goes
    // from 100 to 30.
    for (Vec3& corner : text.Glyphs()[0].corners) corner.x -= 70;
    ExpectColor(draw(0), 30, 50, Red);
    // Builds the corners anew and so throws away what was moved by hand.
    text.Refresh();
    ExpectColor(draw(0), 100, 50, Red);
}

}  // namespace

}  // namespace engine
