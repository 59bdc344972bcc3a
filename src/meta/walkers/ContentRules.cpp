/*
 * Holds the tables of walkers to what the walking code needs, naming the row and field where they
 * fall short. The rules share no state: one looks at the animations of each kind, one at the
 * targets and successors of each behaviour, one at each area with its path. The last ties the
 * tables together. It searches the path as a directed graph, then gathers the behaviours that can
 * come up in the area, first ones and followers alike, and tests their tags against that path.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Map.h"
#include "config/tables/Walkers.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

using WalkStep = PBConfig::WalkTargetType;
using WayPoints = std::set<int>;

// The types on which a walker stands still. An area's first behaviour may not begin with one, and
// a jump may not land on one.
static bool IsIdleStep(const PBConfig::WalkTargetData& target) {
    return WalkStep(target.Type) == WalkStep::IdleByAnimation || WalkStep(target.Type) == WalkStep::IdleByTime;
}

// MapSpawn::SetAnimation falls back on these two types when a kind has nothing of the type asked
// for, and throws if the fallback is missing too. With both present, a type the kind lacks still
// finds something to play.
static void CheckWalkerKinds(TablesCheck& check) {
    check.Refers<SpawnConfig>({{"Prefab", Named::View}});
    check.Each<SpawnConfig>([](const SpawnConfig& kind, RowCheck& row) {
        row.NeedSet({"Prefab"});
        for (const std::string type : {"WALK_DEFAULT", "IDLE_DEFAULT"}) {
            row.Need(std::ranges::count(kind.Animations, type, &PBConfig::AnimationPairData::AnimationType) > 0,
                     "Animations", "needs " + type);
        }
    });
}
CONTENT_RULE(CheckWalkerKinds);

// The behaviours that may follow it.
static std::vector<std::string> FollowersOf(const IConfig& tables, const BehaviorConfig& behavior) {
    // A behaviour without a link is read as one with a default link, so the loop needs no case of
    // its own for it.
    const auto next = behavior.NextBehavior.value_or(PBConfig::NextBehaviorData());
    const auto type = PBConfig::NextBehaviorType(next.Type);
    std::vector<std::string> followers;
    for (const auto& [uid, other] : tables.Get<BehaviorConfig>()) {
        // A link by name matches one row at most. A link by group matches all rows of that group,
        // the behaviour itself among them if it belongs there. Other types match nothing and leave
        // the list empty.
        const bool isNamed = type == PBConfig::NextBehaviorType::Behavior && uid == next.NextBehavior;
        if (isNamed || (type == PBConfig::NextBehaviorType::Group && other->Group == next.NextGroup))
            followers.push_back(uid);
    }
    return followers;
}

static void CheckWalkerBehaviors(TablesCheck& check) {
    check.Each<BehaviorConfig>([&](const BehaviorConfig& behavior, RowCheck& row) {
        row.NeedSet({"WalkTargets"});
        for (int i = 0; i < std::ssize(behavior.WalkTargets); i++) {
            const auto& target = behavior.WalkTargets[i];
            const std::string field = fmt::format("WalkTargets[{}]", i);
            row.Need(!base::NameOf(WalkStep(target.Type)).empty(), field, "has an unknown Type");
            if (WalkStep(target.Type) != WalkStep::LogicJumpTo) continue;
            // The offset counts back from the jump itself. At index 3 the offsets 1 to 3 lead to
            // targets 2 to 0, while 0 would be the jump again and 4 would lie before the start. At
            // index 0 no offset passes, so a jump can't come first.
            const bool staysInside = target.JumpOffset >= 1 && target.JumpOffset <= i;
            row.Need(staysInside, field, "needs a JumpOffset that leads to an earlier target");
            // The first half must stay in front: it keeps the index within WalkTargets when the
            // offset is out of range.
            row.Need(!staysInside || !IsIdleStep(behavior.WalkTargets[i - target.JumpOffset]), field,
                     "jumps onto an idle target");
        }
        // Type 0 counts as having no link, so such a behaviour needs no follower.
        const bool goesOn = behavior.NextBehavior && behavior.NextBehavior->Type != 0;
        row.Need(!goesOn || !FollowersOf(check.Tables(), behavior).empty(), "NextBehavior",
                 "names no behaviour that exists");
    });
}
CONTENT_RULE(CheckWalkerBehaviors);

// Yields the ids of the tagged points, each once. Tags hang on the vertices, so a point without a
// vertex is never among them.
static WayPoints PointsTagged(const PBConfig::WalkerPathData& path, const std::string& tag) {
    WayPoints tagged;
    for (const auto& vertex : path.Vertices) {
        if (std::ranges::count(vertex.Tags, tag) > 0) tagged.insert(vertex.Owner);
    }
    return tagged;
}

// In one step or more, never leaving `within`.
static WayPoints PointsReached(const PBConfig::WalkerPathData& path, int start, const WayPoints& within) {
    WayPoints reached;
    for (std::vector<int> open{start}; !open.empty();) {
        const auto vertex = std::ranges::find(path.Vertices, open.back(), &PBConfig::PathVertexData::Owner);
        open.pop_back();
        // An id without a vertex has no links and is a dead end.
        if (vertex == path.Vertices.end()) continue;
        for (const int next : vertex->Neigbours) {
            // Only a point that is new to the set is opened, which is what ends the search on a
            // cycle.
            if (within.contains(next) && reached.insert(next).second) open.push_back(next);
        }
    }
    return reached;
}

static void CheckWalkerPath(const PBConfig::WalkerPathData& path, RowCheck& row) {
    WayPoints all;
    // A point may be listed without a position. It is left out here, so that links to it are
    // reported below.
    for (const auto& [id, position] : path.Points) {
        if (position) all.insert(id);
    }
    for (const auto& vertex : path.Vertices) {
        const bool areKnown = all.contains(vertex.Owner) &&
                              std::ranges::all_of(vertex.Neigbours, [&](int id) { return all.contains(id); });
        row.Need(areKnown, "Path.Vertices",
                 fmt::format("that of point {} names a point without a position", vertex.Owner));
    }
    const WayPoints entries = PointsTagged(path, "SPAWN");
    row.Need(!entries.empty() && !PointsTagged(path, "DESPAWN").empty(), "Path", "needs the tags SPAWN and DESPAWN");
    for (const int entry : entries) {
        const WayPoints reached = PointsReached(path, entry, all);
        // Walkers may start at any entrance, so the rest of the points must be within reach of
        // each one. Other entrances are exempt: with entrances 1 and 5, no way from 1 to 5 is
        // asked for.
        for (const int id : all) {
            row.Need(entries.contains(id) || reached.contains(id), "Path",
                     fmt::format("no way leads from point {} to {}", entry, id));
        }
    }
}

static void CheckTagsOfBehavior(const BehaviorConfig& behavior, const PBConfig::WalkerPathData& path, RowCheck& row) {
    for (const auto& target : behavior.WalkTargets) {
        const bool loops =
            WalkStep(target.Type) == WalkStep::MoveByTag || WalkStep(target.Type) == WalkStep::MoveByTagAndDirection;
        if (!loops && WalkStep(target.Type) != WalkStep::MoveToTag) continue;
        const WayPoints tagged = PointsTagged(path, target.Tag);
        row.Need(!tagged.empty(), "Path", fmt::format("lacks the tag {}, to which {} walks", target.Tag, behavior.Uid));
        // A point comes round if the tagged points alone lead back to it. With 1 to 2 to 3 to 1
        // all tagged, each does; take the tag from 3, and 1 gets no further than 2.
        const auto comesRound = [&](int id) { return PointsReached(path, id, tagged).contains(id); };
        // With no tagged points this holds trivially, so a missing tag is reported once, by the
        // check above.
        row.Need(!loops || std::ranges::all_of(tagged, comesRound), "Path",
                 fmt::format("the tag {} is no cycle", target.Tag));
    }
}

// Needs area.Path to be set, which the caller sees to. The list grows while it is being walked:
// the area's own behaviours come first, then the followers they lead to.
static void CheckBehaviorsOfArea(const IConfig& tables, const SpawnDecorationConfig& area, RowCheck& row) {
    std::vector<std::string> used;
    for (const auto& first : area.Behaviors) used.push_back(first.Uid);
    // Goes by index, because push_back may move the strings.
    for (size_t i = 0; i < used.size(); i++) {
        const auto behavior = tables.Get<BehaviorConfig>(used[i]);
        if (!behavior || behavior->WalkTargets.empty()) continue;
        // Only the area's own entries can be a walker's first behaviour; a follower may begin by
        // standing.
        row.Need(i >= area.Behaviors.size() || !IsIdleStep(behavior->WalkTargets[0]), "Behaviors",
                 used[i] + " must begin with a move");
        CheckTagsOfBehavior(*behavior, *area.Path, row);
        for (const std::string& follower : FollowersOf(tables, *behavior)) {
            // Taking each follower once ends the walk when behaviours lead back to each other: A
            // to B to A leaves A and B.
            if (std::ranges::count(used, follower) == 0) used.push_back(follower);
        }
    }
}

static void CheckWalkerAreas(TablesCheck& check) {
    check.Refers<SpawnDecorationConfig>({{"LocationUid", Named::RowOf<LocationConfig>},
                                         {"Spawns.Uid", Named::RowOf<SpawnConfig>},
                                         {"Behaviors.Uid", Named::RowOf<BehaviorConfig>}});
    check.Each<SpawnDecorationConfig>([&](const SpawnDecorationConfig& area, RowCheck& row) {
        row.NeedSet({"LocationUid", "Path", "Spawns", "Behaviors"});
        // MapSpawner divides by a number drawn from Frequency upwards, so zero won't do.
        row.NeedPositive({"Max", "Frequency", "Path.IntermediateStep"});
        if (!area.Path) return;
        CheckWalkerPath(*area.Path, row);
        CheckBehaviorsOfArea(check.Tables(), area, row);
    });
}
CONTENT_RULE(CheckWalkerAreas);

}  // namespace Zelk
