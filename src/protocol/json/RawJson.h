#pragma once

#include "base/Type.h"

namespace Zelk {

// Any JSON value inside a record, kept as its text until somebody knows what it is. Empty stands for null.
struct RawJson {
    std::string text;

    bool operator==(const RawJson&) const = default;
};

}  // namespace Zelk

template <>
struct base::ValueText<Zelk::RawJson> {
    static bool Read(std::string_view text, Zelk::RawJson& json) {
        json.text = text;
        return true;
    }
    static std::string Write(const Zelk::RawJson& json) { return json.text; }
};
