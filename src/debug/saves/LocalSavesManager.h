#pragma once

#include "base/Async.h"
#include "base/Describe.h"
#include "core/context/IContext.h"

#include <filesystem>
#include <vector>

namespace Zelk {

// What is known of one copy of the player. Its files are "s0_1f3a….dat", a save's bytes, and "….dat.meta", this as
// JSON.
struct SlotDataContainer {
    DESCRIBED;
    std::string Name;
    int SaveSlotIndex = 0;
    std::string FileName;  // only in the first version of the format
    std::string FileNameV2;
    std::string Version;  // of the game that wrote it; empty: there is nothing to load
    std::string MaxLevel;
    int64_t SaveDate = 0;  // in steps of 100 nanoseconds since the year 1

    std::string FileNameDataFile() const { return FileNameV2 + ".dat"; }
    std::string FileNameMetaFile() const { return FileNameDataFile() + ".meta"; }
    std::string GetDateString() const;  // empty if it was never written
};

// Any number of named copies of the player, for testers who want to come back to a state.
class LocalSavesManager {
public:
    explicit LocalSavesManager(std::filesystem::path folder) : _saveDir(std::move(folder)) {}

    // Also takes over a list of the first version, "Slots.json".
    void LoadSlots();
    const std::vector<SlotDataContainer>& Slots() const { return _slots; }

    void Add(const std::string& name);
    void Rename(size_t slot, const std::string& name);
    void Clear(size_t slot);
    void Delete(size_t slot);
    // The player as he is now.
    void Save(size_t slot, IContext& context);
    // Puts that player in the place of the present one, and restarts the game. Throws BadData if it cannot be read.
    base::Async<> Load(size_t slot, IContext& context);

private:
    void SaveSlotMetaData(SlotDataContainer& slot);
    void SortSlots();
    bool ConvertFirstVersion();
    static std::string GenerateUniqueSlotName(int slotIndex);

    std::filesystem::path _saveDir;
    std::vector<SlotDataContainer> _slots;
};

}  // namespace Zelk
