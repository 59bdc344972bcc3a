#pragma once

#include "base/Clock.h"
#include "base/Object.h"
#include "core/analytics/AnalyticsValue.h"
#include "core/device/BackgroundWriter.h"

#include <filesystem>

namespace Zelk {

// Stands in for a service that would be told things over the network: analytics/NAME.jsonl in the writable folder gets
// a line for each, {"time": …, "call": …, "data": …}. A full file becomes NAME.old.jsonl, in place of the one before.
// The lines of a frame are put into words and written together, off the main thread.
class SinkFile : public base::Object {
public:
    SinkFile(const std::filesystem::path& writableFolder, const std::string& name, size_t largestSize = 1 << 20);
    ~SinkFile() override;  // all is written by then

    void Append(const char* call, AnalyticsParameters data);
    // `toJson` is called on another thread.
    void Append(const char* call, std::function<std::string()> toJson);
    // Begins to write now, not at the end of the frame.
    void Flush();

private:
    struct Line {
        base::Moment time;
        const char* call;
        std::function<std::string()> toJson;
    };
    struct Disk;

    std::shared_ptr<Disk> _disk;
    std::vector<Line> _lines;
    std::shared_ptr<BackgroundWriter> _writer;
};

}  // namespace Zelk
