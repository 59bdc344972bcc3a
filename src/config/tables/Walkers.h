#pragma once

#include "config/tables/City.h"

// Who walks about on a map, where, and how.
namespace Zelk::PBConfig {

ENUM(WalkTargetType, ToNearestFinish, ToRandomFinish, MoveToTag, MoveByTag, IdleByAnimation, IdleByTime, LogicJumpTo, MoveByTagAndDirection);
ENUM(NextBehaviorType, Nothing, Behavior, Group);
ENUM(FinishConditionType, Animation, Time, Walking);

struct ItemWithWeight {
    DESCRIBED;
    std::string Uid;
    float Weight = 0;
};

struct AnimationTypeData {
    DESCRIBED;
    std::string AnimationType;  // those of walking contain "WALK_", those of standing "IDLE_"
    float Weight = 0;
};

struct AnimationPairData {
    DESCRIBED;
    std::string Forward;  // facing the viewer
    std::string Backward;
    float Velocity = 0;  // 0 for standing
    std::string AnimationType;
};

// One step of a behaviour.
struct WalkTargetData {
    DESCRIBED;
    int Type = 0;  // a WalkTargetType
    std::string Tag;
    float RepeatCount = 0;
    int JumpOffset = 0;  // how many steps a jump goes back
    int JumpCount = 0;
    float Duration = 0;
};

// Walkers do not read it.
struct FinishConditionData {
    DESCRIBED;
    int Type = 0;
    int AnimationRepeatCount = 0;
    float Time = 0;
};

struct NextBehaviorData {
    DESCRIBED;
    int Type = 0;  // a NextBehaviorType
    std::string NextBehavior;
    std::string NextGroup;
};

struct PathVertexData {
    DESCRIBED;
    int Owner = 0;                  // a key of the Points
    std::vector<int> Neigbours;     // where one can go from here; links are one-way
    std::vector<std::string> Tags;  // walkers appear at "SPAWN" and leave at "DESPAWN"
};

struct WalkerPathData {
    DESCRIBED;
    base::OrderedMap<int, std::optional<PBConfig::Point>> Points;
    std::vector<PBConfig::PathVertexData> Vertices;
    float IntermediateStep = 0;  // the distance of the positions between two points
};

}  // namespace Zelk::PBConfig

namespace Zelk {

struct BehaviorConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Group;
    float Weight = 0;
    std::vector<PBConfig::AnimationTypeData> Animations;
    std::vector<PBConfig::WalkTargetData> WalkTargets;
    std::optional<PBConfig::FinishConditionData> FinishCondition;
    std::optional<PBConfig::NextBehaviorData> NextBehavior;
};

// A kind of walker.
struct SpawnConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Prefab;
    std::vector<std::string> Skins;
    std::vector<PBConfig::AnimationPairData> Animations;
    std::string DistrictUid;
    std::string Type;
    std::string UnlockExpansion;
    std::string UniqueByExpansion;
    std::string IntroText;
    std::string Icon;
};

// An area in which walkers appear.
struct SpawnDecorationConfig : PBConfig::DecorationConfigBase {
    DESCRIBED;
    std::optional<PBConfig::WalkerPathData> Path;
    std::vector<PBConfig::ItemWithWeight> Spawns;     // of SpawnConfig
    std::vector<PBConfig::ItemWithWeight> Behaviors;  // of BehaviorConfig
    int Min = 0;
    int Max = 0;
    float Frequency = 0;       // walkers a second, at least
    float FrequencyRange = 0;  // by what share of that it may rise
};

}  // namespace Zelk
