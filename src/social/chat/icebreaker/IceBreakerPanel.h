#pragma once

#include "engine/ui/Image.h"
#include "social/chat/ChatPart.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class IceBreakerScreen;

// The question of the day above the messages. On a day without one, they take its room.
class IceBreakerPanel : public ChatPart {
public:
    DESCRIBED;
    void Refresh();
    void FollowDay();  // the page may stay open until the next question comes

protected:
    void OnCreate() override;
    void OnEnable() override { _alreadyAnsweredHolder->SetActive(false); }

private:
    void ClickHandler();
    base::Async<> ShowAlreadyAnsweredText();

    base::Ref<LocalizedText> _titleText, _questionText;
    base::Ref<engine::Image> _characterIcon;
    base::Ref<engine::SceneObject> _highlightHolder, _answeredSign, _alreadyAnsweredHolder;
    base::Ref<engine::RectTransform> _below;
    base::Ref<IceBreakerScreen> _screen;
    base::Async<> _note;
    std::chrono::sys_days _day = {};
};

}  // namespace Zelk
