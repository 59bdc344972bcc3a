/*
 * Takes themes through a stage with screens and modals and checks what a player would see and
 * hear: decorations, curtains, transition sounds, palettes and backgrounds. The fixture registers
 * its services first; a test then feeds config tables through SetRows, travels to a screen and
 * reads back the names of scene objects. The theme manager, the preferences and the fake event are
 * shared with the tests, which can alter them between two journeys. One test needs no stage and
 * searches views and sources for unused placements.
 */
#include "WidgetStage.h"
#include "config/tables/Map.h"
#include "config/tables/System.h"
#include "ui/components/ViewUtilities.h"
#include "ui/themes/Palette.h"
#include "ui/themes/ThemeManager.h"

using namespace Zelk;
using namespace std::chrono;
using engine::Template;

namespace {

// A single event, "rio", is both the current and the available side map event. The getters copy
// look when called, so a test that edits events->look changes the next answer. Its theme
// definition is empty: an event that brings no decoration.
struct Events : base::Service, IEventLooks {
    std::optional<EventLook> GetEvent(const std::string& uid) const override {
        return uid == look.uid ? std::optional(look) : std::nullopt;
    }
    std::optional<EventLook> GetCurrentSideMapEvent() const override { return look; }
    std::optional<EventLook> GetAvailableSideMapEvent() const override { return look; }
    EventLook look{"rio", "Carnival", "Event", std::make_shared<ThemeDefinition>()};
};

base::Moment At(year_month_day day, int hour) { return sys_days(day) + hours(hour); }

class Themes : public WidgetStage {
protected:
    void SetUp() override {
        WidgetStage::SetUp();
        preferences = std::make_shared<Preferences>(folder / "preferences.json");
        const auto user = std::make_shared<MultiDevice>(preferences);
        user->SetUserId("u1");
        context.AddServiceToRegister<Preferences>(preferences);
        context.AddServiceToRegister<MultiDevice>(user);
        context.AddServiceToRegister<IThemeManager>(themes);
        context.AddServiceToRegister<IEventLooks>(events);
        context.RegisterContext();
        SetRows<ThemeMetaConfig>({{.Uid = "default", .RelativeTimelineStart = {{2, 1, 2026}}, .UtcHourToStart = 10}});
    }
    void TearDown() override {
        // The file lies in the stage's folder, so it is written before the base class tears the
        // stage down.
        preferences->Save();
        WidgetStage::TearDown();
    }
    // Replaces the table of T. Rows are copied and keyed by Uid, so a later duplicate wins, and an
    // empty vector leaves an empty table, which is how a test ends a theme. Without the trigger,
    // listeners would not learn of the new rows.
    template <class T>
    void SetRows(const std::vector<T>& rows) {
        typename ConfigDict<T>::Rows table;
        for (const T& row : rows) table[row.Uid] = std::make_shared<T>(row);
        config->SetRows<T>(table);
        config->TriggerOnConfigUpdated();
    }
    void BeginWinter() {
        base::Clock::SetServerTime(At(2026y / 1 / 3, 0));
        SetRows<ThemeConfig>({{"winter", "Relative", {}, 7}, {"unknown", "Absolute", {{1, 1, 2026}}, 7}});
        for (const auto loading = themes->Initialize(); !loading.IsDone();) Play(0.02);
    }
    // The one that hides the way there.
    std::string CurtainTo(ScreenType type) {
        // Gathers the curtains visible at the moment ShowScreen calls back: none gives "", and two
        // would run together and fail the comparison. The callback writes here by reference, so
        // Arrive must end the journey before the function returns.
        std::string seen;
        screens->ShowScreen(type, [&](ScreenType) {
            for (const auto* curtain : View("Curtains")->Children()) {
                if (auto* one = curtain->GetComponent<TransitionPrefab>(); one && one->IsVisible())
                    seen += curtain->Name();
            }
        });
        Arrive();
        return seen;
    }

