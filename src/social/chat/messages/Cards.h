#pragma once

#include "engine/ui/Label.h"
#include "social/chat/messages/MessageView.h"

// The rows that are no bubbles.
namespace Zelk {

class AsyncAvatar;
class LocalizedText;
class ProgressBar;
class UIRewardComponent;
class WaitingButton;

// A mate's call for lives, or the player's own, which has no button.
class AskForLivesView : public MessageView {
public:
    DESCRIBED;
    static int GetLivesProgress(const ChatMessage& message);

protected:
    void OnCreate() override;
    void Show(bool isUpdate) override;

private:
    void RefreshHelpButton();
    base::Async<> HelpButtonHandler();

    base::Ref<engine::Label> _playerName;
    base::Ref<AsyncAvatar> _avatar;
    base::Ref<ProgressBar> _progress;
    base::Ref<engine::SceneObject> _heart;
    base::Ref<WaitingButton> _helpButton;
    int _receivedHelp = 0;
};

// What a mate's purchase gives to the others.
class IAPSharedMessageView : public MessageView {
public:
    DESCRIBED;

protected:
    void OnCreate() override;
    void Show(bool isUpdate) override;

private:
    base::Async<> ClaimButtonHandler();

    base::Ref<engine::Label> _buyerName;
    base::Ref<LocalizedText> _packDescriptionText;
    base::Ref<UIRewardComponent> _rewardComponent;
    base::Ref<WaitingButton> _claimButton;
};

// A call to play the running team event.
class TeamEventMessageView : public MessageView {
public:
    DESCRIBED;

protected:
    void OnCreate() override;
    void Show(bool isUpdate) override;

private:
    bool IsAboutCoop() const { return Message().GetMessageType() == MessageType::NudgeTeamEvent; }
    void PlayButtonHandler();

    base::Ref<LocalizedText> _title;
    base::Ref<engine::SceneObject> _playButton, _eventViewRoot;
};

// An announcement.
class SystemMessageView : public MessageView {
public:
    DESCRIBED;

protected:
    void Show(bool isUpdate) override;

private:
    base::Ref<engine::Label> _messageText;
};

}  // namespace Zelk
