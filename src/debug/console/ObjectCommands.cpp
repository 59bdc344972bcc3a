/*
 * Both commands share SwitchObjects and differ only in the state they ask for. It checks the
 * argument, collects the matching objects of the current scene and then switches the first or all
 * of them. Each outcome, failures included, is returned as the text to show.
 */
#include "debug/console/InputConsole.h"
#include "engine/scene/Scene.h"

#include <algorithm>

// "actgo NAME [first|all]" and "deactgo NAME [first|all]" switch the objects of that name on and off.

namespace Zelk {

namespace {

std::string SwitchObjects(const std::string& command, const std::string& argument, bool on) {
    constexpr int wordsCountAllowed = 2;
    if (argument.empty()) return command + " got null or empty argument";
    // Two words have one blank between them, so a second blank means too many. An object whose
    // name holds a blank therefore cannot be named here.
    if (std::ranges::count(argument, ' ') >= wordsCountAllowed) {
        return fmt::format("{} got wrong argument {}, more than {} words", command, argument, wordsCountAllowed);
    }
    const size_t blank = argument.find(' ');
    const std::string name = argument.substr(0, blank),
                      mode = blank == argument.npos ? "all" : argument.substr(blank + 1);
    if (mode != "first" && mode != "all") {
        return fmt::format("{} got wrong argument {}, mode {} is not supported", command, argument, mode);
    }

    // All are found first, since an object that is switched may make or destroy others.
    std::vector<base::Ref<engine::SceneObject>> found;
    engine::Scene::Current().Visit([&](engine::SceneObject& object) {
        // Objects already in the wanted state are left out, so "first" means the first that would
        // change, and a name whose objects are all switched already ends in the failure below.
        if (object.Name() == name && object.Active() != on) found.push_back(&object);
    });
    if (found.empty()) return "Failure! No " + name + " found in hierarchy";
    if (mode == "first") {
        // Read before the switch, which may destroy the object.
        const std::string path = found.front()->Path();
        found.front()->SetActive(on);
        return fmt::format("Success! {} {}. Path {}", name, on ? "set active" : "turned off", path);
    }
    for (const auto& object : found) {
        // The reference is empty if switching an earlier object has destroyed this one.
        if (object) object->SetActive(on);
    }
    return fmt::format("Success! All {} set {}", name, on ? "active" : "inactive");
}

// Handlers take just the argument, so these two supply the command's name and the state.
std::string ActivateObjects(const std::string& argument) { return SwitchObjects("actgo", argument, true); }
std::string DeactivateObjects(const std::string& argument) { return SwitchObjects("deactgo", argument, false); }

}  // namespace

CONSOLE_COMMAND("actgo", "[first|all] : activate gameobject", ActivateObjects);
CONSOLE_COMMAND("deactgo", "[first|all] : deactivate gameobject", DeactivateObjects);

}  // namespace Zelk
