/*
 * Draws the score a level brings an event. GenerateForCompletionEvent first has MistakeOf check
 * the tables, then lets SpecialRandomGen draw between the two bounds, and finally scales the
 * result by the multiplier of the stage. The draw leans upwards when score progress does not
 * exceed time progress, and downwards otherwise.
 */
#include "events/core/GameEventScoreRandomGen.h"

#include "core/log/BDebug.h"

#include <cmath>

namespace Zelk::GameEventScoreRandomGen {

// Empty if there is none.
static std::string MistakeOf(const std::string& uid, const GameEventMetaConfig& metaConfig, const std::string& stage,
                             const std::vector<int>& minMaxScore) {
    // The order matters: the caller dereferences the generator config and the multiplier, and
    // reads elements 0 and 1 of the bounds, only once these tests have passed.
    if (!metaConfig.GameEventRandomGenConfig) return "Null GameEventRandomGenConfig";
    if (metaConfig.StageScoreMultipliers.empty()) return "Null StageScoreMultipliers";
    if (!metaConfig.StageScoreMultipliers.contains(stage)) return "Multiplier not found for " + stage;
    if (minMaxScore.empty()) return "Null MinMaxScore for event " + uid;
    return minMaxScore.size() == 2 ? "" : "Corrupted MinMaxScore for event " + uid;
}

int GenerateForCompletionEvent(const std::string& uid, const GameEventMetaConfig& metaConfig, Stage stage,
                               const std::vector<int>& minMaxScore, float scoreProgress, float timeProgress) {
    const std::string stageName = base::ToText(stage);
    if (const std::string mistake = MistakeOf(uid, metaConfig, stageName, minMaxScore); !mistake.empty()) {
        BDebug::LogError(LogCat::Match3, "{}", mistake);
        return 0;
    }
    // A tie counts as being behind: progress 0.5 at time 0.5 gets assistance.
    const int drawn = SpecialRandomGen(*metaConfig.GameEventRandomGenConfig, minMaxScore[0], minMaxScore[1],
                                       scoreProgress <= timeProgress);
    return int(std::lrint(*metaConfig.StageScoreMultipliers.Find(stageName) * float(drawn)));
}

int SpecialRandomGen(const PBConfig::GameEventRandomGenConfig& generator, int min, int max, bool assist,
                     base::Random& random) {
    const float mean = 0.5f + (assist ? generator.AvgResultOffset : -generator.AvgResultOffset);
    // The lower part is picked with probability 1 - mean, the upper with probability mean, which
    // makes the average exactly mean. With an offset of 0.1 and assistance, mean is 0.6: 40% of
    // draws average 0.3 and 60% average 0.8, so 0.12 + 0.48 = 0.6. Between 10 and 20 that is 16 on
    // average. This needs a mean between 0 and 1.
    const float share = random.Range(0.0f, 1.0f) > mean ? random.Range(0.0f, mean) : random.Range(mean, 1.0f);
    return min + int(std::lrint(share * float(max - min)));
}

}  // namespace Zelk::GameEventScoreRandomGen
