#include "debug/editor/TileParameters.h"
#include "debug/panels/DebugPanelController.h"

#include <algorithm>

namespace Zelk {

namespace {

int Limited(const TypedText& typed, int most) { return std::clamp(typed.Number().value_or(0), 1, most); }

void ShowTileParameters(DebugPanelController& panel) {
    struct Kind {
        const char* name;
        int longest;
    };
    for (const auto& [name, longest] : {Kind{"Ice or metal bar", 11}, Kind{"Squid", 10}, Kind{"TNT", 99}}) {
        auto& isSingle = panel.Keep<std::map<std::string, bool>>()[name];
        panel.Paragraph(std::string(name) + ": width, height, count, single");
        DebugRow row = panel.Row();
        const TypedText x = row.Field("1", name + std::string(" width"));
        const TypedText y = row.Field("1", name + std::string(" height"));
        const TypedText count = row.Field("1", name + std::string(" count"));
        row.Switch(isSingle, [&isSingle](bool on) { isSingle = on; });
        row.Value([x, y, count, &isSingle, most = longest] {
            return fmt::to_string(TileParameters::SerializeParamsToInt(
                {Limited(x, most), Limited(y, most), Limited(count, most), isSingle}));
        });
    }
    DebugRow colors = panel.Row("Colours");
    const TypedText typed = colors.Field("1,2,3,4");
    panel.Row("Soda").Value([typed] { return fmt::to_string(TileParameters::SodaColors(*typed)); });
    panel.Row("Dynamite").Value([typed] { return fmt::to_string(TileParameters::DynamiteColors(*typed)); });
}

}  // namespace

DEBUG_PANEL("tile parameters", ShowTileParameters);

}  // namespace Zelk
