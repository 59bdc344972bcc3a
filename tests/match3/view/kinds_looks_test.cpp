/*
 * Checks that tiles, goals, TNT and their effects look as the state of the rules demands, with the
 * game's own assets loaded. Most checks compare names and counts, not pixels: sprite names are
 * looked up in the assets, running effects are counted frame by frame, and counters are compared
 * with the level. Boards are written as text, often with Above() putting two fixed rows over the
 * kind under test, and turns are started with a shovel or by matching the reds. Several tests loop
 * over the samples or over all layers, so a new kind is checked as soon as it is listed there.
 */
#include "match3/rules/HitTurn.h"
#include "match3/view/Match3ResourceHelper.h"
#include "match3/view/RealLooks.h"
#include "match3/view/ScoreRenderer.h"
#include "match3/view/looks/TilePreview.h"

#include <set>

namespace Zelk {

struct KindsOnScreen : RealLooks {
    // Takes over nothing but the grid of the text; goals come from the arguments.
    void ShowLevel(const std::string& text, GoalType goal = GoalType::Score, int count = 1000000) {
        LevelState level;
        level.grid = TileSamples::Read(text).Grid;
        Show(level, goal, count);
    }
    void Shovel(Coords cell) { Play(PlayerInputItemSingleCell(BoosterItem::Shovel, cell)); }
    // Looks at the last figure of the view, so a clip on a figure before it does not count. The
    // view must have at least one figure.
    bool Plays(Coords cell, const std::string& clip) const { return ViewAt(cell).Figures().back().IsPlaying(clip); }

