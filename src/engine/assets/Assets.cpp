#include "engine/assets/Assets.h"

#include "engine/Math.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Kinds.h"
#include "engine/assets/LatePictures.h"
#include "engine/assets/ReadView.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

#include <malloc.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <deque>
#include <latch>
#include <unordered_set>

namespace engine {

using base::Async;
using base::Json;

namespace {

struct Index {
    std::filesystem::path folder;
    Json json;
    std::unordered_map<std::string, std::unordered_map<std::string, const Json*>> entries;  // by kind and name
    std::unordered_map<std::string, Json> shared;  // settings files whose entries are assets
    Json atlases;                                  // by name: their sprites
    std::deque<Json> put;                          // entries that came later
    // Views whose pictures have all been loaded since anything was last given back.
    std::unordered_set<std::string> whole;
    std::unordered_set<std::string> newPages;  // since unused ones were last given back
    // What the models of loaded templates name. They hardly ever change, so each is counted once.
    std::unordered_map<const void*, store::SpriteCounts> inTemplates;

    void ListShipped() {
        entries.clear();
        for (const auto& [kind, ofKind] : json.items()) {
            if (!ofKind.is_object()) continue;
            auto& byName = entries[kind];
            byName.reserve(ofKind.size());
            for (const auto& [name, entry] : ofKind.items()) byName[name] = &entry;
        }
        for (const auto& [name, atlas] : atlases.items()) entries["atlas"][name] = &atlas;
    }
};
std::shared_ptr<Index> index;

auto& RegisteredKinds() {
    static std::vector<AssetKind& (*)()> kinds;
    return kinds;
}

// Registered ones are made when they are first needed; the kinds of records join when they are first used.
std::vector<AssetKind*>& AllKinds() {
    static std::vector<AssetKind*> kinds;
    for (auto* registered : std::exchange(RegisteredKinds(), {})) kinds.push_back(&registered());
    return kinds;
}

template <class Map, class Key>
auto* FindIn(Map& map, const Key& key) {
    auto found = map.find(std::string(key));
    return found == map.end() ? nullptr : &found->second;
}

void AddToAtlas(Json& atlas, const std::string& name, const Json& sprite) {
    atlas["sprites"].push_back(name);
    atlas["needs"].push_back("sprite/" + name);
    atlas["bundle"] = sprite.value("bundle", "");
}

// Nobody waits for a newer version of what came with the game.
bool MustBeFetched(const std::string& bundle) {
    if (Bundles::IsShipped(bundle)) return false;
    return std::ranges::any_of(Bundles::Lacking(bundle),
                               [](auto& lacking) { return !Bundles::IsShipped(lacking.name); });
}

}  // namespace

const std::vector<AssetKind*>& store::Kinds() { return AllKinds(); }

std::vector<std::string> store::Names(const std::string& kind) {
    std::vector<std::string> names;
    if (!index) return names;
    for (const auto& [name, entry] : index->entries[kind]) names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

void store::Put(const std::string& kind, const std::string& name, Json entry) {
    const bool isNew = !Assets::Details(kind, name);
    const Json& kept = index->put.emplace_back(std::move(entry));
    index->entries[kind][name] = &kept;
    if (!isNew || kind != "sprite" || !kept.contains("atlas")) return;
    const std::string atlasName = kept["atlas"];
    const Json* known = Assets::Details("atlas", atlasName);
    Json atlas = known ? *known : Json::object();
    AddToAtlas(atlas, name, kept);
    Put("atlas", atlasName, std::move(atlas));
}

void store::TakeBackAllPut() {
    if (!index->put.empty()) index->ListShipped();
}

const std::filesystem::path& store::DataFolder() { return index->folder; }

std::filesystem::path store::FileOf(const Json& details) {
    const std::string file = details.at("file"), name = details.value("bundle", "");
    if (Bundles::IsShipped(name)) return index->folder / file;
    if (!Bundles::IsPresent(name))
        throw base::Unavailable(file + " is in the bundle '" + name + "', which is not here");
    return Bundles::FolderOf(name) / file;
}

void store::Forget(AssetSlot& slot) {
    slot.state = AssetSlot::State::Named;
    slot.value = nullptr;
    index->whole.clear();
}

bool RegisterAssetKind(AssetKind& (*kind)()) {
    RegisteredKinds().push_back(kind);
    return true;
}

void Assets::Open(const std::filesystem::path& data) {
#ifdef __GLIBC__
    // Decoded pictures are large and short-lived. Left to itself, the allocator soon keeps such blocks for good.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
#endif
    auto opened = std::make_shared<Index>();
    opened->folder = data;
    if (!std::filesystem::exists(data / "assets.json")) {
        throw base::NotFound("there is no compiled content in " + data.string() + ": ./play makes it");
    }
    opened->json = base::ReadJson(data / "assets.json");
    if (opened->json.value("version", 0) != 1) {
        throw base::BadData((data / "assets.json").string() + " was made by another version: run tools/content again");
    }
    opened->ListShipped();
    for (const auto& [name, sprite] : opened->entries["sprite"]) {
        const std::string page = sprite->value("page", "");
        AddToAtlas(opened->atlases[sprite->value("atlas", page.substr(0, page.rfind('-')))], name, *sprite);
    }
    for (const auto& [name, atlas] : opened->atlases.items()) opened->entries["atlas"][name] = &atlas;
    Close();
    index = std::move(opened);
    // So that views and texts can say "leaf-dark".
    if (Details("settings", "palette")) {
        const Json palette = base::ReadJson(data / "settings/palette.json");
        for (const auto& [name, color] : palette.items()) {
            if (auto read = Color::Parse(color.get<std::string>())) Color::AddName(name, *read);
        }
    }
}

bool Assets::IsOpen() { return index != nullptr; }

void Assets::Close() {
    index.reset();
    store::readsRemoteInPlace = false;
    // Loads that wait for each other would keep each other for good.
    for (AssetKind* kind : AllKinds()) {
        for (auto& [name, loading] : std::exchange(kind->_loading, {})) loading.Stop();
    }
    for (AssetKind* kind : AllKinds()) kind->_slots.clear();
}

const Json* Assets::Find(const AssetKind& kind, std::string_view name) {
    if (!index) return nullptr;
    if (!kind.within.empty()) {
        auto [file, isNew] = index->shared.try_emplace(kind.within);
        if (isNew) {
            if (auto* settings = FindIn(index->entries["settings"], kind.within)) {
                base::Guard([&] { file->second = base::ReadJson(index->folder / (*settings)->value("file", "")); });
            }
        }
        auto found = file->second.find(std::string(name));
        return found == file->second.end() ? nullptr : &*found;
    }
    return Details(kind.name, name);
}

const Json* Assets::Details(const std::string& kind, std::string_view name) {
    auto* entry = index ? FindIn(index->entries[kind], name) : nullptr;
    return entry ? *entry : nullptr;
}

AssetEntry Assets::EntryOf(const AssetKind& kind, const std::string& name, const Json& details) {
    bool hasFile = kind.within.empty() && details.contains("file");
    return {name, hasFile ? store::FileOf(details) : std::filesystem::path(), details};
}

std::vector<std::string> Assets::Names(const AssetKind& kind) { return store::Names(kind.name); }

std::shared_ptr<AssetSlot> FindAsset(AssetKind& kind, std::string_view name) {
    if (kind._slots.empty() && std::ranges::count(AllKinds(), &kind) == 0) AllKinds().push_back(&kind);
    if (store::onNamed) store::onNamed(kind, name, Assets::Find(kind, name));
    auto& slot = kind._slots[std::string(name)];
    if (!slot) {
        slot = std::make_shared<AssetSlot>();
        slot->name = name;
        slot->kind = &kind;
    }
    return slot;
}

// While it is made it counts as missing: what it needs may need it in turn.
void AssetSlot::Finish(const std::function<std::shared_ptr<void>()>& finish) {
    state = State::Missing;
    try {
        value = finish();
    } catch (...) {
        state = State::Named;
        throw;
    }
    state = State::Loaded;
    if (kind == &AssetKindOf<Texture>() && index) index->newPages.insert(name);
}

static void GiveUp(AssetSlot& slot, const std::exception& error) {
    base::LogError("{}", error.what());
    slot.state = AssetSlot::State::Missing;
    if (slot.kind->placeholder) base::Guard([&] { slot.value = slot.kind->placeholder(slot.name); });
}

void AssetSlot::Load() {
    try {
        const Json* details = Assets::Find(*kind, name);
        if (!details) throw base::NotFound("there is no " + kind->name + " '" + name + "'");
        Finish(kind->load(Assets::EntryOf(*kind, name, *details)));
    } catch (const std::exception& error) {
        GiveUp(*this, error);
    }
}

// What an asset needs, however indirectly, that needs nothing itself: pages, fonts, sounds. The rest is made of these
// and costs little. Views that need each other are gone through once.
std::vector<Assets::Need> Assets::FindLeaves(AssetKind& top, const std::string& name) {
    std::vector<Need> seen{{&top, name}}, leaves;
    for (size_t i = 0; i < seen.size(); i++) {
        const Need now = seen[i];
        const Json* details = Find(*now.kind, now.name);
        if (!details) continue;
        std::vector<std::string> needs = details->value("needs", std::vector<std::string>());
        if (details->contains("page")) needs.push_back("page/" + details->at("page").get<std::string>());
        if (needs.empty() && i > 0) leaves.push_back(now);
        for (const auto& need : needs) {
            size_t slash = need.find('/');
            for (AssetKind* kind : AllKinds()) {
                Need next{kind, need.substr(slash + 1)};
                if (next.kind->name != need.substr(0, slash)) continue;
                if (std::find(seen.begin(), seen.end(), next) == seen.end()) seen.push_back(next);
            }
        }
    }
    return leaves;
}

// A view is of use without one of its pictures or sounds, so a broken file is told once and keeps nobody from playing.
static Async<> OrPlaceholder(Async<> loading, std::shared_ptr<AssetSlot> slot) {
    try {
        co_await loading;
    } catch (const base::BadData& error) {
        if (slot->state == AssetSlot::State::Named) GiveUp(*slot, error);
    } catch (const base::NotFound& error) {
        if (slot->state == AssetSlot::State::Named) GiveUp(*slot, error);
    }
}

Async<> Assets::LoadSlot(AssetKind& kind, std::string name) {
    auto slot = FindAsset(kind, name);
    const bool isView = &kind == &AssetKindOf<Template>();
    if (slot->state == AssetSlot::State::Loaded && (!isView || index->whole.contains(name))) co_return;
    Async<> shared;
    // One that is done was stopped by a restart.
    if (auto* loading = FindIn(kind._loading, name); loading && !loading->IsDone()) {
        shared = *loading;
    } else {
        shared = LoadNew(kind, name);
        if (!shared.IsDone()) kind._loading[name] = shared;
    }
    co_await shared;
}

Async<> Assets::LoadNew(AssetKind& kind, std::string name) {
    struct Done {
        AssetKind& kind;
        const std::string& name;
        std::shared_ptr<Index> session;
        ~Done() {
            if (session == index) kind._loading.erase(name);
        }
    } done{kind, name, index};
    auto session = index;  // stays as long as somebody reads in it, whatever is opened or closed meanwhile
    const auto isLoaded = [&] { return FindAsset(kind, name)->state == AssetSlot::State::Loaded; };
    if (const std::string bundle = Bundles::Of(kind.name, name);
        !isLoaded() && Bundles::Fetch && MustBeFetched(bundle)) {
        Async<> fetching = Bundles::Fetch(bundle);
        co_await fetching;
        if (session != index) throw base::Cancelled();
    }
    std::vector<Async<>> parts;
    for (const Need& leaf : FindLeaves(kind, name)) {
        const auto part = FindAsset(*leaf.kind, leaf.name);
        if (&kind != &AssetKindOf<Template>()) {
            parts.push_back(LoadSlot(*leaf.kind, leaf.name));
        } else if (part->state == AssetSlot::State::Named) {
            parts.push_back(OrPlaceholder(LoadSlot(*leaf.kind, leaf.name), part));
        }
    }
    Async<> needs = base::All(parts);
    co_await needs;
    if (session != index) throw base::Cancelled();
    if (&kind == &AssetKindOf<Template>()) index->whole.insert(name);
    if (isLoaded()) co_return;  // a view whose pictures had gone

    const Json* details = Find(kind, name);
    if (!details) throw base::NotFound("there is no " + kind.name + " '" + name + "' any more");
    auto entry = std::make_shared<AssetEntry>(EntryOf(kind, name, *details));
    auto* load = &kind.load;
    // Begun in a statement of its own: GCC 12 destroys what a lambda holds twice when it stands in the awaiting one.
    Async<AssetKind::Finish> decoding = base::Work([load, entry, session]() -> AssetKind::Finish {
        try {
            return (*load)(*entry);
        } catch (...) {  // a failure that nobody waits for any more is none
            return [error = std::current_exception()]() -> std::shared_ptr<void> { std::rethrow_exception(error); };
        }
    });
    AssetKind::Finish finish = co_await decoding;
    if (session != index) throw base::Cancelled();
    auto slot = FindAsset(kind, name);
    if (slot->state != AssetSlot::State::Loaded) slot->Finish(finish);  // unless somebody could not wait
}

Async<Asset<Template>> ReadView(std::string name) {
    AssetKind& kind = AssetKindOf<Template>();
    const auto session = index;
    const Json* details = Assets::Details(kind.name, name);
    if (!details) co_return Asset<Template>();
    if (const std::string bundle = Bundles::Of(kind.name, name); Bundles::Fetch && MustBeFetched(bundle)) {
        Async<> fetching = Bundles::Fetch(bundle);
        co_await fetching;
        if (session != index) throw base::Cancelled();
    }
    const auto slot = FindAsset(kind, name);
    if (slot->state != AssetSlot::State::Named) co_return Asset<Template>(slot);
    auto entry = std::make_shared<AssetEntry>(AssetEntry{name, store::FileOf(*details), *details});
    auto* load = &kind.load;
    Async<AssetKind::Finish> reading = base::Work([load, entry, session] { return (*load)(*entry); });
    AssetKind::Finish finish = co_await reading;
    if (session != index) throw base::Cancelled();
    if (slot->state == AssetSlot::State::Named) slot->Finish(finish);
    co_return Asset<Template>(slot);
}

void Assets::LoadNeeds(AssetKind& top, const std::string& name) {
    struct Part {
        std::shared_ptr<AssetSlot> slot;
        AssetEntry entry;
        AssetKind::Finish finish;
    };
    std::vector<Part> parts;
    for (const Need& leaf : FindLeaves(top, name)) {
        auto slot = FindAsset(*leaf.kind, leaf.name);
        if (slot->state != AssetSlot::State::Named) continue;
        const Json& details = *Find(*leaf.kind, leaf.name);
        if (!Bundles::IsPresent(details.value("bundle", ""))) continue;
        parts.push_back({slot, EntryOf(*leaf.kind, leaf.name, details), {}});
    }
    std::latch left(ptrdiff_t(parts.size()));
    for (Part& part : parts) {
        base::RunOnWorker([&part, &left] {
            // What fails here is tried again, and told, when it is used.
            try {
                part.finish = part.slot->kind->load(part.entry);
            } catch (const std::exception&) {
            }
            left.count_down();
        });
    }
    left.wait();
    for (Part& part : parts) {
        if (!part.finish || part.slot->state != AssetSlot::State::Named) continue;
        base::Guard([&] { part.slot->Finish(part.finish); });
    }
}

// Pages that nobody has drawn since the last time, although they were there all the while. In the running game they may
// go whoever names them, for tables and motions name many a picture that is seldom seen, and it comes back by itself.
static std::unordered_set<const void*>
FindRestingPages(const std::unordered_map<std::string, std::shared_ptr<AssetSlot>>& pages) {
    const std::unordered_set<unsigned> drawn = TakeDrawn();
    const std::unordered_set<std::string> areNew = std::exchange(index->newPages, {});
    std::unordered_set<const void*> resting;
    if (!LatePictures::AreAllowed) return resting;
    for (const auto& [name, slot] : pages) {
        const auto* page = static_cast<const Texture*>(slot->value.get());
        if (page && !drawn.contains(page->Id()) && !areNew.contains(name)) resting.insert(page);
    }
    return resting;
}

// Templates stay: they are small, and pools and fields refer to their models without a handle. What they name may go.
void Assets::FreeUnused() {
    if (!index) return;
    const auto resting = FindRestingPages(AssetKindOf<Texture>()._slots);
    // A sprite is made when it is first drawn. Until then nobody else holds its page.
    std::vector<AssetKind::Value> stillToBeDrawn;
    // Handles that only name a sprite, so that it may go: in models, and in windows that are hidden.
    store::SpriteCounts onlyNamed;
    const auto add = [&](const store::SpriteCounts& counts) {
        for (const auto& [name, count] : counts) onlyNamed[name] += count;
    };
    for (const auto& [name, slot] : AssetKindOf<Template>()._slots) {
        if (slot->state != AssetSlot::State::Loaded) continue;
        const auto [counts, isNew] = index->inTemplates.try_emplace(slot->value.get());
        if (isNew) counts->second = store::CountSprites(static_cast<const Template*>(slot->value.get())->Model());
        add(counts->second);
    }
    std::erase_if(store::windows, [](const store::Window& window) { return !window.view; });
    for (store::Window& window : store::windows) {
        if (window.view->IsActive()) {
            window.lost.reset();
            continue;
        }
        window.lost = store::CountSprites(*window.view);
        add(*window.lost);
    }
    for (const auto& [name, slot] : AssetKindOf<Sprite>()._slots) {
        const auto named = onlyNamed.find(name);
        const auto* sprite = static_cast<const Sprite*>(slot->value.get());
        const bool isResting = sprite && resting.contains(sprite->texture.get());
        const bool isHeld = !isResting && slot.use_count() > 1 + (named == onlyNamed.end() ? 0 : named->second);
        if (!isHeld && slot->state == AssetSlot::State::Loaded && slot->value.use_count() == 1) store::Forget(*slot);
        if (!isHeld || slot->state != AssetSlot::State::Named) continue;
        if (const Json* details = Details("sprite", name)) {
            const auto page = FindAsset(AssetKindOf<Texture>(), details->at("page").get<std::string>())->value;
            if (!resting.contains(page.get())) stillToBeDrawn.push_back(page);
        }
    }
    index->whole.clear();
    // Again and again: what one held is free only after it.
    for (size_t freed = 1; freed > 0;) {
        freed = 0;
        for (AssetKind* kind : AllKinds()) {
            if (kind == &AssetKindOf<Template>()) continue;
            freed += std::erase_if(kind->_slots, [](const auto& held) {
                return held.second.use_count() == 1 && held.second->value.use_count() <= 1;
            });
        }
    }
}

AssetKind MakeRecordKind(const base::Type& type, AssetKind::Value (*make)()) {
    AssetKind kind;
    kind.name = "settings";
    kind.placeholder = [make](const std::string&) { return make(); };
    // Read on the main thread, since a record may name other assets.
    kind.load = [&type, make](const AssetEntry& entry) -> AssetKind::Finish {
        // An entry of a shared file is there already.
        Json read = entry.file.empty() ? entry.details : base::ReadJson(entry.file);
        return [&type, make, json = std::move(read), file = entry.file.empty() ? entry.name : entry.file.string()] {
            auto value = make();
            base::JsonReader reader;
            reader.Read(json, type, value.get());
            for (const auto& error : reader.Errors()) base::LogError("{}: {}", file, error);
            return value;
        };
    };
    return kind;
}

}  // namespace engine
