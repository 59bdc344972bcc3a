#pragma once

#include "base/Describe.h"

#include <vector>

namespace base {

// How a value is framed on the wire; also the lower bits of a field's tag.
enum class Wire : uint8_t { Varint = 0, Fixed64 = 1, Length = 2, Group = 3, GroupEnd = 4, Fixed32 = 5 };

struct RecordShape;

struct RecordField {
    // The most frequent types of fields are written without looking further.
    enum class Quick : uint8_t { No, Int, Text, Ints };

    const char* name;
    int number;
    uint32_t offset;     // in the whole object
    uint32_t blankSize;  // if so many bytes are 0, there is nothing to write; 0: that needs a closer look
    bool isPairs;
    Quick quick;
    const Type* type;
    const RecordShape* shape;  // of the records that it holds, be it in a list or map; null if none
};

// A class as it travels, worked out once from its description: its outermost numbered base first, each level holding
// the next one as a field. Records without such a base have one level.
struct RecordShape {
    struct Level {
        const Class* type;
        int number;  // under which the level before it holds this one
        std::vector<RecordField> fields;
    };
    std::vector<Level> levels;
    const Class* Type() const { return levels.back().type; }
};

const RecordShape& ShapeOf(const Class& type);
// As the other side knows the class, by its family and name: "PBConfig.Reward".
std::string RecordName(const Class& type);
// The message itself, seen as a field.
RecordField RootField(const Type& type);

}  // namespace base
