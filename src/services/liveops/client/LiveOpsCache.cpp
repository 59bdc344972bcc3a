/*
 * Stores JSON documents in encrypted files, one folder for each user. Set puts the text into
 * PendingWrites and queues a turn for the background writer; reads look there first and then at
 * the file. Folder and key both derive from the user id, so OnUserIdChange sets them together.
 * PendingWrites is shared between the calling thread and the writer, and its map is touched only
 * under its mutex.
 */
#include "services/liveops/client/LiveOpsCache.h"

#include "base/File.h"
#include "base/Hash.h"
#include "base/JsonOrNull.h"
#include "base/Log.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <map>
#include <mutex>

namespace Zelk {

namespace {

constexpr const char* preferencesDocument = "PlayerPrefs";

// Unlike std::isalnum this does not depend on the locale, and it accepts negative chars, as the
// bytes of UTF-8 letters can be.
bool IsLetterOrDigit(char sign) {
    return (sign >= '0' && sign <= '9') || (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z');
}

// A user id can be any text, and must not lead out of the folder.
std::string FolderNameOf(const std::string& userId) {
    constexpr size_t longestName = 64;
    const auto isHarmless = [](char sign) { return IsLetterOrDigit(sign) || sign == '-' || sign == '_'; };
    // "user_1" stays as it is, while "a/b" becomes "=" and a hash. As "=" is not among the
    // harmless signs, a hashed name cannot equal a plain one. An empty id would pass and yield no
    // folder of its own; OnUserIdChange replaces it before.
    return userId.size() <= longestName && std::ranges::all_of(userId, isHarmless) ? userId : "=" + base::Hash(userId);
}

}  // namespace

// The newest contents of each file that is not written yet; an empty text for one that is to be deleted.
struct LiveOpsCache::PendingWrites {
    std::mutex mutex;
    std::map<std::filesystem::path, std::string> contents;
    bool hasRefused = false;  // only the writer touches it

    std::optional<std::string> Find(const std::filesystem::path& file) {
        const std::lock_guard lock(mutex);
        const auto found = contents.find(file);
        return found == contents.end() ? std::nullopt : std::optional(found->second);
    }

    void Put(const std::filesystem::path& file, std::string text) {
        const std::lock_guard lock(mutex);
        contents[file] = std::move(text);
    }

    void Write(const std::filesystem::path& file, const SimpleEncrypt& encryptor) {
        // Works on a copy, so that the lock is not held during encryption and disk access and
        // callers need not wait for them.
        const auto text = Find(file);
        if (!text) return;  // an earlier turn has written the newest already
        try {
            std::error_code ignored;
            // The error is dropped: a file that does not exist is as good as deleted.
            if (text->empty()) std::filesystem::remove(file, ignored);
            if (!text->empty()) base::WriteFile(file, encryptor.Encrypt(*text));
        } catch (const base::Unavailable&) {
            // The error's own words name the folder, and with it the user.
            if (!std::exchange(hasRefused, true)) {
                base::LogWarning("Unable to write cache file {}. Please free up space.", file.filename().string());
            }
            return;  // the contents stay in memory for this run
        }
        const std::lock_guard lock(mutex);
        // Set may have put newer contents while this was writing. Then the texts differ and the
        // entry stays for the turn that Set has queued.
        if (contents[file] == *text) contents.erase(file);
    }
};

LiveOpsCache::LiveOpsCache(const std::filesystem::path& writableFolder, std::string password, const std::string& userId)
    : _allUsersFolder(writableFolder / "VantorLiveOps"),
      _password(std::move(password)),
      _pending(std::make_shared<PendingWrites>()) {
    // Sets the folder and the encryptor, without which no document can be read or written.
    OnUserIdChange(userId);
}

void LiveOpsCache::OnUserIdChange(const std::string& userId) {
    const std::string user = userId.empty() ? "null_user" : userId;
    _folder = _allUsersFolder / FolderNameOf(user);
    _encryptor.emplace(_password, user);
}

std::filesystem::path LiveOpsCache::FileOf(std::string_view key) const {
    if (key.empty()) throw base::BadCall("Invalid empty cache key provided");
    std::string name(key);
    // "a b" becomes "a_b.cache". Keys that differ only in replaced signs share one file.
    std::ranges::replace_if(name, [](char sign) { return !IsLetterOrDigit(sign) && sign != '.'; }, '_');
    return _folder / (name + ".cache");
}

std::optional<std::string> LiveOpsCache::ReadText(std::string_view key) const {
    const auto file = FileOf(key);
    // An empty pending text means deleted, even if the file is still on the disk.
    if (auto pending = _pending->Find(file)) return pending->empty() ? std::nullopt : pending;
    const auto blob = base::ReadFile(file);
    if (!blob) return std::nullopt;
    // A failed decryption gives an empty text, which is no JSON, so that Get reports it as
    // damaged. Nullopt is kept for a document that does not exist.
    return _encryptor->Decrypt(*blob).value_or("");
}

base::Json LiveOpsCache::Get(std::string_view key) const {
    const auto text = ReadText(key);
    if (!text) return nullptr;
    auto document = base::ParseJsonOrNull(*text);
    // Null can only mean damage here, since Set deletes instead of storing a null.
    if (!document.is_null()) return document;
    base::LogWarning("Error reading cache file '{}': it is damaged or another user's", key);
    // This queues no turn of its own, so the file stays on the disk until a later one for the same
    // key.
    _pending->Put(FileOf(key), "");  // it counts as deleted from here on, and so gets no second line
    return nullptr;
}

void LiveOpsCache::Set(std::string_view key, const base::Json& contents) {
    const auto file = FileOf(key);
    // The replace handler puts a substitute for invalid UTF-8, where the default would throw. A
    // dump is never empty, so the empty text is free to mean deletion.
    _pending->Put(file, contents.is_null() ? "" : contents.dump(-1, ' ', false, base::Json::error_handler_t::replace));
    // The turn carries its own copies of path and encryptor, so a change of user before it runs
    // does not send the contents to the wrong folder or key.
    _writer.Add([pending = _pending, file, encryptor = *_encryptor] { pending->Write(file, encryptor); });
}

base::Json LiveOpsCache::GetPreference(const std::string& key) const {
    const base::Json preferences = Get(preferencesDocument);
    return preferences.contains(key) ? preferences[key] : base::Json();
}

void LiveOpsCache::SetPreference(const std::string& key, const base::Json& value) {
    base::Json preferences = Get(preferencesDocument);
    if (!preferences.is_object()) preferences = base::Json::object();
    // The exchange gives the old value, so setting an equal one writes nothing. A missing key
    // starts as null, and setting it to null does not write either.
    if (std::exchange(preferences[key], value) != value) Set(preferencesDocument, preferences);
}

}  // namespace Zelk