    // A view can still hold figures of layers its tile has lost; those are left out. What remains
    // is compared in order with FreshPicturesOf(), so a wrong order of figures fails too.
    static std::vector<std::string> PicturesOf(const TileView& view) {
        std::vector<std::string> names;
        for (const TileFigure& figure : view.Figures())
            if (Has(view.LayerState(), figure.Layer()))
                for (const std::string& name : figure.Sprites()) names.push_back(name);
        return names;
    }
    // What a view shows that was never told anything but this tile.
    std::vector<std::string> FreshPicturesOf(const Tile& tile) const {
        // Builds new figures straight from the tile, layer by layer, so nothing an earlier turn
        // did to a view can show here.
        std::vector<std::string> names;
        for (const TileLayer& layer : AllTileLayers())
            if (Has(ToLayerState(tile), layer.State))
                for (const std::string& name : TileFigure(layer.State, tile, board->Tiles().Resources).Sprites())
                    names.push_back(name);
        return names;
    }
    static bool Exists(const std::string& sprite) { return engine::Assets::Has<engine::Sprite>(sprite); }
};

// Three reds wait to be made at the upper left; the kind under test stands below.
static std::string Above(const std::string& rows) { return "r^ g^ r^ r^ b^;b y g b y;" + rows; }
// Turns the top row r g r r b into g r r r b. The row is number 3 only if the text given to
// Above() adds exactly two rows below its own two.
static const PlayerInput MatchReds = PlayerInputSwap({0, 3}, {1, 3});

TEST_F(KindsOnScreen, EveryStateOfEveryKindHasItsOwnPictures) {
    const engine::Asset<TileSamples> samples("TileSamples");
    // A layer without samples would be passed over silently by the loop below, so each one except
    // Normal must be listed.
    for (const TileLayer& layer : AllTileLayers())
        EXPECT_TRUE(layer.State == TileLayerState::Normal || samples->States.contains(base::ToText(layer.State)))
            << base::ToText(layer.State);
    for (const auto& [name, states] : samples->States) {
        // Starts afresh for each kind: two states of one kind must differ, while two kinds may
        // share pictures.
        std::set<std::string> seen;
        for (const std::string& sample : states) {
            const LevelFile level = TileSamples::Read(sample);
            // Must come before FreshPicturesOf(), which fills in the sprite names from these
            // resources.
            board->Tiles().Resources = TileResourceSelector(level);
            std::string all;
            for (const Cell& cell : level.Grid.Cells())
                for (const std::string& sprite : FreshPicturesOf(cell.Tile)) {
                    EXPECT_TRUE(Exists(sprite)) << sprite << " of " << sample;
                    // The space keeps names apart, so "ab" and "c" do not read the same as "a" and
                    // "bc".
                    all += sprite + " ";
                }
            // A tuk-tuk has its number; layers of cells are the floor's.
            if (base::Parse<TileLayerState>(name) && name != "TukTuk") {
                EXPECT_TRUE(seen.insert(all).second) << sample << " looks like another state";
            }
        }
    }
    EXPECT_EQ(errors, "");
}

// "It knows where you need it", whatever a level asks for. Things to bring down and TNT are hit by nothing.
TEST_F(KindsOnScreen, PropellersFlyToEveryKindThatIsAGoal) {
    TargetingWeights weights;
    weights.SetLayer(GeneralizedLayer::Simple, 1);
    // The bit is shifted until it drops off the top and leaves 0, which gives each of the 64
    // possible goals a weight of 40 against 1 for a simple tile.
    for (uint64_t goal = 1; goal != 0; goal <<= 1) weights.SetGoal(GoalType(goal), 40);
    const auto settings = std::make_shared<SimulationSettings>();
    settings->MechanicTargeting[DamageSource::Propeller] = weights;

    std::set<GoalType> wanted;
    const engine::Asset<TileSamples> samples("TileSamples");
    for (const auto& [name, states] : samples->States) {
        const Grid sample = ReadBoard(WriteBoard(TileSamples::Read(states.front()).Grid));  // without walls
        // A row of alternating colours, " g r g" for a width of 3, goes under the sample. It gives
        // the propeller plain tiles it could wrongly choose.
        std::string plainRow;
        for (int x = 0; x < sample.Width; x++) plainRow += x % 2 ? " r" : " g";
        for (uint64_t bit = 1; bit != 0; bit <<= 1) {
            const auto goal = GoalType(bit);
            // Skips goals that do not lie on the grid, those a propeller does not hit, and those
            // this sample has no cell for.
            if (!IsGridBased(goal) || HasAny(goal, GoalType::DropItems | GoalType::Tnt) ||
                !GoalState::HasCellRelatedToGoal(sample, goal))
                continue;
            HitTurn play(WriteBoard(sample) + "\n" + plainRow);
            play.params.Settings = settings;
            GoalState goals;
            goals.AddNewGoal(goal, 5);
            play.level.goals.RefreshForLevel(goals);
            // Targeting is set up from the grid and the goals, so it has to follow
            // RefreshForLevel().
            play.turn.targeting.Init(play.level.grid, play.level.goals);
            const Cell* target =
                play.turn.targeting.SelectTarget(play.turn.TargetSearch(), DamageSource::Propeller, Coords::OutOfGrid);
            EXPECT_TRUE(GoalState::IsCellContainsGridBasedGoalRelatedItem(target, goal))
                << name << " for " << base::ToText(goal) << ", but it flew to " << target->Coords().ToString();
            wanted.insert(goal);
        }
    }
    // The conditions above may skip any goal. This makes sure that at least 31 different ones were
    // really tried.
    EXPECT_GT(wanted.size(), 30u);
}

TEST_F(KindsOnScreen, LooksNameOnlyWhatThereIs) {
    std::set<std::string> sounds;
    for (const char* list : {"Audio/Match3SoundsContextSettings", "GenericSoundsContextSettings"}) {
        const base::Json json = base::ReadJson(std::string("content/settings/") + list + ".json");
        for (const base::Json& clip : json.at("Clips")) sounds.insert(clip.at("Id").get<std::string>());
    }
    // These two looks are not names of layers, so they are added by hand.
    std::vector<std::string> names{"SingleSquid", "Common"};
    for (const TileLayer& layer : AllTileLayers()) names.push_back(base::ToText(layer.State));
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        const auto look = TileLook::Named(name);
        // A clip may be left empty, belong to the look itself or be borrowed from the common look.
        const auto hasClip = [&](const std::string& clip) {
            return clip.empty() || look->FindClip(clip) || TileLook::Common()->FindClip(clip);
        };
        // Pieces cannot be borrowed: a look has to own each piece it names. The common look is
        // exempt and may name pieces it does not have.
        const auto hasPiece = [&](const std::string& piece) {
            return piece.empty() || name == "Common" || std::ranges::count(look->Pieces, piece, &TilePiece::Name) > 0;
        };
        EXPECT_TRUE(name == "Common" || !look->Pieces.empty());
        EXPECT_TRUE(hasClip(look->Idle) && std::ranges::all_of(look->Fidgets, hasClip));
        for (const TilePiece& piece : look->Pieces) {
            EXPECT_TRUE(hasClip(piece.Enter) && hasClip(piece.Leave) && hasPiece(piece.Parent)) << piece.Sprite;
            // Starts at 1 to leave out the kind with value 0. Each sprite name is filled in for
            // every other colour, and each result must exist as a picture.
            for (int colour = 1; colour < static_cast<int>(TileKinds::COUNT); colour++)
                EXPECT_TRUE(Exists(TileResourceSelector().FillIn(
                    piece.Sprite, {static_cast<TileKinds>(colour), look->MaxCount, colour, TileAsset::Bomb})))
                    << piece.Sprite;
        }
        for (const auto& [clipName, clip] : look->Clips) {
            for (const auto& [piece, move] : clip.Moves) EXPECT_TRUE(hasPiece(piece)) << piece;
            for (const TileCue& cue : clip.Cues)
                EXPECT_TRUE(cue.Sound.empty() || sounds.contains(cue.Sound)) << cue.Sound;
        }
        // Returns nothing that is checked here; trouble with an effect can show up only in the
        // errors at the end.
        board->Fx().Prepare(look->Effects());
    }
    EXPECT_EQ(errors, "");
}

