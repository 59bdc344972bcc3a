#include "player/SaveFolder.h"

#include "base/File.h"
#include "base/Record.h"
#include "core/formats/Base64.h"
#include "core/log/BDebug.h"
#include "player/Player.h"
#include "player/profile/LevelProgress.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <openssl/crypto.h>
#include <openssl/hmac.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>

namespace Zelk {

namespace {

constexpr size_t KeptCopies = 3;
constexpr const char* HmacMismatch = "HMAC mismatch while saving game to local file.";

// Opened before there are other threads, the library also closes after them and frees what it keeps for each. Without
// a flag it would not open.
[[maybe_unused]] const int opened = OPENSSL_init_crypto(OPENSSL_INIT_LOAD_CRYPTO_STRINGS, nullptr);

// Base64 has letters that file names cannot have.
std::string NameOfTag(std::string tag) {
    std::replace(tag.begin(), tag.end(), '/', '-');
    std::replace(tag.begin(), tag.end(), '+', '_');
    return tag;
}

// A renamed file is safe from a power cut only when its folder is on the disk too.
void Flush(const std::filesystem::path& folder) {
    int descriptor = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) return;
    ::fsync(descriptor);
    ::close(descriptor);
}

// Calls visit for each file of ours; others may keep theirs beside them.
template <class F>
void EachFile(const std::filesystem::path& folder, F visit) {
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored)) {
        std::string name = entry.path().filename();
        if (name.starts_with("Game.bin") || name.starts_with("Game_")) visit(name, entry.path());
    }
}

void ReportFailure(const std::filesystem::path& file, std::string_view reason) {
    BDebug::LogError(LogCat::General, "Sync: Couldn't load local save. exception occured: {} ({})", reason,
                     file.filename().string());
}

void Remove(const std::filesystem::path& file) {
    std::error_code ignored;
    std::filesystem::remove(file, ignored);
}

}  // namespace

std::string SaveFolder::Tag(std::string_view bytes) const {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!HMAC(EVP_md5(), _tagKey.data(), int(_tagKey.size()), reinterpret_cast<const unsigned char*>(bytes.data()),
              bytes.size(), hash, &size)) {
        throw base::Unavailable("no tag for the save: MD5 is not available");
    }
    return ToBase64({reinterpret_cast<const char*>(hash), size});
}

std::string SaveFolder::Write(const std::string& bytes) const {
    std::string tag = Tag(bytes);
    auto copies = FindCopies();
    int number = copies.empty() ? 1 : copies.front().number + 1;

    auto copy = _folder / fmt::format("Game_{:06}_{}.bin", number, NameOfTag(tag));
    try {
        base::WriteFile(copy, bytes);
        auto written = base::ReadFile(copy);
        if (!written || Tag(*written) != tag) throw base::Unavailable(HmacMismatch);
        base::WriteFile(GameFile(), bytes);
    } catch (...) {
        Remove(copy);
        throw;
    }
    Flush(_folder);
    // Only now: until here the oldest may have been the only good one.
    for (size_t i = KeptCopies - 1; i < copies.size(); i++) Remove(copies[i].file);
    return tag;
}

std::vector<SaveFolder::Copy> SaveFolder::FindCopies() const {
    std::vector<Copy> copies;
    EachFile(_folder, [&](const std::string& name, const std::filesystem::path& file) {
        // Game_<number>_<tag>.bin
        size_t end = name.find('_', 5);
        int number = 0;
        if (end == name.npos || !name.ends_with(".bin")) return;
        if (std::from_chars(name.data() + 5, name.data() + end, number).ptr != name.data() + end) return;
        copies.push_back({number, name.substr(end + 1, name.size() - end - 5), file});
    });
    std::sort(copies.begin(), copies.end(), [](const Copy& a, const Copy& b) { return a.number > b.number; });
    return copies;
}

SaveFolder::Loaded SaveFolder::Load(const std::string& storedTag) const {
    EachFile(_folder, [](const std::string& name, const std::filesystem::path& file) {
        if (name.ends_with(".new")) Remove(file);  // of a write that was cut off
    });
    auto copies = FindCopies();
    std::vector<std::string> tags{NameOfTag(storedTag)};
    for (const Copy& copy : copies) tags.push_back(copy.tag);
    auto player = Read(GameFile(), tags);
    bool isWhole = player != nullptr;
    std::error_code ignored;
    const bool wasDamaged = !player && std::filesystem::exists(GameFile(), ignored);
    // All are looked at, so that a damaged copy never holds the place of a good one.
    for (const Copy& copy : copies) {
        auto earlier = Read(copy.file, {copy.tag});
        if (!earlier) isWhole = false;
        if (!player) player = earlier;
    }
    // Until it stands in both places again, the next damage could cost more than this one.
    if (player && !isWhole) base::Guard([&] { Write(base::Encode(*player)); });
    return {player, wasDamaged || (!player && !copies.empty())};
}

std::shared_ptr<PBGame::PBPlayer> SaveFolder::Read(const std::filesystem::path& file,
                                                   const std::vector<std::string>& goodTags) const {
    auto bytes = base::ReadFile(file);
    if (!bytes) {
        std::error_code ignored;
        if (std::filesystem::exists(file, ignored)) ReportFailure(file, "it cannot be read");
        return nullptr;
    }
    const std::string tag = NameOfTag(Tag(*bytes));
    if (std::find(goodTags.begin(), goodTags.end(), tag) == goodTags.end()) {
        BDebug::LogError(LogCat::General, "{} ({})", HmacMismatch, file.filename().string());
    } else {
        try {
            auto player = std::make_shared<PBGame::PBPlayer>();
            base::Decode(*bytes, *player);
            return player;
        } catch (const base::BadData& error) {
            ReportFailure(file, error.what());
        }
    }
    SetAside(file, _folder / ("Game_Damaged_" + tag + ".bin"));
    return nullptr;
}

// Game.bin stays until the next save takes its place. A second name for it needs no room on the disk.
void SaveFolder::SetAside(const std::filesystem::path& file, const std::filesystem::path& aside) const {
    std::error_code error;
    if (file != GameFile()) return std::filesystem::rename(file, aside, error);
    std::filesystem::create_hard_link(file, aside, error);
    if (error) std::filesystem::copy_file(file, aside, error);
}

std::optional<int> SaveFolder::ProgressIn(const std::filesystem::path& folder) {
    const auto bytes = base::ReadFile(folder / "Game.bin");
    if (!bytes) return std::nullopt;
    try {
        const auto record = std::make_shared<PBGame::PBPlayer>();
        base::Decode(*bytes, *record);
        return TryGetPlayerProgress(Player(record));
    } catch (const base::BadData&) {
        return std::nullopt;
    }
}

void SaveFolder::Delete() const {
    EachFile(_folder, [](const std::string&, const std::filesystem::path& file) { Remove(file); });
    Flush(_folder);
}

}  // namespace Zelk
