#pragma once

#include "player/Location.h"
#include "player/schema/PBPlayer.h"

namespace Zelk {

class Player;

// The levels "level1", "level2" …, which belong to no city. Its name and flag are those of the scene being built.
class MainProgressionLocation : public Location {
public:
    MainProgressionLocation(const IConfig& config, ILevelsOrderingManager& levelsOrdering,
                            std::shared_ptr<PBGame::PBLocation> source, const Player& player);

    bool IsMainProgression() const override { return true; }
    std::string LocalizedName(ILocalizationManager& localization) const override;
    int TotalLevelNumber() override;
    std::string GetHighestPassedLevelUid() override;
    int IncWins() override { return ++GetSource().TotalWins; }
    int IncLoses() override { return ++GetSource().TotalLoses; }

protected:
    std::string LevelPrefix() const override;
    std::string NamePrefix() const override;

private:
    std::shared_ptr<const PBGame::PBPlayer> _player;
    int _maxProgressionLevel = 0;
};

}  // namespace Zelk
