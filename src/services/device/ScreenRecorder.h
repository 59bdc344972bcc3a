#pragma once

#include "core/context/IContext.h"
#include "core/device/Preferences.h"

namespace Zelk {

// Who is playing, as far as the sample of recorded sessions asks.
struct RecordingCandidate {
    int64_t userId = 0;  // the publisher's numeric one
    int memoryMb = 0;
    int64_t sessionNumber = 0;
    bool hasDeviceId = false;
};

// Decides whether this session belongs to the sample that would be recorded: at the launch by what earlier runs have
// stored, again after the login and after each passed level. No recording service is bound, so nothing is recorded.
class ScreenRecorder : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Stores the table's settings for the next launch, and follows the levels from here on.
    void ConfigsReady();

    static bool Qualifies(const Preferences& settings, const RecordingCandidate& candidate);

private:
    void StoreHighestPassedLevel();
    void SetRecordingMode();

    base::Ref<IContext> _context;
    base::Ref<Preferences> _preferences;
    bool _isSampled = false;
};

}  // namespace Zelk