TEST_F(KindsOnScreen, EveryGoalAndEveryTargetOfATntHasAPicture) {
    const TileResourceSelector resources;
    std::set<std::string> targets;
    for (const TntTargetType target : base::ValuesOf<TntTargetType>()) {
        // The insertion fails for a name that is already there, so no two target types may share a
        // picture. The general TNT picture does not count as one.
        const std::string sprite = resources.GetTntTargetGoalSprite(target, TileKinds::Undefined);
        EXPECT_TRUE(Exists(sprite) && sprite != "goal_tnt" && targets.insert(sprite).second) << base::ToText(target);
    }
    // Skins from -1 to 8 are tried for each goal. For None and Score the loop condition is false
    // at once, so they are not checked.
    for (const GoalType goal : GoalTypeExtensions::GetAllSingularGoals())
        for (int skin = -1; skin < 9 && goal != GoalType::None && goal != GoalType::Score; skin++)
            EXPECT_TRUE(Exists(resources.GetFlyingSprite({.GoalType = goal, .From = Coords::Zero, .Skin = skin})))
                << base::ToText(goal);
}

TEST_F(KindsOnScreen, AGoalHasTheLayersOfMostOfItsKindAndFliesInItsColour) {
    const TileResourceSelector resources(TileSamples::Read(
        "Sticker(AdjacentHp=3) Sticker Sticker(AdjacentHp=3) r(VaseLayerCount=1) Watermelon(AdjacentHp=2)"));
    // Two of the three stickers have 3 layers and one has the default, so the majority decides for
    // crate_3.
    EXPECT_EQ(resources.GetGoalSprite(GoalType::Stickers), "crate_3");
    EXPECT_EQ(resources.GetGoalSprite(GoalType::Vase), "vase_1");
    EXPECT_EQ(resources.GetGoalSprite(GoalType::Watermelon), "watermelon_2");

    std::string flying;
    // Names are joined without a separator. The expected text is therefore two names,
    // "soda_bottle_blue" and "dynamite_green", and proves that each hit collected exactly one
    // item.
    player->Events.GoalCollected.Add([&](const ActionCollectGoal& goal) { flying += resources.GetFlyingSprite(goal); });
    for (const auto& [kind, goal] :
         {std::pair("Soda(SizeX=2,SizeY=2,SodaColors=bbbb)", GoalType::SodaBottle),
          {"DynamiteBox(SizeX=2,SizeY=2,DynamiteBoxColors=gggggggg)", GoalType::DynamiteStick}}) {
        ShowLevel(Above(std::string(". . b y g;") + kind + " . y g b"), goal, 4);
        Shovel({0, 0});
        PlayToEnd();
    }
    EXPECT_EQ(flying, "soda_bottle_bluedynamite_green");
}

