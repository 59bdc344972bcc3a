/*
 * Turns typed sizes, counts and colours into the packed numbers of TileParameters and shows them
 * in a debug panel. Each tile row hands its typed texts and its switch to a pack function, which
 * limits them before they are packed. The results are value rows, worked out anew on each update,
 * so they follow the typing without a button.
 */
#include "debug/editor/TileParameters.h"
#include "debug/panels/DebugPanelController.h"

#include <algorithm>

namespace Zelk {

namespace {

// An empty field or one that is no whole number counts as 0, which the clamp then lifts to 1.
int Limited(const TypedText& typed, int most) { return std::clamp(typed.Number().value_or(0), 1, most); }

struct Sizes {
    TypedText x, y, count;
};

// The last one is a switch, if it has a name.
void AddTile(DebugPanelController& panel, const std::string& name, const std::string& switchName,
             int (*pack)(const Sizes& typed, bool isOn)) {
    panel.Paragraph(name + ": width, height, count" + (switchName.empty() ? "" : ", " + switchName));
    DebugRow row = panel.Row();
    // Three fields share this row, so each needs a key of its own, or they would all remember the
    // same text.
    const Sizes typed{row.Field("1", name + " width"), row.Field("1", name + " height"),
                      row.Field("1", name + " count")};
    // One map serves all the tiles, by name. The reference outlives this call because the panel
    // keeps the map and a std::map never moves its entries.
    auto& isOn = panel.Keep<std::map<std::string, bool>>()[name];
    if (!switchName.empty()) row.Switch(isOn, [&isOn](bool on) { isOn = on; });
    row.Value([typed, &isOn, pack] { return fmt::to_string(pack(typed, isOn)); });
}

// The limit is a template argument so that each instance still fits the plain function pointer
// that AddTile takes.
template <int most>
int PackSize(const Sizes& typed, bool isSingle) {
    return TileParameters::SerializeParamsToInt(
        {Limited(typed.x, most), Limited(typed.y, most), Limited(typed.count, most), isSingle});
}

int PackTukTuk(const Sizes& typed, bool isMirror) {
    // The count goes on without a limit, since Serialize clamps it to 0 to 255 itself.
    return TileParameters::Serialize(
        {Limited(typed.x, 2), Limited(typed.y, 2), typed.count.Number().value_or(0), isMirror});
}

void ShowTileParameters(DebugPanelController& panel) {
    AddTile(panel, "Ice or metal bar", "single", PackSize<11>);
    AddTile(panel, "Squid", "single", PackSize<10>);
    AddTile(panel, "TNT", "", PackSize<99>);
    AddTile(panel, "Tuk-tuk", "mirrored", PackTukTuk);
    DebugRow colors = panel.Row("Colours");
    const TypedText typed = colors.Field("1,2,3,4");
    panel.Row("Soda").Value([typed] { return fmt::to_string(TileParameters::SodaColors(*typed)); });
    panel.Row("Dynamite").Value([typed] { return fmt::to_string(TileParameters::DynamiteColors(*typed)); });
}

}  // namespace

DEBUG_PANEL("tile parameters", ShowTileParameters);

}  // namespace Zelk
