#pragma once

#include "base/Describe.h"
#include "core/context/IContext.h"

#include <filesystem>

namespace Zelk {

class PlatformFile {
protected:
    // False if there is none, or a damaged one.
    bool Read(const IContext& context, const std::string& name, const base::Type& type, void* record);
    bool Write(const base::Type& type, const void* record) const;

private:
    std::filesystem::path _file;
};

// What a stand-in remembers: a described record in platform/NAME.json of the writable folder. It is no part of the
// player's save, so it outlives a reset.
template <class Record>
class PlatformRecord : private PlatformFile {
public:
    void Load(const IContext& context, const std::string& name) {
        if (!Read(context, name, base::TypeOf<Record>(), &_record)) _record = {};
    }
    // A disk that refuses is logged, and gives false.
    bool Save() const { return Write(base::TypeOf<Record>(), &_record); }

    Record* operator->() { return &_record; }
    const Record* operator->() const { return &_record; }

private:
    Record _record;
};

}  // namespace Zelk
