/*
 * Asks the inbox for all messages and, when that asynchronous fetch ends, turns its outcome into
 * the command's status, success or failure.
 */
#pragma once

#include "core/commands/CommandBase.h"
#include "services/IInbox.h"

namespace Zelk {

class GetAllMessagesCommand : public CommandBase {
protected:
    void CommandExecutionStart(IContext& context) override {
        context.Resolve<IInbox>()->GetAllMessages().Then(this, [this](const base::Async<>& fetch) {
            if (fetch.Succeeded()) return SetStatus(CommandStatus::Success);
            fetch.Error();  // no news: the next look comes by itself
            SetStatus(CommandStatus::Failure, "Get All Messages request failed.");
        });
    }
};

}  // namespace Zelk
