#pragma once

#include "engine/scene/Template.h"
#include "ui/widgets/lines/UILineRenderer.h"

namespace Zelk {

struct LevelViewConfig;

// The lines from a level's marker to the next.
namespace LevelLinkInstantiator {

using Points = std::vector<engine::Vec2>;
using Lines = std::vector<base::Ref<UILineRenderer>>;

// A link of three points becomes two legs and the round corner between them, as four points of a curve.
std::vector<Points> PiecesOf(const Points& link);
// So many points along a piece that each second stretch between them can be a dash. A piece of four or more is a curve.
Points Subdivided(const Points& piece, float dashLength);

// None for a level without links, and without a template.
Lines InstantiateLinks(const LevelViewConfig& level, bool isDashed, const engine::Asset<engine::Template>& line,
                       engine::SceneObject& layer);
// One after the other, each in its share of the time.
void StartFillingAnimation(const Lines& lines);

}  // namespace LevelLinkInstantiator

}  // namespace Zelk
