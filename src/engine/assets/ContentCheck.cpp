#include "engine/assets/ContentCheck.h"

#include "base/File.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Bundles.h"

#include <fmt/core.h>
#include <nlohmann/json.hpp>

namespace engine {

namespace {

struct Source {
    std::string file, text;
};

// Whatever is loaded tells its mistakes to the log, so that is listened to.
class Listening {
public:
    explicit Listening(std::function<void(const base::LogLine&)> listener) : _listener(base::ListenToLog(listener)) {
        base::SetLogToConsole(false);
    }
    ~Listening() {
        base::SetLogToConsole(true);
        base::StopListening(_listener);
        store::onNamed = nullptr;
    }
    Listening(const Listening&) = delete;

private:
    int _listener;
};

// Views load each other, so a name may come from any of them.
std::string WhereNamed(const std::string& name, const std::vector<Source>& sources) {
    for (const auto& [file, text] : sources) {
        const size_t at = text.find('"' + name + '"');
        if (at != text.npos) return fmt::format("content/{}:{}", file, 1 + std::count(&text[0], &text[at], '\n'));
    }
    return "named by the code";
}

}  // namespace

ContentCheck ContentCheck::Run() {
    Bundles::ReadInPlace();
    base::OrderedSet<std::string> mistakes;
    base::OrderedMap<std::string, std::string> missing;  // with its kind → its name
    std::vector<Source> sources;
    const Listening listening([&](const base::LogLine& line) {
        if (line.level != base::LogLevel::Error || line.text.starts_with("there is no ")) return;
        // A motion begins with its name, a view with its file.
        const bool isView = line.text.starts_with("views/");
        mistakes.insert((isView ? "content/" : fmt::format("content/{}: ", sources.back().file)) +
                        std::string(line.text));
    });
    store::onNamed = [&](AssetKind& kind, std::string_view name, bool exists) {
        if (!exists) missing.emplace(fmt::format("{} {}", kind.name, name), name);
    };
    for (const char* kindName : {"motion", "view"}) {
        for (const std::string& name : store::Names(kindName)) {
            const base::Json& details = *Assets::Details(kindName, name);
            sources.push_back({details.at("file"), base::ReadFile(store::FileOf(details)).value_or("")});
            // There are several sorts of motion, and each passes over what is not its own.
            for (AssetKind* kind : std::vector(store::Kinds())) {
                if (kind->name != kindName) continue;
                if (auto slot = FindAsset(*kind, name); slot->state == AssetSlot::State::Named) slot->Load();
            }
        }
    }
    ContentCheck check{{mistakes.begin(), mistakes.end()}, {}};
    for (const auto& [what, name] : missing) {
        check.placeholders.push_back(fmt::format("{}  ({})", what, WhereNamed(name, sources)));
    }
    return check;
}

}  // namespace engine
