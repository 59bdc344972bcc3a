#pragma once

#include "base/Hold.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

// Marks something on a canvas that a tutorial may lift above its dimming and point at:
//
//     {"name": "Story", "TutorialElementsHighlighter": {"_elementType": "hud_story"}}
//
// Elements are lifted by their type, also those that appear only later.
class TutorialElementsHighlighter : public engine::Component {
public:
    DESCRIBED;
    static constexpr const char* OverrideSortingLayerName = "Overlay";
    static constexpr int OverrideSortingOrder = 200;

    // Lifted until the last of these has let go.
    static base::Hold Highlight(const std::string& elementType);
    static bool IsHighlighted(const std::string& elementType);
    // All stand in their places while a window lies over the tutorial.
    static void SetResting(bool isResting);

    static std::vector<TutorialElementsHighlighter*> GetElementsOfType(const std::string& elementType);
    // The first that is seen. None, and more than one, is logged; null if there is none.
    static TutorialElementsHighlighter* GetElementOfType(const std::string& elementType);

    const std::string& ElementType() const { return _elementType; }
    void SetElementType(std::string elementType);

protected:
    void OnCreate() override;
    void OnEnable() override { Refresh(); }
    void OnDestroy() override;

private:
    struct Place {
        bool overrideSorting;
        engine::SortingLayer layer;
        int order;
    };

    void Refresh();
    static void RefreshAll();

    std::string _elementType;
    int _sortingOrderOffset = 0;
    std::optional<Place> _home;  // its own, while it is lifted
};

}  // namespace Zelk