TEST_F(KindsOnScreen, WhatALevelDressesAnewLooksTheSameAmongTheGoalsAndOnATnt) {
    TileResourceSelector resources;
    resources.Reskins[TileKinds::Red] = "lantern";
    resources.DropItem = "backpack";
    EXPECT_EQ(resources.GetTntTargetGoalSprite(TntTargetType::Simple, TileKinds::Red), "lantern");
    // Blue has no new dress and keeps its usual picture, so the reskin of red must not spill over
    // to other colours.
    EXPECT_EQ(resources.GetTntTargetGoalSprite(TntTargetType::Simple, TileKinds::Blue), "tile_blue");
    EXPECT_EQ(resources.GetTntTargetGoalSprite(TntTargetType::DropItem, TileKinds::Undefined), "backpack");
    EXPECT_EQ(resources.GetGoalSprite(GoalType::DropItems), "backpack");
}

TEST_F(KindsOnScreen, ABarIsFeltEachTimeItShrinks) {
    int heavy = 0;
    player->Events.Haptic.Add([&](ImpactPreset impact) { heavy += impact == ImpactPreset::HeavyImpact; });
    ShowLevel(Above("g r b y g;IceBar(SizeX=3,SizeY=1) . . g b"));
    Shovel({0, 0});
    PlayToEnd();
    // Leaves time for a second heavy impact, which would make the count wrong: one hit shrinks the
    // bar once.
    Wait(1);
    EXPECT_EQ(heavy, 1);
}

// After any turn on any board, watched or cut short, each tile looks as if it had just been put there, and no counter
// still waits for an icon.
TEST_F(KindsOnScreen, LookAsTheRulesSayAfterEveryTurn) {
    // The mere presence of the variable counts, whatever its value, and raises the amount of play
    // from 60 to 1200.
    const bool isLong = std::getenv("MOSSGATE_LONG");
    TileLayerState met = TileLayerState::None;
    int turns = 0;
    PlayRandom(isLong ? 1200 : 60, 4, false, [&] {
        // Collects the layers that were on the board at the start of each turn. The check after
        // the run demands all of them, so the random levels must really bring up each kind.
        for (const TileView* view : board->Tiles().GetAllTileViews()) met |= view->LayerState();
        // Every third turn is cut short after a varying time: turn 3 after 0.3 seconds, turn 9
        // after 0.9, turn 12 after 0.1 and turn 33 at once.
        if (++turns % 3 == 0) {
            Wait(0.1f * static_cast<float>(turns % 11));
            player->Complete();
        }
        PlayToEnd();
        Frame();
        ASSERT_EQ(Difference(), "");
        for (const Cell& cell : player->Level().grid.Cells()) {
            // A TNT cell may have no overlay; then there is no counter to compare.
            if (const TntOverlayView* tnt = cell.Is(CellState::Tnt) ? board->Tnt().At(cell.Coords()) : nullptr) {
                ASSERT_EQ(tnt->ShownCount(), cell.TntCount);
            }
            if (!cell.HasTile()) continue;
            const TileView& view = ViewAt(cell.Coords());
            ASSERT_EQ(PicturesOf(view), FreshPicturesOf(cell.Tile)) << cell.ToString();
            ASSERT_EQ(view.Collecting.OnTheirWay(), 0);
            for (const TileFigure& figure : view.Figures())
                ASSERT_FALSE(Has(view.LayerState(), figure.Layer()) && figure.HasExited()) << cell.ToString();
        }
    });
    for (const TileLayer& layer : AllTileLayers()) EXPECT_TRUE(Has(met, layer.State)) << base::ToText(layer.State);
    // Looks for three particular messages instead of demanding no errors at all, so other messages
    // from random play do not fail the test.
    EXPECT_EQ(errors.find("FxType"), std::string::npos) << errors;
    EXPECT_EQ(errors.find("stop"), std::string::npos) << errors;
    EXPECT_EQ(errors.find("another board"), std::string::npos) << errors;
}

