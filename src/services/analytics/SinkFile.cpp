#include "services/analytics/SinkFile.h"

#include "base/Frame.h"
#include "base/Log.h"

#include <fstream>

namespace Zelk {

// Only the writer touches it.
struct SinkFile::Disk {
    std::filesystem::path file;
    size_t largestSize = 0;
    bool hasRefused = false;

    void Write(const std::vector<Line>& lines) {
        std::error_code error;
        std::filesystem::create_directories(file.parent_path(), error);
        size_t size = std::filesystem::file_size(file, error);
        if (error) size = 0;
        std::ofstream stream(file, std::ios::app | std::ios::binary);
        for (const Line& line : lines) {
            const std::string text = fmt::format("{{\"time\":{},\"call\":\"{}\",\"data\":{}}}\n",
                                                 line.time.time_since_epoch().count(), line.call, line.toJson());
            if (size > 0 && size + text.size() > largestSize) {
                BeginAnew(stream);
                size = 0;
            }
            stream << text;
            size += text.size();
        }
        NoteOutcome(stream.flush().good());
    }

    void BeginAnew(std::ofstream& stream) const {
        stream.close();
        std::error_code ignored;  // then the old lines are lost, and the bound still holds
        std::filesystem::rename(file, std::filesystem::path(file).replace_extension(".old.jsonl"), ignored);
        stream.open(file, std::ios::trunc | std::ios::binary);
    }

    // A full disk gets one line, and no error line: that would become a report, to be written to the same disk.
    void NoteOutcome(bool isWritten) {
        if (!isWritten && !hasRefused) base::LogWarning("{} cannot be written; its records are lost", file.string());
        hasRefused = !isWritten;
    }
};

// One for all files: waking a thread is the dearest part of logging an event, and so a frame does it once.
static std::shared_ptr<BackgroundWriter> WriterOfSinkFiles() {
    static std::weak_ptr<BackgroundWriter> inUse;
    auto writer = inUse.lock();
    if (!writer) inUse = writer = std::make_shared<BackgroundWriter>();
    return writer;
}

SinkFile::SinkFile(const std::filesystem::path& writableFolder, const std::string& name, size_t largestSize)
    : _disk(std::make_shared<Disk>(Disk{writableFolder / "analytics" / (name + ".jsonl"), largestSize})),
      _writer(WriterOfSinkFiles()) {
    base::Frame::CleanUp.Add(this, &SinkFile::Flush);
}

SinkFile::~SinkFile() {
    Flush();
    _writer->Finish();
}

void SinkFile::Append(const char* call, AnalyticsParameters data) {
    Append(call, [data = std::move(data)] { return data.ToJson(); });
}

void SinkFile::Append(const char* call, std::function<std::string()> toJson) {
    _lines.push_back({base::Clock::Now(), call, std::move(toJson)});
}

void SinkFile::Flush() {
    if (!_lines.empty()) _writer->Add([disk = _disk, lines = std::exchange(_lines, {})] { disk->Write(lines); });
}

}  // namespace Zelk
