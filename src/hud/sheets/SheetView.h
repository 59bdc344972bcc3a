#pragma once

#include "core/text/ILocalizationManager.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/platform/StandIns.h"

namespace Zelk {

// One line of a sheet that offers several things to accept.
class SheetChoiceView : public engine::Component {
public:
    DESCRIBED;
    void Setup(const SheetChoice& choice);

private:
    base::Ref<engine::Image> _picture;
    base::Ref<engine::Label> _title, _subtitle;
};

// A button that opens a page over its sheet.
class SheetLink : public engine::Component {
public:
    DESCRIBED;
    std::string page;  // as Sheet::PageOf names it, or "SETTINGS" for those of the device
};

// A sheet of the device, on a canvas of its own. A button that is named like an Outcome answers with it.
class SheetView : public engine::Component {
public:
    DESCRIBED;

    // Ends with the answer, and the sheet then leaves by itself.
    base::Async<Answer> Show(const Sheet& sheet, ILocalizationManager& texts);
    base::Event<const std::string&> PageRequested;

protected:
    void End(Answer answer);

private:
    void Write(const Sheet& sheet, ILocalizationManager& texts);
    void BindButtons();
    void BindFields();
    void AddChoices(const std::vector<SheetChoice>& choices);
    base::Async<> Accept();
    void Raise(const Objection& objection);
    base::Async<> SlideAway();

    base::Ref<engine::Image> _picture;
    base::Ref<engine::SceneObject> _choices;
    base::Ref<SheetChoiceView> _choiceTemplate;
    base::Ref<engine::Label> _objection;
    base::Ref<engine::Button> _accept;  // where the texts are checked
    std::function<base::Async<Objection>(TypedTexts typed)> _check;
    base::Ref<ILocalizationManager> _texts;
    base::Promise<Answer> _answer;
    bool _isAnswered = false;
};

}  // namespace Zelk