TEST_F(KindsOnScreen, ALevelPreparesWhatStandsOnItsBoardAndNoMore) {
    // Returns how often the effect is listed, so a result of 1 also rules out duplicates: two icy
    // tiles still give a single entry.
    const auto prepares = [](const char* text, FxType type) {
        return std::ranges::count(Match3ResourceHelper::GetUsedFxTypes(ReadBoard(text), {}), type);
    };
    // Needed even on a board of two plain tiles, unlike the effects of ice, which depend on what
    // stands there.
    EXPECT_EQ(prepares("r g", FxType::DoubleBomb), 1);
    EXPECT_EQ(prepares("r g", FxType::IceCubeRemoval), 0);
    EXPECT_EQ(prepares("r(IceLayerCount=2) g(IceLayerCount=1)", FxType::IceCubeRemoval), 1);
    EXPECT_EQ(prepares("Egg(EggLayerCount=2)", FxType::BirdDestroy), 1);
    EXPECT_EQ(prepares("Egg(EggLayerCount=2)", FxType::SheepDestroy), 0);
}

TEST_F(KindsOnScreen, EachHitShowsItsOwnEffectOnce) {
    const std::tuple<const char*, FxType> cases[] = {{"r(IceLayerCount=3)", FxType::IceCubeThirdLevelRemove},
                                                     {"r(IceLayerCount=1)", FxType::IceCubeRemoval},
                                                     {"Sticker", FxType::StickerRemove},
                                                     {"Sheep", FxType::SheepDestroy},
                                                     {"Toad", FxType::ToadGoal},
                                                     {"Pinata", FxType::PinataRemoval},
                                                     {"GoldenScarab", FxType::GoldenScarabFull}};
    for (const auto& [tile, effect] : cases) {
        ShowLevel(Above(std::string("g b y g b;y ") + tile + " g y g"), GoalType::Toad, 5);
        Shovel({1, 0});
        int most = 0;
        // Keeps the highest number seen in any of the 90 frames. A 1 means that the effect did
        // appear and that two never ran at once.
        for (int frame = 0; frame < 90; frame++, Frame()) most = std::max(most, board->Fx().CountOf(effect));
        EXPECT_EQ(most, 1) << tile;
    }
}

TEST_F(KindsOnScreen, CountersFallOnlyAsTheirIconsLand) {
    ShowLevel(Above("TukTuk(SizeX=2,SizeY=1,TukTukColor=r,TukTukCount=40) . y g b;y b g y g;tnt 3,0 2x2 40 r"));
    // The TNT starts at 3,0 and covers 2x2 cells; asking for its far corner 4,1 finds the same
    // overlay.
    const TntOverlayView& tnt = *board->Tnt().At({4, 1});
    Play(MatchReds);
    while (player->IsPlaying() && board->Fx().CountOf(FxType::DoFlyResource) == 0) Frame();
    Frame();
    // The grid has already counted the reds while their icons are still flying. Without this check
    // the two lines below would hold trivially.
    ASSERT_LT(player->ShownGrid().GetCell(Coords(3, 0))->TntCount, 40);
    EXPECT_EQ(tnt.ShownCount(), 40);
    EXPECT_EQ(ViewAt({0, 1}).ShownNumber(), 40);
    PlayToEnd();
    Frame();
    // The match collects three reds, so 40 becomes 37, or less if falling tiles match more. Both
    // counters want red and must agree.
    EXPECT_LE(tnt.ShownCount(), 37);
    EXPECT_EQ(ViewAt({0, 1}).ShownNumber(), tnt.ShownCount());
}

