#pragma once

#include "base/Async.h"
#include "base/Describe.h"
#include "core/context/IContext.h"
#include "protocol/http/Http.h"

namespace Zelk {

// Which game this is to the face service: content/settings/FaceService.json.
struct FaceServiceSettings {
    DESCRIBED;
    std::string appId, appKey;

    static FaceServiceSettings Read();
};

// The stand-in for the face service. It runs in the game, so a photo is never sent or stored. It knows no faces: it
// compares the colours of the photo with those of each portrait, and so answers the same for the same photo.
class FaceService : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    base::Async<HttpReply> Post(HttpRequest request);  // the status is 0 while the device is offline

private:
    base::Ref<IContext> _context;
};

}  // namespace Zelk
