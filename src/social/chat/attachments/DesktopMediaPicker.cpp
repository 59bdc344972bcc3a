/*
 * Obtains a file from the desktop's dialog or from a play script, then describes it on a worker so
 * that reading and decoding do not hold up the game. The kind follows from the file's extension
 * alone; a picture gets its turn, and a video its size, turn and cover.
 */
#include "backend/chat/GifCover.h"
#include "base/Clock.h"
#include "base/File.h"
#include "core/context/Services.h"
#include "core/states/Finally.h"
#include "engine/app/PlayScript.h"
#include "engine/film/Film.h"
#include "social/chat/attachments/FileChooser.h"
#include "social/chat/attachments/IMediaPicker.h"
#include "social/chat/attachments/PhotoTurn.h"

namespace Zelk {

namespace {

// The space at the end matters in both lists: it separates them when joined, and KindOfFile looks
// for it as the end of a pattern.
constexpr std::string_view picturePatterns = "*.png *.jpg *.jpeg *.heic *.gif ";
constexpr std::string_view videoPatterns = "*.mp4 *.m4v *.mov *.webm *.mkv *.ogv *.avi ";

std::string InCapitals(std::string text) {
    // toupper is undefined for negative values, which a plain char can have outside ASCII.
    for (char& letter : text) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return text;
}

PickedMedia::Kind KindOfFile(const std::filesystem::path& file) {
    // "photo.Jpg" becomes "*.JPG " and is found in the list, while ".jp" is not, thanks to the
    // space. A name without extension gives "* ", which matches nothing.
    const auto isAmong = [pattern = InCapitals("*" + file.extension().string() + " ")](std::string_view patterns) {
        return InCapitals(std::string(patterns)).find(pattern) != std::string::npos;
    };
    if (isAmong(picturePatterns)) return PickedMedia::Kind::Image;
    return isAmong(videoPatterns) ? PickedMedia::Kind::Video : PickedMedia::Kind::Other;
}

// On a worker. A video that cannot be read here goes without size and cover.
PickedMedia DescribeMedia(const std::filesystem::path& file) {
    PickedMedia media{file, KindOfFile(file)};
    std::error_code error;
    // On an error file_size returns the largest number, so a file that cannot be measured counts
    // as too long. Such files come back with their kind only, unread.
    const bool isTooLong = std::filesystem::file_size(file, error) > ChatActions::UPLOAD_FILE_SIZE_LIMIT;
    if (media.kind == PickedMedia::Kind::Other || isTooLong) return media;
    std::string bytes = base::ReadFile(file).value_or("");
    if (media.kind == PickedMedia::Kind::Image) {
        media.rotation = 90.0f * float(QuarterTurnsOfPhoto(bytes));
        return media;
    }
    try {
        engine::Film film(std::move(bytes));
        const auto first = film.FrameFrom(0);
        // Without a first frame there is neither size nor cover, and the video is returned with
        // its kind alone.
        if (!first) return media;
        return {
            file, media.kind, first->picture.width, first->picture.height, film.Rotation(), AsCover(first->picture)};
    } catch (const base::Error&) {
        return media;
    }
}

}  // namespace

// The desktop's chooser, which needs no permission. In simulated time no dialog opens, and the script's step
// "pick FILE" says what the player will choose next.
class DesktopMediaPicker : public base::Service, public IMediaPicker, public IContextInitializable {
public:
    void InitializeByContext(IContext&) override {
        engine::PlayScript::Add("pick", [self = base::Ref(this)](engine::App&, const std::string& file) {
            // The script's step may outlive this service, hence the check.
            if (self) self->_scripted = file;
        });
    }

    base::Async<PickedMedia> Pick() override {
        // A scripted file serves a single Pick. If none is set in simulated time, the path stays
        // empty and the result has kind Other.
        std::filesystem::path file = std::exchange(_scripted, {});
        if (file.empty() && !base::Clock::IsSimulated()) {
            const std::string patterns = std::string(picturePatterns) + std::string(videoPatterns);
            // Offers each pattern in small letters and in capitals, such as *.png and *.PNG.
            auto choosing = ChooseFile(patterns + InCapitals(patterns));
            // Stopping Pick thereby stops the chooser too, which closes its dialog.
            const Finally closeDialog([&] { choosing.Stop(); });
            file = co_await choosing;
        }
        auto describing = base::Work([file] { return DescribeMedia(file); });
        co_return co_await describing;
    }

private:
    std::filesystem::path _scripted;
};
SERVICE(DesktopMediaPicker, IMediaPicker).After("BrainCloudChatManager");

}  // namespace Zelk
