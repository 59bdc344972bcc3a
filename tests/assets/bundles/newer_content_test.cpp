/*
 * Puts bundles on the server that differ from what the game was shipped with, and checks that the
 * game takes them up, falls back when they are damaged and waits for them when the server is gone.
 * The fixture gives the server a data folder of links to the shipped one, in which new bundles can
 * be laid. Offer writes a bundle and notes its row, Publish sends all noted rows through the
 * running game, and a restart by "from 2" follows before the tests look for the effect. The last
 * test uses a separate server program instead.
 */
#include "assets/bundles/Downloads.h"
#include "backend/transport/Transport.h"
#include "base/File.h"
#include "base/Hash.h"
#include "engine/scene/Template.h"
#include "support/server/ServerProgram.h"

#include <nlohmann/json.hpp>

namespace Zelk {

// The server has bundles that the game's own index knows nothing of.
class NewerContent : public Downloads {
protected:
    // Links all shipped data into a folder of the test's own. The remote folder is the exception:
    // it is a real directory with a link inside, so that Offer can write beside the shipped
    // bundles without touching them.
    NewerContent() {
        const auto data = folder / "data";
        std::filesystem::create_directories(data / "remote");
        for (const auto& entry : std::filesystem::directory_iterator(_shipped)) {
            if (entry.path().filename() != "remote") create_symlink(entry.path(), data / entry.path().filename());
        }
        create_symlink(_shipped / "remote/downloadable", data / "remote/downloadable");
        engine::Folders::SetData(data);
    }
    ~NewerContent() override {
        // The game goes first, while the folder it was started with is still set. The shipped
        // folder is then put back for the tests that follow in this process.
        launcher.reset();
        engine::Folders::SetData(_shipped);
    }

    struct Content {
        std::map<std::string, std::string> files;
        base::Json entries = base::Json::object();
    };
    // Gathers from the index the entries that name this bundle, of whatever kind, with the files
    // they point to. A file shared by several entries is kept once, as the map goes by path.
    Content ShippedContentOf(const std::string& bundle) {
        Content content;
        const base::Json index = base::ReadJson(_shipped / "assets.json");
        for (const auto& [kind, entries] : index.items()) {
            for (const auto& [name, entry] : entries.items()) {
                if (!entry.is_object() || entry.value("bundle", "") != bundle) continue;
                content.entries[kind][name] = entry;
                const std::string file = entry.value("file", "");
                if (!file.empty()) content.files[file] = *base::ReadFile(_shipped / file);
            }
        }
        return content;
    }
    static Content OneView(const std::string& name, const std::string& view) {
        Content content{{{name + ".json", view}}};
        content.entries["view"][name]["file"] = name + ".json";
        return content;
    }

