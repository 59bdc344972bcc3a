#pragma once

#include "base/Numbers.h"
#include "base/Registry.h"
#include "core/context/IContext.h"
#include "engine/scene/Component.h"

#include <fmt/format.h>

#include <functional>
#include <map>
#include <typeindex>

// A panel of the debug screen is one function, which tells what there is at this moment:
//
//     static void ShowTipJar(DebugPanelController& panel) {
//         const auto jar = panel.Service<TipJarManager>();
//         panel.Row("Coins").Value([=] { return fmt::to_string(jar->Coins()); }).Button("Fill", [=] { jar->Fill(); });
//     }
//     DEBUG_PANEL("tip jar", ShowTipJar);
//
// It runs again after each button, switch and choice, so nobody refreshes a row. What was typed and chosen stays.
#define DEBUG_PANEL(id, Function) REGISTER(::Zelk::DebugPanel, id, {Function, true})
// One that only other panels open, since it is about what was chosen there.
#define DEBUG_DETAILS(id, Function) REGISTER(::Zelk::DebugPanel, id, {Function, false})

namespace engine {
class Label;
}

namespace Zelk {

class DebugPanelController;
class DebugScreenController;

struct DebugPanel {
    void (*show)(DebugPanelController& panel);
    bool isInMenu;
};

// What stands in a field when it is asked, which is mostly when a button is pressed.
class TypedText {
public:
    explicit TypedText(std::shared_ptr<std::string> text) : _text(std::move(text)) {}
    const std::string& operator*() const { return *_text; }
    void Set(std::string text) const { *_text = std::move(text); }  // from a button of the panel
    bool IsEmpty() const { return _text->empty(); }
    std::optional<int> Number() const { return base::ToNumber(*_text); }  // nothing unless it is a whole number

private:
    std::shared_ptr<std::string> _text;
};

// Its parts share the width. In tests and scripts a row is called like its caption, and a button too: "Coins/Fill".
class DebugRow {
public:
    DebugRow& Text(const std::string& text);              // as it is, never as markup
    DebugRow& Value(std::function<std::string()> value);  // always up to date
    DebugRow& Button(const std::string& caption, std::function<void()> action);
    DebugRow& Switch(bool isOn, std::function<void(bool)> switched);
    // Something to write in. With a function, that gets what was typed once the field is left. Several in a row need
    // keys of their own, by which the panel remembers what was typed.
    TypedText Field(const std::string& text = {}, const std::string& key = {});
    DebugRow& Field(const std::string& text, std::function<void(const std::string&)> ended);
    // One of many, by its place. With a function, that hears of another choice; the other form remembers it.
    int Choice(std::vector<std::string> options);
    DebugRow& Choice(std::vector<std::string> options, int chosen, std::function<void(int)> choose);

private:
    friend class DebugPanelController;
    DebugRow(DebugPanelController& panel, engine::SceneObject& row) : _panel(&panel), _row(&row) {}
    engine::SceneObject& AddPart(const char* view, const std::string& name);

    DebugPanelController* _panel;
    engine::SceneObject* _row;
};

class DebugPanelController : public engine::Component {
public:
    DESCRIBED;
    void Init(DebugScreenController& screen, const DebugPanel& panel);

    DebugRow Row(const std::string& caption = {});
    void Paragraph(const std::string& text);  // as many lines as it takes
    engine::SceneObject& View(const char* name);

    DebugScreenController& Screen() const { return *_screen; }
    IContext& Services() const;
    template <class T>
    base::Ref<T> Service() const {
        return Services().Resolve<T>();
    }
    // What the panel keeps until it is closed: made when it is first asked for.
    template <class T>
    T& Keep() {
        auto& kept = _kept[typeid(T)];
        if (!kept) kept = std::make_shared<T>();
        return *static_cast<T*>(kept.get());
    }
    void Refresh() { _isOutdated = true; }

protected:
    void OnUpdate() override;

private:
    friend class DebugRow;
    void Show();

    base::Ref<DebugScreenController> _screen;
    base::Ref<engine::SceneObject> _rows;
    const DebugPanel* _panel = nullptr;
    bool _isOutdated = false;
    std::vector<std::pair<base::Ref<engine::Label>, std::function<std::string()>>> _values;
    std::map<std::string, std::shared_ptr<std::string>> _typed;  // by the captions of their rows
    std::map<std::string, int> _chosen;
    std::map<std::type_index, std::shared_ptr<void>> _kept;
};

}  // namespace Zelk
