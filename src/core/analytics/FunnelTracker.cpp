/*
 * Keeps one text record for each funnel in memory and mirrors it to a file of the same name, an
 * empty record meaning that the funnel is not running. The constructor loads what an earlier run
 * left behind, so SendFunnels has to come before the first StartFunnel, which refuses a funnel
 * whose old record is still there. Every change goes through Store.
 */
#include "core/analytics/FunnelTracker.h"

#include "base/File.h"
#include "core/analytics/events/FunnelEvents.h"
#include "core/log/BDebug.h"

#include <fstream>

namespace Zelk {

namespace {

// A new funnel must be added here and needs a larger _records, which is indexed by the enum's
// value.
constexpr Funnel allFunnels[] = {Funnel::LoadingScreens, Funnel::Match3Level};

// A record must outlive the process, not a power cut, so nothing is flushed. If the disk refuses, a report is lost.
void WriteRecord(const std::filesystem::path& file, const std::string& record) {
    std::error_code ignored;
    if (record.empty()) {
        std::filesystem::remove(file, ignored);
        return;
    }
    std::filesystem::create_directories(file.parent_path(), ignored);
    std::ofstream(file, std::ios::binary) << record;
}

}  // namespace

FunnelTracker::FunnelTracker(const std::filesystem::path& writableFolder) : _folder(writableFolder / "Funnels") {
    for (const Funnel funnel : allFunnels)
        RecordOf(funnel) = base::ReadFile(_folder / base::ToText(funnel)).value_or("");
}

void FunnelTracker::StartFunnel(Funnel funnel, std::string data) {
    if (RecordOf(funnel).empty()) return Store(funnel, std::move(data));
    BDebug::LogError(LogCat::General, "Funnel {} has already been started", base::ToText(funnel));
}

void FunnelTracker::UpdateFunnel(Funnel funnel, std::string_view data) {
    // "a" updated with "b" becomes "a|b". For a stopped funnel the text is built too, but
    // ReplaceFunnel drops it.
    ReplaceFunnel(funnel, fmt::format("{}|{}", RecordOf(funnel), data));
}

void FunnelTracker::ReplaceFunnel(Funnel funnel, std::string data) {
    if (!RecordOf(funnel).empty()) Store(funnel, std::move(data));
}

void FunnelTracker::SendFunnels() {
    for (const Funnel funnel : allFunnels) {
        if (RecordOf(funnel).empty()) continue;
        Analytics::LogEvent(FunnelStuckEvent(base::ToText(funnel), RecordOf(funnel)));
        EndFunnel(funnel);
    }
}

void FunnelTracker::Store(Funnel funnel, std::string record) {
    RecordOf(funnel) = record;
    // The task owns its path and text, because it runs on another thread while the record here may
    // change again.
    _writer.Add([file = _folder / base::ToText(funnel), record = std::move(record)] { WriteRecord(file, record); });
}

}  // namespace Zelk
