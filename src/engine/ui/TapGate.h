#pragma once

namespace engine {

// For what answers taps itself, and only at times: it says whether it would now. Scripts wait for that.
struct TapGate {
    virtual ~TapGate() = default;
    virtual bool TakesTaps() const = 0;
};

}  // namespace engine