    // Lays it on the server, and notes its row for Publish.
    void Offer(const std::string& name, const Content& content, const std::vector<std::string>& dependencies = {}) {
        // A bundle is one line of JSON with the sizes and hashes of its files, then their bytes in
        // the order of the map, with nothing between them.
        base::Json list = {{"files", base::Json::object()}, {"entries", content.entries}};
        std::string bytes;
        for (const auto& [file, inside] : content.files) {
            list["files"][file] = {{"size", inside.size()}, {"hash", base::Hash(inside)}};
            bytes += inside;
        }
        // Hashing the list is enough to cover the contents, because the list holds the hash of
        // each file. The same value goes into the file name and into the row.
        const std::string hash = base::Hash(list.dump());
        base::WriteFile(folder / "data/remote" / (name + "_" + hash + ".bundle"), list.dump() + "\n" + bytes);
        _rows[name] = {{"Version", 2}, {"Hash", hash}, {"BundleType", "remote"}, {"Dependencies", dependencies}};
    }
    void Publish() { Play("server publish BundleInfoConfig " + _rows.dump()); }

private:
    // Absolute, since a link with a relative target would be resolved from the folder the link is
    // in. It is also read before the constructor's body changes the data folder.
    const std::filesystem::path _shipped = std::filesystem::absolute(engine::Folders::Data());
    base::Json _rows;
};

TEST_F(NewerContent, ANewViewBringsAllThatItsBundleDependsOnEvenInACircle) {
    // The stall uses a template from the awning's bundle, and the awning's bundle names the
    // stall's in return. Loading must follow both without running round for ever.
    Offer("fair/stall", OneView("fair/Stall", R"({"children":[{"name":"Awning","template":"fair/Awning"}]})"),
          {"fair/awning"});
    Offer("fair/awning", OneView("fair/Awning", R"({"children":[{"name":"Stripe"}]})"), {newyork, "fair/stall"});
    Start();
    Publish();
    // The game's index does not have this view, so the server must also say which bundle it is in.
    Play(R"(server publish BundleIndexConfig {"view/fair/Stall":{"Bundlename":"fair/stall","BundleType":"remote"}})");
    Play("from 2");
    ASSERT_FALSE(Manager()->IsBundleLoadedAnywhere("fair/stall"));

    const auto stall = engine::Assets::Load<engine::Template>("fair/Stall");
    ASSERT_TRUE(Succeeds(stall));
    EXPECT_TRUE(Bundles::IsPresent(newyork));
    stall.Get()->Instantiate(&Screens().Owner());
    EXPECT_TRUE(IsShown("Awning/Stripe"));
}

TEST_F(NewerContent, AShippedBundleServesUntilItsNewerVersionIsThereAndWheneverThatIsDamaged) {
    const std::string file = "views/places/airport_scene.json";
    Content places = ShippedContentOf("views/places");
    base::Json view = base::Json::parse(places.files.at(file));
    // An extra child makes the new version recognizable on the screen.
    view["children"].push_back({{"name", "Novelty"}});
    places.files[file] = view.dump();
    Offer("views/places", places);
    Offer("art/airport", ShippedContentOf("art/airport"));  // is on the screen when it comes
    Start();
    Publish();
    Play("from 2");
    EXPECT_TRUE(IsShown("Scene/airport_scene"));
    EXPECT_FALSE(IsShown("Novelty"));
    ASSERT_TRUE(Arrives("views/places") && Arrives("art/airport"));
    Wait(0.3);
    const auto installed = Bundles::FolderOf("views/places") / file;

    Quit();
    // Offline from here on: the novelty must come from the installed version, and once that is
    // damaged it cannot be fetched again, which leaves the shipped bundle.
    Network::IsOnline = false;
    Start();
    EXPECT_TRUE(IsShown("Novelty"));

    Quit();
    base::WriteFile(installed, "{");
    Start();
    EXPECT_TRUE(IsShown("Scene/airport_scene"));
    EXPECT_FALSE(IsShown("Novelty"));
}

TEST_F(Downloads, OverHttpAWaitingSceneComesOnceTheProgramRunsAgain) {
    // Runs when the test is left, also by a failed assertion, so that later tests do not look for
    // a server at this address.
    const base::Hold ownServerAgain([] { Transport::ServerAddress.clear(); });
    std::optional<support::ServerProgram> program(folder / "shared.db");
    // Kept as a copy, because the program is destroyed below and its successor must listen where
    // the game still looks for it.
    const std::string port = program->Port();
    Transport::ServerAddress = program->Address();
    StartFrom(levelInMountains);
    EXPECT_TRUE(IsShown("Scene/mountains_scene"));

    // The server dies under the download, and is still gone when the player gets there.
    Manager()->DownloadBundleInBackground({newyork}, AssetBundleManager::UsualRetries);
    support::AllowError("BC Manager failed");
    program.reset();
    // The game has to notice the loss first. Going on at once would test a start that still
    // believes in the line.
    ASSERT_TRUE(WaitUntil([] { return !Connectivity::Reachable; }));
    Play("from 62");
    EXPECT_TRUE(IsShown("Scene/paris_scene"));

    program.emplace(folder / "shared.db", port);
    // The test asks for nothing anew: the download that was cut off resumes by itself when the
    // server is back.
    ASSERT_TRUE(Arrives(newyork));
    ASSERT_TRUE(Tap("Story"));
    EXPECT_TRUE(WaitUntil([&] { return IsShown("Scene/newyork_scene"); }, 10));
    // The game is closed while the server program still runs, as the locals are gone before the
    // fixture is.
    launcher.reset();
}

}  // namespace Zelk
