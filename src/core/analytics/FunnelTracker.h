#pragma once

#include "base/Enum.h"
#include "base/Object.h"
#include "core/device/BackgroundWriter.h"

#include <array>
#include <filesystem>

namespace Zelk {

ENUM(Funnel, LoadingScreens = 0, Match3Level = 1);

// Keeps on the disk how far a flow has come, so that one which a crash or a kill has cut short is reported at the next
// start. Each running flow is a file in Funnels/, written off the main thread.
class FunnelTracker : public base::Service {
public:
    explicit FunnelTracker(const std::filesystem::path& writableFolder);

    void StartFunnel(Funnel funnel, std::string data);
    // These three pass over a funnel that is not running.
    void UpdateFunnel(Funnel funnel, std::string_view data);
    void ReplaceFunnel(Funnel funnel, std::string data);
    void EndFunnel(Funnel funnel) { ReplaceFunnel(funnel, ""); }

    // Logs "funnel_stuck" for each that is running, and ends it.
    void SendFunnels();

private:
    std::string& RecordOf(Funnel funnel) { return _records[size_t(funnel)]; }
    void Store(Funnel funnel, std::string record);

    std::filesystem::path _folder;
    std::array<std::string, 2> _records;
    BackgroundWriter _writer;
};

}  // namespace Zelk
