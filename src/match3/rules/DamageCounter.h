#pragma once

#include "match3/rules/TileVocabulary.h"

#include <limits>
#include <map>
#include <set>
#include <string>
#include <vector>

// For limits on how often one sort of hit may hurt a large tile. No rule has such limits yet.
namespace Zelk {

// Hits by tile and by their exact source.
class DamageCounter {
public:
    void IncrementDamageCountPerStep(int tileId, DamageSource source) { ++_perStep[{tileId, source}]; }
    void IncrementDamageCountPerTurn(int tileId, DamageSource source) { ++_perTurn[{tileId, source}]; }
    int GetCountForDamagePerStep(int tileId, DamageSource source) const { return Get(_perStep, {tileId, source}); }
    int GetCountForDamagePerTurn(int tileId, DamageSource source) const { return Get(_perTurn, {tileId, source}); }
    void AddTileHitId(int tileSourceId) { _filter.insert(tileSourceId); }
    bool IsFiltered(int tileSourceId) const { return _filter.contains(tileSourceId); }

    void ClearPerStep() { _perStep.clear(); }
    // The counts of the step stay.
    void ClearPerTurn() {
        _perTurn.clear();
        _filter.clear();
    }

private:
    using Counts = std::map<std::pair<int, DamageSource>, int>;
    static int Get(const Counts& counts, Counts::key_type key) {
        const auto found = counts.find(key);
        return found == counts.end() ? 0 : found->second;
    }

    Counts _perStep, _perTurn;
    std::set<int> _filter;
};

struct MultiSizeTileArmorSettings {
    struct DamageSourceCountPair {
        Zelk::DamageSource DamageSource = Zelk::DamageSource::None;
        int Limit = 0, DamagePerHit = 0;
    };
    struct SpecialityToDamageSourcesPair {
        std::string TileSpeciality;
        std::vector<DamageSourceCountPair> DamageSources;
        int DefaultLimit = 0, DefaultDamagePerHit = 0;
    };
    std::vector<SpecialityToDamageSourcesPair> TileSettings;

    // The limit, and the damage of each hit. A tile that is not listed has no limit.
    std::pair<int, int> GetLimitAndDamageValueForSpecAndDamageSource(std::string_view specType,
                                                                     DamageSource source) const {
        for (const auto& tile : TileSettings) {
            if (tile.TileSpeciality != specType) continue;
            for (const auto& known : tile.DamageSources)
                if (known.DamageSource == source) return {known.Limit, known.DamagePerHit};
            return {tile.DefaultLimit, tile.DefaultDamagePerHit};
        }
        return {std::numeric_limits<int>::max(), 1};
    }
};

}  // namespace Zelk