TEST_F(KindsOnScreen, ATntRunsOutAfterItsLastIconAndNeverOnTheNextBoard) {
    int collected = 0;
    player->Events.GoalCollected.Add(
        [&](const ActionCollectGoal& action) { collected += action.GoalType == GoalType::Tnt; });
    // The first pass lets the TNT explode; the second shows another board before it can. The
    // listener stays for both, so a total of 1 means that only the first was collected.
    for (const bool isLeft : {false, true}) {
        ShowLevel(Above("g b y g b;y g b y g;tnt 3,0 2x2 3 r"));
        Play(MatchReds);
        int shown = 3;
        // Remembers the last number shown before the overlay disappears. It must have come down
        // from 3 to 1 or less by then.
        for (; player->IsPlaying() && board->Tnt().At({3, 0}); Frame()) shown = board->Tnt().At({3, 0})->ShownCount();
        EXPECT_LE(shown, 1);
        EXPECT_EQ(board->Fx().CountOf(FxType::TntDestroy), 0);
        if (isLeft) Show(TwoMoves);
        Wait(M3Settings::Get().TntExplosionBusyTime + 0.1f);
        // One effect for each of the 2x2 cells, or none when the board was replaced during the
        // wait.
        EXPECT_EQ(board->Fx().CountOf(FxType::TntDestroy), isLeft ? 0 : 4);
        PlayToEnd();
    }
    EXPECT_EQ(collected, 1);
}

TEST_F(KindsOnScreen, AGondolaRowsRoundItsBendAndIsCountedOnce) {
    int collected = 0;
    player->Events.GoalCollected.Add(
        [&](const ActionCollectGoal& action) { collected += action.GoalType == GoalType::Gondola; });
    // The water runs right along row 1, turns down at column 1 and ends at the flag in 2,0. The
    // first hit takes the gondola from 0,1 and 1,1 to 1,1 and 1,0, so it stands upright; the
    // second brings it to the flag.
    ShowLevel(Above("Gondola(SizeX=2,SizeY=1)/Water ./Water y g b;g ./Water ./Water/FlagEnd y g"), GoalType::Gondola,
              2);
    const int id = IdAt({0, 1});
    Shovel({0, 1});
    PlayToEnd();
    Wait(1);
    ASSERT_EQ(IdAt({1, 1}), id);
    // Half a side below its first cell is the middle of the upright gondola, so the number has
    // turned with it.
    EXPECT_NEAR(ViewAt({1, 1}).Figures().back().NumberPlace().y, -TileView::Side / 2, 4);
    Shovel({1, 1});
    PlayToEnd();
    EXPECT_EQ(collected, 1);
    EXPECT_EQ(Difference(), "");
}

TEST_F(KindsOnScreen, CreaturesComeLateUnlessSomethingHappensToThem) {
    ShowLevel(Above("g b y g b;Sheep g Sheep y Safe(AdjacentHp=2)"));
    const auto isInSight = [this](Coords cell) { return ViewAt(cell).Figures().back().IsInSight(); };
    const auto reveal = board->RevealGrid();
    // Just past the reveal the safe is in sight but both sheep are not. A tap brings the first one
    // at once, while the other comes by itself within the next second.
    Wait(M3Settings::Get().BoardRevealSettings.BoardRevealTime + 0.1f);
    EXPECT_TRUE(isInSight({4, 0}));
    EXPECT_FALSE(isInSight({0, 0}) || isInSight({2, 0}));
    ViewAt({0, 0}).AnswerTap();
    Frame();
    EXPECT_TRUE(isInSight({0, 0}) && Plays({0, 0}, "Tap"));
    EXPECT_FALSE(isInSight({2, 0}));
    Wait(1);
    EXPECT_TRUE(isInSight({2, 0}));
}