    std::shared_ptr<Preferences> preferences;
    std::shared_ptr<ThemeManager> themes = std::make_shared<ThemeManager>();
    std::shared_ptr<Events> events = std::make_shared<Events>();
};

TEST_F(Themes, DressModalsAndCurtainsOnceUnlocked) {
    BeginWinter();
    bool isLocked = true;
    int told = 0;
    themes->OnThemeUnlocked.Add([&] { told++; });
    themes->Setup([&](const std::string&) { return isLocked; });
    EXPECT_EQ(CurtainTo(ScreenType::WorldCityScreen), "Transition_Generic");
    modals->CreateModalView(ModalsType::LevelSuccess).ShowModal();
    Play(1);
    // Searches again at each call, since the header comes and goes. The modal opened above is
    // still open when the theme is unlocked, and the header must appear in it without reopening.
    const auto snow = [&] { return View("Modals/LevelSuccessModal/Panel/Ribbon/WinterHeader"); };
    EXPECT_FALSE(snow());

    isLocked = false;
    themes->SaveLockStatusLocally();
    themes->SaveLockStatusLocally();
    EXPECT_EQ(told, 1);
    // A missing key would give the default of 1, so 0 proves that the unlocked state was stored.
    EXPECT_EQ(preferences->GetInt("ThemeLockStatus_winter_u1", 1), 0);
    EXPECT_TRUE(snow());
    EXPECT_EQ(CurtainTo(ScreenType::PassportScreen), "Winter");

    SetRows<ThemeConfig>({});
    modals->CreateModalView(ModalsType::LevelSuccess).ShowModal();
    Play(1);
    EXPECT_FALSE(snow());
    EXPECT_THAT(errors, testing::IsEmpty());
}

// A theme may name any of these, and its artist expects to see what he drew.
TEST(ThemePlaces, AllStandInAViewOrAreAskedForByCode) {
    std::string all;
    // Both paths are relative, so the test has to run from the directory that holds them; the
    // iterator throws if one is absent.
    for (const char* folder : {"content/views", "src"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.is_regular_file()) all += base::ReadFile(file.path()).value();
        }
    }
    for (const ThemePlacementId place : base::ValuesOf<ThemePlacementId>()) {
        const std::string name = base::ToText(place);
        const bool isInView = all.find("\"_themePlacementId\": \"" + name + '"') != all.npos;
        EXPECT_TRUE(isInView || all.find("ThemePlacementId::" + name) != all.npos) << name;
    }
}

TEST_F(Themes, ThatOfAnEventIsTheOnlyOneOnItsMap) {
    BeginWinter();
    themes->Setup([](const std::string&) { return false; }, events.get());
    const auto header = [&](const std::string& event = {}, bool force = false) {
        return themes->GetThemedObject<Template>(ThemePlacementId::ModalHeader, "", event, force).Name();
    };
    EXPECT_EQ(header(), "themes/WinterHeader");
    EXPECT_EQ(header("other"), "themes/WinterHeader");
    // "rio" has a theme without a header, and its emptiness wins over winter instead of falling
    // back to it. Forcing does the same without naming the event, as does standing on the side map
    // below, while an unknown event such as "other" leaves winter in place.
    EXPECT_EQ(header("rio") + header("", true), "");
    EXPECT_FALSE(themes->GetThemedObject<Template>(ThemePlacementId::ModalHeader, "filter"));
    Go(ScreenType::SideMapScreen);
    EXPECT_EQ(header(), "");
}

