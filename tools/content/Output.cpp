/*
 * Collects what one task makes. Bytes go to files under the work folder, published ones below data
 * and kept ones below parts, while a Made record lists them along with the assets and uses.
 * Mistakes gather in a list of their own, so a task can go on after one and the worker that runs
 * it decides whether the result counts.
 */
#include "content/Output.h"

#include "base/File.h"
#include "content/Files.h"

#include <fmt/format.h>

namespace content {

DESCRIBE(Asset, FIELD(kind), FIELD(name), FIELD(entry), FIELD(source));
DESCRIBE(Use, FIELD(kind), FIELD(name), FIELD(where));
DESCRIBE(Made, FIELD(parts), FIELD(files), FIELD(assets), FIELD(uses));

static std::string Place(const std::filesystem::path& file, int line) {
    return line > 0 ? fmt::format("{}:{}", file.string(), line) : file.string();
}

Mistake::Mistake(const std::filesystem::path& file, int line, const std::string& text)
    : BadData(Place(file, line) + ": " + text) {}

void Output::Publish(const std::string& file, std::string_view bytes) {
    base::WriteFile(PathOf(file), bytes);
    PublishWritten(file);
}

void Output::Keep(const std::string& part, std::string_view bytes) {
    base::WriteFile(_work / "parts" / part, bytes);
    // This hash goes into the keys of the tasks that need the part, so they run again when its
    // bytes change.
    _made.parts[part] = Hash(bytes);
}

std::string Output::Part(const std::string& part) const { return ReadFile(_work / "parts" / part); }

void Output::Add(const std::string& kind, const std::string& name, const std::string& entry,
                 const std::filesystem::path& source) {
    _made.assets.push_back({kind, name, entry, source.string()});
}

void Output::Uses(const std::string& kind, const std::string& name, const std::filesystem::path& file, int line) {
    _made.uses.push_back({kind, name, Place(file, line)});
}

void Output::Wrong(const std::filesystem::path& file, int line, const std::string& text) {
    // The Mistake is built only for its text, so a collected one reads like a thrown one.
    _mistakes.push_back(Mistake(file, line, text).what());
}

}  // namespace content
