/*
 * Gives team and chat tests short ways to the live services and turns asynchronous work into plain
 * results by running frames until it is done. A usual test founds a team, waits for the chat, lets
 * scripted mates write and picks their messages out with AwaitMessage.
 */
#pragma once

#include "backend/chat/BrainCloudChatManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "social/chat/ChatActions.h"
#include "social/teams/SocialManager.h"
#include "support/game/Playing.h"

namespace Zelk {

class TeamFixture : public Playing {
protected:
    SocialManager& Social() { return *Service<SocialManager>(); }
    BrainCloudChatManager& Chat() { return *Service<BrainCloudChatManager>(); }
    ChatActions& Actions() { return *Service<ChatActions>(); }
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    template <class T>
    T Finish(base::Async<T> work) {
        WaitUntil([&] { return work.IsDone(); });
        return work.Take();
    }
    void AwaitChat() {
        ASSERT_TRUE(WaitUntil([&] { return Chat().IsChatConnected(); }));
    }
    // Alone in it, for the first twelve seconds.
    void StartInOwnTeam() {
        StartFrom(19);
        ASSERT_TRUE(Finish(Social().CreateTeam({"Night Owls"})));
        AwaitChat();
    }
    // The newest of that type, once there is one.
    ChatMessage AwaitMessage(MessageType type) {
        ChatMessage newest;
        WaitUntil([&] {
            // Later entries overwrite earlier ones, so the order of the messages decides which is
            // newest. If none arrives in time, the message returned has an empty Id.
            for (const auto& [id, message] : Chat().Messages()) {
                if (message.GetMessageType() == type) newest = message;
            }
            return !newest.Id.empty();
        });
        return newest;
    }
};

}  // namespace Zelk
