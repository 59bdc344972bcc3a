/*
 * Finds Video4Linux cameras under /dev and reads their frames as RGB through libv4l2. Listing
 * opens a candidate briefly with plain system calls, while opening keeps a VideoDevice for as long
 * as the caller holds it. Ask must come before Read, since it settles the size and allocates the
 * frame that Read fills.
 */
#include "services/camera/VideoDevices.h"

#include "base/SharedLibrary.h"

#include <fcntl.h>
#include <libv4l2.h>
#include <linux/videodev2.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <algorithm>

namespace Zelk {

namespace {

// It turns whatever a camera delivers into plain RGB, and lets any camera be read like a file.
const base::SharedLibrary& VideoLibrary() {
    static const base::SharedLibrary library("libv4l2.so.0");
    return library;
}

// A camera has further files beside its own, for its measurements.
bool CapturesVideo(const std::filesystem::path& file) {
    const int descriptor = open(file.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC);
    if (descriptor < 0) return false;
    v4l2_capability capability{};
    const bool answers = ioctl(descriptor, VIDIOC_QUERYCAP, &capability) == 0;
    close(descriptor);
    // device_caps describes this one file, whereas the capabilities field covers the whole device
    // and would let the measurement files through.
    return answers && (capability.device_caps & V4L2_CAP_VIDEO_CAPTURE);
}

class VideoDevice : public ICamera {
public:
    explicit VideoDevice(const std::string& file)
        : _descriptor(FUNCTION_OF(VideoLibrary(), v4l2_open)(file.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC)) {
        // A constructor that throws runs no destructor, so _close is not called with a negative
        // descriptor.
        if (_descriptor < 0) throw base::Unavailable("the camera " + file + " cannot be opened");
    }
    ~VideoDevice() override { _close(_descriptor); }

    // The camera chooses the nearest size and rate that it has.
    void Ask(int width, int height) {
        const auto control = FUNCTION_OF(VideoLibrary(), v4l2_ioctl);
        v4l2_format format{.type = V4L2_BUF_TYPE_VIDEO_CAPTURE};
        format.fmt.pix.width = unsigned(width);
        format.fmt.pix.height = unsigned(height);
        format.fmt.pix.pixelformat = V4L2_PIX_FMT_RGB24;
        // The driver writes back what it has chosen, so success alone does not prove RGB, and the
        // size must be taken from the structure, not from the arguments.
        if (control(_descriptor, VIDIOC_S_FMT, &format) != 0 || format.fmt.pix.pixelformat != V4L2_PIX_FMT_RGB24) {
            throw base::Unavailable("the camera is in use, or delivers no pictures");
        }
        _width = format.fmt.pix.width;
        _height = format.fmt.pix.height;
        // Rows may be padded, so the stride can exceed the pixels. Without padding, 640 by 480
        // gives a stride of 1920 and a frame of 921600 bytes.
        _stride = std::max<size_t>(format.fmt.pix.bytesperline, _width * 3);
        _frame.resize(_stride * _height);

        v4l2_streamparm stream{.type = V4L2_BUF_TYPE_VIDEO_CAPTURE};
        stream.parm.capture.timeperframe = {1, 30};
        // The rate, 1/30 s a frame, is just a wish: a refusal is ignored.
        control(_descriptor, VIDIOC_S_PARM, &stream);
    }

    bool Read(engine::Bitmap& picture) override {
        // The descriptor does not block, so the read fails while no frame is ready. This and a
        // partial frame leave the caller's picture untouched.
        if (_read(_descriptor, _frame.data(), _frame.size()) != ssize_t(_frame.size())) return false;
        picture = engine::Bitmap(int(_width), int(_height));
        uint8_t* to = picture.pixels.data();
        // The frame starts with its top row and a bitmap with its lowest, so the rows are copied
        // from last to first.
        for (size_t y = _height; y-- > 0;) {
            const uint8_t* from = _frame.data() + y * _stride;
            for (size_t x = 0; x < _width; x++, from += 3) {
                to = std::copy_n(from, 3, to);
                *to++ = 255;
            }
        }
        return true;
    }

private:
    decltype(&v4l2_read) _read = FUNCTION_OF(VideoLibrary(), v4l2_read);
    decltype(&v4l2_close) _close = FUNCTION_OF(VideoLibrary(), v4l2_close);
    int _descriptor;
    size_t _width = 0, _height = 0, _stride = 0;
    std::vector<uint8_t> _frame;
};

}  // namespace

// A computer's cameras do not say where they look; nearly all of them look at whoever sits there.
std::vector<CameraDevice> ListVideoDevices() {
    std::vector<CameraDevice> devices;
    std::error_code unreadable;
    for (const auto& entry : std::filesystem::directory_iterator("/dev", unreadable)) {
        if (entry.path().filename().string().starts_with("video") && CapturesVideo(entry)) {
            devices.push_back({entry.path().string()});
        }
    }
    // A directory is listed in no particular order. Names sort as text, so video10 comes before
    // video2.
    std::ranges::sort(devices, {}, &CameraDevice::name);
    return devices;
}

std::unique_ptr<ICamera> OpenVideoDevice(const std::string& file, int width, int height) {
    auto camera = std::make_unique<VideoDevice>(file);
    // If this throws, the unique_ptr destroys the camera, which closes its descriptor.
    camera->Ask(width, height);
    return camera;
}

}  // namespace Zelk
