/*
 * Keeps named copies of the player in a folder, with two files for a slot: the encoded record and
 * a JSON description of it. LoadSlots comes first, since it makes the folder and fills the list
 * into which the other methods take an index. Changes to a slot are written at once, but the
 * numbers that SortSlots hands out stay in memory until that slot's description is next written.
 * Load puts a stored player in place by stopping saves, logging out, storing the copy and
 * restarting.
 */
#include "debug/saves/LocalSavesManager.h"

#include "backend/account/AccountManager.h"
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/transport/LocalTransport.h"
#include "base/Clock.h"
#include "base/File.h"
#include "base/Record.h"
#include "config/CurrentBundleVersion.h"
#include "core/device/Guid.h"
#include "core/device/IRestartable.h"
#include "core/time/TimeText.h"
#include "player/ILocationManager.h"
#include "player/Player.h"
#include "player/PlayerManager.h"
#include "protocol/json/JsonConvertExtensions.h"

#include <algorithm>
#include <fmt/chrono.h>

namespace Zelk {

DESCRIBE(SlotDataContainer, FIELD(Name), FIELD(SaveSlotIndex), FIELD(FileName), FIELD(FileNameV2), FIELD(Version),
         FIELD(MaxLevel), FIELD(SaveDate));

struct SlotsData {
    DESCRIBED;
    std::vector<SlotDataContainer> Slots;
};
DESCRIBE(SlotsData, FIELD(Slots));

namespace {

constexpr const char *FirstVersionList = "Slots.json", *MetaExtension = ".dat.meta";
constexpr int64_t TicksOfSecond = 10'000'000, SecondsTo1970 = 62'135'596'800;

template <class T>
std::optional<T> ReadRecord(const std::filesystem::path& file) {
    // A file that cannot be read is handed to the parser as empty text instead of ending the whole
    // load.
    return JsonConvertExtensions::TryDeserializeObject<T>(base::ReadFile(file).value_or(""));
}

}  // namespace

std::string SlotDataContainer::GetDateString() const {
    if (SaveDate <= 0) return "";
    // Undoes the sum made in Save, in UTC: 621355968000000000 steps are 62135596800 seconds, which
    // leaves 0 and so "01/01/1970 00:00".
    return fmt::format("{:%m/%d/%Y %H:%M}", fmt::gmtime(std::time_t(SaveDate / TicksOfSecond - SecondsTo1970)));
}

void LocalSavesManager::LoadSlots() {
    std::filesystem::create_directories(_saveDir);
    _slots.clear();
    // Runs before the folder is listed, so that the loop below also finds the descriptions it has
    // just written.
    const bool wasConverted = ConvertFirstVersion();
    for (const auto& entry : std::filesystem::directory_iterator(_saveDir)) {
        const std::string name = entry.path().filename();
        if (!name.ends_with(MetaExtension)) continue;
        auto slot = ReadRecord<SlotDataContainer>(entry.path());
        if (!slot) continue;
        // The name on the disk wins over the one inside the JSON, so a description stays paired
        // with the data file beside it. From "s0_1f3a.dat.meta" it takes "s0_1f3a".
        slot->FileNameV2 = name.substr(0, name.size() - std::string_view(MetaExtension).size());
        _slots.push_back(std::move(*slot));
    }
    SortSlots();
    if (wasConverted) std::filesystem::remove(_saveDir / FirstVersionList);
}

void LocalSavesManager::SortSlots() {
    std::ranges::stable_sort(_slots, {}, [](const auto& slot) { return std::pair(slot.SaveSlotIndex, slot.SaveDate); });
    // Makes each index equal to the position in the list, closing gaps: 0, 2 and 5 become 0, 1 and
    // 2.
    for (size_t i = 0; i < _slots.size(); i++) _slots[i].SaveSlotIndex = int(i);
}

// The old files go only once the new ones are on the disk.
bool LocalSavesManager::ConvertFirstVersion() {
    auto old = ReadRecord<SlotsData>(_saveDir / FirstVersionList);
    if (!old) return false;
    int index = 0;
    for (SlotDataContainer& slot : old->Slots) {
        slot.SaveSlotIndex = index++;
        slot.FileNameV2 = GenerateUniqueSlotName(slot.SaveSlotIndex);
        // Takes the old name out of the slot, so that the new description no longer carries it.
        const std::string oldName = std::exchange(slot.FileName, "");
        // A name from a file must not lead out of the folder.
        const bool isPlain = !oldName.empty() && std::filesystem::path(oldName).filename() == oldName;
        // A slot whose data is absent or has an unfit name is still taken over, but with its
        // description alone.
        const auto bytes = isPlain ? base::ReadFile(_saveDir / oldName) : std::nullopt;
        if (bytes) base::WriteFile(_saveDir / slot.FileNameDataFile(), *bytes);
        SaveSlotMetaData(slot);
        if (bytes) std::filesystem::remove(_saveDir / oldName);
    }
    return true;
}

std::string LocalSavesManager::GenerateUniqueSlotName(int slotIndex) {
    std::string guid = NewGuid();
    std::erase(guid, '-');
    // Index 3 gives "s3_" and ten characters of a new guid. The number is that of the moment of
    // naming; later sorting does not rename the files.
    return fmt::format("s{}_{}", slotIndex, guid.substr(0, 10));
}

void LocalSavesManager::SaveSlotMetaData(SlotDataContainer& slot) {
    // A slot is named once and then keeps its files, whatever its title or index becomes.
    if (slot.FileNameV2.empty()) slot.FileNameV2 = GenerateUniqueSlotName(slot.SaveSlotIndex);
    std::string json = JsonConvertExtensions::SerializeObject(slot);
    // This matches the exact text, so it relies on JSON without spaces and on another field
    // following FileName. If it is not found, the JSON is written as it is.
    constexpr std::string_view noOldName = R"("FileName":"",)";
    if (const size_t at = json.find(noOldName); at != json.npos) json.erase(at, noOldName.size());
    base::WriteFile(_saveDir / slot.FileNameMetaFile(), json);
}

void LocalSavesManager::Add(const std::string& name) {
    // The new slot goes to the end, where its index equals its position. It has no data file until
    // the first Save.
    _slots.push_back({.Name = name, .SaveSlotIndex = int(_slots.size())});
    SaveSlotMetaData(_slots.back());
}

void LocalSavesManager::Rename(size_t slot, const std::string& name) {
    _slots.at(slot).Name = name;
    SaveSlotMetaData(_slots[slot]);
}

void LocalSavesManager::Clear(size_t slot) {
    SlotDataContainer& cleared = _slots.at(slot);
    std::filesystem::remove(_saveDir / cleared.FileNameDataFile());
    // An empty version marks the slot as having nothing to load. The title and the file name stay,
    // so the next Save writes to the same files.
    cleared.Version = cleared.MaxLevel = "";
    cleared.SaveDate = 0;
    SaveSlotMetaData(cleared);
}

void LocalSavesManager::Delete(size_t slot) {
    // The range is checked here, before anything is removed. Both files must go before the entry
    // does, as their names come from it; the slots behind it then move down by one.
    std::filesystem::remove(_saveDir / _slots.at(slot).FileNameDataFile());
    std::filesystem::remove(_saveDir / _slots[slot].FileNameMetaFile());
    _slots.erase(_slots.begin() + std::ptrdiff_t(slot));
    SortSlots();
}

void LocalSavesManager::Save(size_t slot, IContext& context) {
    SlotDataContainer& saved = _slots.at(slot);
    const int64_t now = ToUnixTimeSeconds(base::Clock::Now());
    // Comes before the record is encoded, so that what it writes can still get into the copy.
    context.Resolve<IWalletManager>()->Balance().SaveWallet();
    PBGame::PBPlayer& record = context.Resolve<IPlayerManager>()->Player()->PlayerDO();
    record.SaveTime = double(now);
    base::WriteFile(_saveDir / saved.FileNameDataFile(), base::Encode(record));
    saved.Version = CurrentBundleVersion::GetVersion();
    saved.MaxLevel = context.Resolve<ILocationManager>()->MainProgression()->GetLastUnlockedLevel();
    // Seconds since 1970 become steps since the year 1; GetDateString turns them back.
    saved.SaveDate = (now + SecondsTo1970) * TicksOfSecond;
    SaveSlotMetaData(saved);
}

base::Async<> LocalSavesManager::Load(size_t slot, IContext& context) {
    // Reading and decoding come before the present player is touched, so a bad index, a missing
    // file or broken data throws while the game is still as it was.
    const auto bytes = base::ReadFile(_saveDir / _slots.at(slot).FileNameDataFile());
    if (!bytes) throw base::BadData("this slot is empty");
    PBGame::PBPlayer record;
    base::Decode(*bytes, record);
    record.SaveTime = double(ToUnixTimeSeconds(base::Clock::Now()));

    // From here on nobody saves the present player, here or on the server, whose copy may be further ahead.
    const auto account = context.Resolve<AccountManager>();
    // What is needed after the wait is fetched before it, so the context is not used again once
    // the coroutine resumes. The profile's id is also read before the logout.
    const auto restarter = context.Resolve<IRestartable>();
    const std::string profileId = context.Resolve<BrainCloudManager>()->ProfileId();
    context.Resolve<PlayerManager>()->DisableSave = true;
    account->Logout();
    auto storing = context.Resolve<LocalGameSave>()->StoreAsync(std::make_shared<std::string>(base::Encode(record)),
                                                                account->UserId());
    const bool isStored = co_await storing;
    // Only logged, since there is no way back: saves are off and the account is logged out, so the
    // restart must follow in any case.
    if (!isStored) base::LogError("the loaded player could not be stored");
    try {
        LocalTransport::Operate("forget " + profileId);
    } catch (const base::BadData& error) {  // it has never met this player, or is another program
        base::LogWarning("the server may send the former player back: {}", error.what());
    }
    restarter->Restart();
}

}  // namespace Zelk
