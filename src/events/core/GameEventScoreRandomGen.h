#pragma once

#include "base/Random.h"
#include "config/tables/Events.h"
#include "player/Location.h"

// How much score a level is meant to bring an event.
namespace Zelk::GameEventScoreRandomGen {

// Somebody who is behind the clock gets more. 0, and logged, where the tables lack something.
int GenerateForCompletionEvent(const std::string& uid, const GameEventMetaConfig& metaConfig, Stage stage,
                               const std::vector<int>& minMaxScore, float scoreProgress, float timeProgress);

// Its mean lies AvgResultOffset of the range above the middle with assistance, and as much below it without.
int SpecialRandomGen(const PBConfig::GameEventRandomGenConfig& generator, int min, int max, bool assist,
                     base::Random& random = base::Random::Shared());

}  // namespace Zelk::GameEventScoreRandomGen
