#include "debug/console/InputConsole.h"
#include "engine/app/Clipboard.h"
#include "match3/rules/replay/ReplayLevelSystem.h"

namespace Zelk {

// What the level's debug menu has copied, or an event of analytics has brought: the attempt, then each of its turns.
static std::string DescribeReplay(const std::string& argument) {
    ReplayLevelSystem replay;
    try {
        replay.SetFromBinaryData(argument.empty() ? engine::Clipboard::Text() : argument);
    } catch (const base::BadData& error) {
        return fmt::format("Failure! This is no replay text: {}", error.what());
    }
    std::string answer = replay.ToString();
    for (size_t turn = 0; turn < replay.Records.size(); turn++) answer += "\n" + replay.TurnToString(turn);
    return answer;
}

CONSOLE_COMMAND("replay", "[text] : list the turns of a replay, by default the one on the clipboard", DescribeReplay);

}  // namespace Zelk