TEST_F(KindsOnScreen, AChickFliesToTheGoalsAsItWasDressed) {
    std::string flying;
    player->Events.GoalCollected.Add(
        [&](const ActionCollectGoal& action) { flying += board->Tiles().Resources.GetFlyingSprite(action); });
    ShowLevel(Above("g b y g b;y Chicken(Skin=2) g y g"), GoalType::Chicken, 2);
    Shovel({1, 0});
    PlayToEnd();
    // The skin of the tile has to reach the goal event; without it the name could not end in 2.
    EXPECT_EQ(flying, "chicken_2");
}

TEST_F(KindsOnScreen, PreviewsPlayAllTheirStatesAndAreFoundByTheCell) {
    auto& preview = engine::SceneObject::Create("Help", board->Owner().Parent()).AddComponent<TilePreview>();
    preview.Owner().AddComponent<engine::RectTransform>().SetSize({300, 300});
    const engine::Asset<TileSamples> samples("TileSamples");
    for (const auto& [name, states] : samples->States) {
        ASSERT_TRUE(preview.Show(name));
        // Gives each state 8 steps of 0.2 seconds, plus two steps to spare: three states take 26
        // steps, or 5.2 seconds.
        for (size_t step = 0; step < 8 * states.size() + 2; step++) scene.Step(0.2);
    }
    EXPECT_FALSE(preview.Show("Unicorn"));
    EXPECT_EQ(errors, "");

    const Grid grid =
        TileSamples::Read(". . r' r . Frame&Animal;Safe(SizeX=2,SizeY=2) . r/Ivy y . g;tnt 3,0 2x1 3 r").Grid;
    // Some cells are named by what covers them: 1,1 lies under the 2x2 safe and 4,0 is the second
    // cell of the TNT. A plain tile has no name.
    const std::pair<Coords, const char*> names[] = {{{1, 1}, "Safe"}, {{2, 1}, "BackOne"}, {{3, 1}, ""},
                                                    {{2, 0}, "Ivy"},  {{4, 0}, "Tnt"},     {{5, 1}, "Animal"}};
    for (const auto& [cell, name] : names) EXPECT_EQ(TilePreview::NameOf(*grid.GetCell(cell), grid), name);
}

// No rule asks for these at present, so the record is made to.
TEST_F(KindsOnScreen, ScoresFloatUpAndASlotMachinesPropellerWaitsWhenTheRecordSaysSo) {
    Show("r^ g^ r^ r^ \n b y g b \n g + y g");
    // Works on a copy of the simulated turn, so its record can be altered before it is played.
    const auto turn = std::make_shared<ComputedTurn>(*player->SimulateSync(PlayerInputDoubleTap({1, 0})));
    // Actions have different types. Each field is set just in those that have it, which the
    // compiler decides for each type.
    turn->record.Actions.ForEach([](auto& action) {
        if constexpr (requires { action.ShouldRenderScoresOnBoard; }) action.ShouldRenderScoresOnBoard = true;
        if constexpr (requires { action.SpawningFromSlotsTile; }) {
            action.SpawningFromSlotsTile = true;
            action.PropellerComboIndex = 0;
        }
    });
    player->Play(turn);
    // Stops 0.1 seconds before the delay is over, when no propeller may fly yet. The next wait
    // ends 0.2 seconds after it.
    Wait(M3Settings::Get().SlotsPropellerSpawnDelay - 0.1f);
    EXPECT_EQ(board->Fx().CountOf(FxType::PropellerFlight), 0);
    Wait(0.3f);
    EXPECT_EQ(board->Fx().CountOf(FxType::PropellerFlight), 1);
    int most = 0;
    for (; player->IsPlaying(); Frame()) most = std::max(most, board->Fx().CountOf(FxType::ScoreText));
    EXPECT_GT(most, 0);
    // Exactly 1 shows nothing, but 1.01 shows x1. Halves go to the even number: 2.5 becomes x2 and
    // 3.5 becomes x4.
    const std::pair<float, const char*> multipliers[] = {{1.0f, ""}, {1.01f, "x1"}, {2.5f, "x2"}, {3.5f, "x4"}};
    for (const auto& [multiplier, text] : multipliers) EXPECT_EQ(ScoreRenderer::MultiplierText(multiplier), text);
}

}  // namespace Zelk
