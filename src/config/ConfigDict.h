#pragma once

#include "base/OrderedMap.h"

#include <memory>
#include <string>
#include <string_view>

namespace Zelk {

// The rows of one table by their Uid, in the order of its file.
//
//     for (const auto& [uid, booster] : config.Get<BoosterConfig>()) …
//
// Rows never change: whatever arrives later makes another ConfigDict, and who holds this one keeps what it read. It is
// as cheap to copy as a pointer, and any thread may read it.
template <class T>
class ConfigDict {
public:
    using Rows = base::OrderedMap<std::string, std::shared_ptr<const T>>;

    ConfigDict() = default;
    explicit ConfigDict(std::shared_ptr<const Rows> rows) {
        if (rows) _rows = std::move(rows);
    }

    auto begin() const { return _rows->begin(); }
    auto end() const { return _rows->end(); }
    size_t size() const { return _rows->size(); }
    bool empty() const { return _rows->empty(); }

    // Null if there is no such row.
    std::shared_ptr<const T> Get(std::string_view uid) const {
        const auto* row = _rows->Find(uid);
        return row ? *row : nullptr;
    }

private:
    static const std::shared_ptr<const Rows>& None() {
        static const auto none = std::make_shared<const Rows>();
        return none;
    }
    std::shared_ptr<const Rows> _rows = None();
};

}  // namespace Zelk
