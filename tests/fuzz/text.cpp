// Texts as others write them, with and without tags.
#include "Fuzz.h"

#include "engine/text/TextBlock.h"

std::vector<std::string> fuzz::Seeds() {
    return {"Hello from 🇩🇪 and <b>me</b> 👩‍🚀",
            "<size=150%><color=#f00>次のレベル</color> <link=a>はい</link>", "مرحبا\nשלום \xff"};
}

void fuzz::Feed(std::string_view bytes) {
    if (bytes.empty()) return;
    // Loaded once and shared by all inputs.
    static const auto font = engine::Font::Load("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
    engine::TextBlock text;
    // The first byte decides about tags: 'H' is 72, so they are on, while the Arabic seed begins
    // with an odd byte and is shown raw. Comparing with 0 also works where char is signed.
    text.SetStyle({.font = font, .size = 20, .tags = bytes[0] % 2 == 0});
    text.SetText(std::string(bytes));
    Expect(text.PreferredSize(200).y >= 0, "every text has a size");
}
