#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "core/context/IContext.h"

#include <optional>

namespace Zelk {

// A question with two answers. All its texts are ids, unless it says otherwise.
struct InteractableDialog {
    std::string text;
    std::string acceptTitle = "DIALOG_YES", declineTitle = "DIALOG_NO";
    std::optional<std::string> header = {};  // always an id
    bool areTextsReady = false;
    bool highlightsAccept = false;
    bool isLoss = false;  // accepting takes something away: then the green button declines
};

// Closed: by its cross or the back key. None: it went, or never came, without the player's doing.
ENUM(DialogAnswer, None, Accepted, Declined, Closed);

// Opens at once, over whatever there is, and ends when it has gone:
//
//     const auto asking = AskPlayer(context, {.text = "SUBMIT_DIALOG_TITLE_LOC", .header =
//     "SUBMIT_DIALOG_HEADER_LOC"}); if (co_await asking == DialogAnswer::Accepted) Submit();
base::Async<DialogAnswer> AskPlayer(IContext& context, InteractableDialog question);

}  // namespace Zelk
