/*
 * Uploads chat files, with a cover image where there is one, and gives back their addresses.
 * Files, videos and GIFs all end in UploadWithCover: a plain file goes without a cover, a video
 * with the one its caller passes, a GIF with one made from its first frame. The list is empty when
 * nothing could be read or the backend reported an error.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/chat/BrainCloudChatManager.h"
#include "backend/chat/GifCover.h"
#include "base/File.h"
#include "core/log/BDebug.h"
#include "core/time/TimeText.h"
#include "protocol/backend/Files.h"

namespace Zelk {

using UploadAddresses = BrainCloudChatManager::Addresses;

base::Async<UploadAddresses> BrainCloudChatManager::UploadFileToChat(std::filesystem::path file) {
    return UploadWithCover(std::move(file), {});
}

base::Async<UploadAddresses> BrainCloudChatManager::UploadVideoToChat(std::filesystem::path file,
                                                                      std::string coverJpeg) {
    return UploadWithCover(std::move(file), std::move(coverJpeg));
}

base::Async<UploadAddresses> BrainCloudChatManager::UploadGifToChat(std::filesystem::path file) {
    auto decoding = base::Work([file] { return FirstFrameAsJpeg(base::ReadFile(file).value_or("")); });
    std::string cover = co_await decoding;
    // A GIF that cannot be read or decoded is not uploaded at all, not even without a cover.
    if (cover.empty()) co_return UploadAddresses();
    auto uploading = UploadWithCover(file, std::move(cover));
    co_return co_await uploading;
}

base::Async<UploadAddresses> BrainCloudChatManager::UploadWithCover(std::filesystem::path file, std::string coverJpeg) {
    auto reading = base::Work([file] { return base::ReadFile(file).value_or(""); });
    std::string bytes = co_await reading;
    if (bytes.empty() || !_backend) co_return UploadAddresses();

    std::vector<std::pair<std::string, std::string>> parts;  // name and bytes
    const std::string name = file.filename().string();
    // The cover must stay ahead of the file, since the addresses come back in this order.
    if (!coverJpeg.empty()) parts.emplace_back(fmt::format("{}_cover_{}", ServerSeconds(), name), std::move(coverJpeg));
    parts.emplace_back(fmt::format("{}_{}", ServerSeconds(), name), std::move(bytes));

    UploadAddresses addresses;
    try {
        for (auto& part : parts) {
            auto uploading = _backend->UploadFileFromMemory("chat", part.first, std::move(part.second));
            const BCFileUploadedResponse uploaded = co_await uploading;
            addresses.push_back(uploaded.fileDetails.downloadUrl);
        }
    } catch (const BackendError& error) {
        // Of two parts with no address yet, 0 + 1 is less than 2, so the cover failed; with one
        // address, or a single part, it was the file.
        const char* what = addresses.size() + 1 < parts.size() ? "cover" : "file";
        BDebug::Log(LogCat::General, "Upload {} failed. error={} code={}", what, error.what(), error.ReasonCode);
        // A cover's address left alone would pass for the file's.
        addresses.clear();
    }
    co_return addresses;
}

}  // namespace Zelk
