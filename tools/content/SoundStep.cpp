#include "base/Json.h"
#include "content/Step.h"
#include "content/sound/RenderSound.h"

#include <nlohmann/json.hpp>

namespace content {

// Recipes of notes and effects, rendered to audio files. Music is a sound like any other, in a folder of its own.
class SoundStep : public Step {
public:
    std::string Name() const override { return "sound"; }

    std::vector<Task> Plan(const Folders& folders) const override {
        std::vector<Task> tasks;
        for (const char* folder : {"sounds", "music"}) {
            for (const auto& file : FilesBelow(folders.content / folder, ".json")) {
                if (file.parent_path().filename() == "instruments") continue;
                const auto render = [=](Output& output) { Render(file, folder, output); };
                tasks.push_back({file.string(), Inputs(file), {}, {}, "", render, folder == std::string("music")});
            }
        }
        return tasks;
    }

private:
    static std::vector<std::filesystem::path> Inputs(const std::filesystem::path& recipe) {
        try {
            return SoundInputs(recipe);
        } catch (const std::exception&) {
            return {recipe};  // the task itself will tell what is wrong
        }
    }

    static void Render(const std::filesystem::path& recipe, const std::string& folder, Output& output) {
        const std::string name = recipe.stem().string(), file = folder + "/" + name + ".ogg";
        std::filesystem::create_directories(output.PathOf(folder));
        // The game may have the old file open through a link.
        std::filesystem::remove(output.PathOf(file));
        RenderSound(recipe, output.PathOf(file));
        output.PublishWritten(file);
        base::Json entry = {{"file", file}};
        if (base::ReadJson(recipe).value("loop", false)) entry["loop"] = true;
        output.Add("sound", name, entry.dump(), recipe);
    }
};

static const Register<SoundStep> sound;

}  // namespace content