TEST_F(Themes, CurtainsKnowWhereThePlayerGoes) {
    SetRows<ScreenConfig>(
        {{.Uid = "EpisodeScreen", .Transition = "EpisodeTransition", .TransitionPrefab = "Meadow,Departures"},
         {.Uid = "SideMapScreen", .Transition = "EventTransition", .TransitionPrefab = "Meadow"},
         {.Uid = "PassportScreen", .Transition = "NoTransition"},
         {.Uid = "WorldCityScreen", .Transition = "CityTransition"}});
    SetRows<LocationConfig>({{.Uid = "paris", .TransitionPrefab = "Clouds"},
                             {.Uid = "airport", .LocationName = "Mossgate"},
                             {.Uid = "new_york", .LocationName = "Neu-Übersee"}});
    EXPECT_EQ(CurtainTo(ScreenType::WorldCityScreen), "Clouds");
    EXPECT_EQ(CurtainTo(ScreenType::PassportScreen), "");
    EXPECT_EQ(CurtainTo(ScreenType::EpisodeScreen), "Meadow");
    // EpisodeScreen lists two curtains, "Meadow,Departures": the first served a player who had
    // visited, the second serves one who has not.
    player->hasVisited = false;
    EXPECT_EQ(CurtainTo(ScreenType::EpisodeScreen), "Departures");
    std::string board;
    for (const auto* label : View("Curtains/Departures")->GetComponentsInChildren<engine::Label>(true))
        board += label->text;
    EXPECT_EQ(board, "MOSSGATENEU-ÜBERSEE") << "as the player knows them";
    EXPECT_EQ(CurtainTo(ScreenType::SideMapScreen), "Event");
    EXPECT_EQ(View("Curtains/Event")->GetComponentInChildren<engine::Label>(true)->text, "Carnival");
    // With no curtain of its own, the event leaves the choice to the screen's row, which names
    // Meadow.
    events->look.curtain.clear();
    EXPECT_EQ(CurtainTo(ScreenType::SideMapScreen), "Meadow");
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(Themes, ThoseOfACityOrAnEventComeSilently) {
    SetRows<ScreenConfig>({{.Uid = "EpisodeScreen", .Transition = "DefaultTransition", .TransitionPrefab = "Meadow"},
                           {.Uid = "SideMapScreen", .Transition = "EventTransition", .TransitionPrefab = "Meadow"},
                           {.Uid = "LevelScreen", .Transition = "CityTransition"}});
    SetRows<LocationConfig>({{.Uid = "paris", .TransitionPrefab = "Clouds"}});
    // Sounds are cleared before each journey, but the order of journeys still matters, because the
    // screen left behind counts too: EpisodeScreen is reached with two sounds from SideMapScreen
    // and with one from LevelScreen.
    const auto heardOnTheWayTo = [this](ScreenType type) {
        sounds.played.clear();
        Go(type);
        return sounds.played;
    };
    using testing::ElementsAre;
    EXPECT_THAT(heardOnTheWayTo(ScreenType::SideMapScreen), ElementsAre("TransitionScreenOut"));
    EXPECT_THAT(heardOnTheWayTo(ScreenType::EpisodeScreen), ElementsAre("TransitionScreenIn", "TransitionScreenOut"));
    EXPECT_THAT(heardOnTheWayTo(ScreenType::LevelScreen), ElementsAre());
    EXPECT_THAT(heardOnTheWayTo(ScreenType::EpisodeScreen), ElementsAre("TransitionScreenOut"));
}

TEST_F(Themes, PalettesRecolourTheFrame) {
    auto& modal = modals->CreateModalView(ModalsType::LevelSuccess);
    while (!modal.IsReady()) Play(0.02);
    auto& view = dynamic_cast<ModalsViewPresenter&>(*modal.GetView());
    const auto& ribbon = *view.Owner().Find("Panel/Ribbon")->GetComponent<engine::Image>();
    // No palette and an empty palette differ: null leaves the ribbon as it is, while one without a
    // sprite for it switches the image off.
    view.ApplyPalette(nullptr);
    EXPECT_EQ(ribbon.sprite.Name(), "ribbon");
    view.ApplyPalette(engine::Asset<PaletteSettings>("palettes/Festival").Get());
    EXPECT_EQ(ribbon.sprite.Name(), "ribbon_festival");
    EXPECT_EQ(ribbon.GetComponentInChildren<engine::Label>()->outlineColor, engine::Color::Parse("plum-line"));
    const PaletteSettings empty;
    view.ApplyPalette(&empty);
    EXPECT_FALSE(ribbon.Enabled());
}

TEST_F(Themes, ABackgroundChangesWhenItsGetterSaysSo) {
    struct Getter : IBackgroundImageGetter {
        void InitializeByContext(IContext&) override {}
        engine::Asset<Template> GetPrefab() override { return engine::Asset<Template>(name); }
        bool ShouldRefreshBg() override { return !name.empty(); }
        std::string name;
    };
    auto& holder = Add<BackgroundImageController>(R"({"children": [{}, {"BackgroundImageController": {}}]})");
    const auto getter = std::make_shared<Getter>();
    holder.BackgroundImageGetter = getter;
    // The name is set before each Refresh. Meadow replaces Clouds, and the empty name makes
    // ShouldRefreshBg false, so the third call keeps Meadow.
    for (const char* name : {"curtains/Clouds", "curtains/Meadow", ""}) getter->name = name, holder.Refresh();
    ASSERT_EQ(holder.Owner().Children().size(), 1);
    EXPECT_EQ(holder.Owner().Children()[0]->Name(), "Meadow");
    const auto* level = holder.Owner().Parent();
    // The second move must not overwrite the remembered parent, or restoring would not lead back
    // to level. The holder began as the second child there and returns as the first.
    holder.MoveUpInHierarchy();
    holder.MoveUpInHierarchy();
    EXPECT_EQ(View("Screens")->Children()[0], &holder.Owner());
    holder.RestoreParentInHierarchy();
    EXPECT_EQ(level->Children()[0], &holder.Owner());
}

}  // namespace
