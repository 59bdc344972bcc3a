#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "ui/widgets/lists/LoopScroll.h"

namespace Zelk {

// One of many texts, "widgets/Dropdown". Its list opens over everything else, below it or where there is room; a long
// one can be searched by typing.
class Dropdown : public engine::Component {
public:
    DESCRIBED;
    int shownRows = 6;  // a list with more gets the field to search in

    // They are shown literally.
    void SetOptions(std::vector<std::string> options, int selected = 0);
    const std::vector<std::string>& Options() const { return _options; }
    int Selected() const { return _selected; }  // -1 without options
    void Select(int index);                     // nobody is told
    base::Event<int> Chosen;                    // by the player, when it is another one

    bool IsOpen() const { return _popup->Active(); }
    void Open();
    void Close();

protected:
    void OnCreate() override;
    void OnDisable() override { Close(); }

private:
    friend class DropdownRow;
    void Place();
    void ShowMatches(const std::string& typed);
    void Choose(int index);

    base::Ref<engine::Label> _caption;
    base::Ref<engine::SceneObject> _popup;
    base::Ref<engine::RectTransform> _panel;
    base::Ref<engine::Button> _outside;
    base::Ref<engine::TextInput> _search;
    base::Ref<LoopScroll> _list;
    base::Ref<LoopScrollListItem> _rowTemplate;

    std::vector<std::string> _options;
    int _selected = -1;
};

}  // namespace Zelk
