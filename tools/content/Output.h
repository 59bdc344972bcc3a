#pragma once

#include "base/Describe.h"
#include "base/Error.h"

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace content {

// A mistake in the content, told to the person who made it: "content/art/ui/x.svg:12: unknown colour '@leef'".
// Line 0 means the whole file.
struct Mistake : base::BadData {
    Mistake(const std::filesystem::path& file, int line, const std::string& text);
};

// A thing that the game finds by kind and name. The entry is JSON.
struct Asset {
    DESCRIBED;
    std::string kind, name, entry;
    std::string source;
};

// A place in the content that names an asset.
struct Use {
    DESCRIBED;
    std::string kind, name;
    std::string where;
};

// What a task has made.
struct Made {
    DESCRIBED;
    std::map<std::string, std::string> parts;  // name → hash
    std::vector<std::string> files;
    std::vector<Asset> assets;
    std::vector<Use> uses;
};

// What a running task writes to. The game's data change only when a whole run went well.
class Output {
public:
    explicit Output(std::filesystem::path work) : _work(std::move(work)) {}

    // For the game, at this place in the data folder.
    void Publish(const std::string& file, std::string_view bytes);
    // The same for a file that other code writes: it writes to the path, then the file is published.
    std::filesystem::path PathOf(const std::string& file) const { return _work / "data" / file; }
    void PublishWritten(const std::string& file) { _made.files.push_back(file); }

    // For other tasks.
    void Keep(const std::string& part, std::string_view bytes);
    std::string Part(const std::string& part) const;

    void Add(const std::string& kind, const std::string& name, const std::string& entry,
             const std::filesystem::path& source);
    void Uses(const std::string& kind, const std::string& name, const std::filesystem::path& file, int line);
    // Goes on, so that all mistakes of a file are told at once. Throwing a Mistake stops there.
    void Wrong(const std::filesystem::path& file, int line, const std::string& text);

    const Made& Result() const { return _made; }
    const std::vector<std::string>& Mistakes() const { return _mistakes; }

private:
    std::filesystem::path _work;
    Made _made;
    std::vector<std::string> _mistakes;
};

}  // namespace content
