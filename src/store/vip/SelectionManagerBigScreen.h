#pragma once

#include "engine/ui/Button.h"
#include "store/vip/VipProductsManager.h"

namespace Zelk {

class AlternateVariantsDropdown;
class SelectorOptionBigScreen;

// A product's variants: a button for each axis, and one list of values that stands on the button that was tapped. After
// a pick it slides on to the next axis, and closes after the last. While it moves it takes no taps.
class SelectionManagerBigScreen : public engine::Component {
public:
    DESCRIBED;
    base::Event<> VariantChanged;

    // The first value of each is chosen. Axes and values for which the view has no place are left out.
    void Init(const std::vector<PBConfig::ProductOptions>& axes);
    ProductVariant GetVariant() const;

    bool IsOpen() const { return _currentAxis.has_value(); }
    void HideSelection();

protected:
    void OnCreate() override;
    void OnDisable() override { CloseAtOnce(); }

private:
    struct Axis {
        PBConfig::ProductOptions options;
        size_t selected = 0;
    };

    void OnSelector(size_t axis);
    void OnRow(size_t row);
    void ShowSelectors();
    base::Async<> Entry(size_t axis);
    float Exit(float selectedRowsTime);
    base::Async<> ExitToNext();
    base::Async<> Close();
    void HideList();
    void CloseAtOnce();
    engine::Vec2 PlaceOver(size_t axis) const;

    std::vector<base::Ref<AlternateVariantsDropdown>> _selectors;
    std::vector<base::Ref<SelectorOptionBigScreen>> _rows;
    base::Ref<engine::SceneObject> _list;

    std::vector<Axis> _axes;
    std::optional<size_t> _currentAxis;
    base::Async<> _motion;
};

}  // namespace Zelk
