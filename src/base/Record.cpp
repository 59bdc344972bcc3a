/*
 * Writes a value as a protobuf message in one pass, straight into the caller's string. Encode
 * decides how the root is written; Writer then follows the RecordShape, takes field by field
 * through Value and LargerValue, and comes back to Record for nested classes. The string is kept
 * longer than what has been written, and _size marks the true end until the destructor cuts it
 * there. The length of a nested message is filled in after its content. The Omit that is passed
 * down decides whether a zero, an empty text or an absent value is skipped, written or refused.
 */
#include "base/Record.h"

#include "base/RecordShape.h"
#include "base/Text.h"

#include <google/protobuf/io/coded_stream.h>

#include <cstring>

namespace base {

namespace {

using google::protobuf::io::CodedOutputStream;

// What is left out: what a field omits, what an entry of a plain map omits, only what is absent, or nothing at all.
enum class Omit { Default, Empty, Absent, Nothing };

// Most fields of most records are 0, false, absent or empty, and then all their bytes are 0: those need no closer look.
inline bool IsBlank(const char* at, uint32_t size) {
    // Copied out, as a field need not have the type of the word; the argument only picks the
    // width.
    auto isZero = [&](auto word) { return std::memcpy(&word, at, sizeof word), word == 0; };
    switch (size) {
    // A size of 0 means that the bytes alone do not settle it, so the field gets the closer look.
    case 0:
        return false;
    case 1:
        return *at == 0;
    case 4:
        return isZero(uint32_t());
    default:
        // Reads eight bytes at a time, so the size must be a multiple of eight; 24 takes up to
        // three reads.
        for (const char* end = at + size; at < end; at += 8) {
            if (!isZero(uint64_t())) return false;
        }
        return true;
    }
}

class Writer {
public:
    // What the string held is written over from its start; only its room is used.
    explicit Writer(std::string& out) : _out(out) {}
    // Also runs when a throw ends the writing, and then leaves the part written so far.
    ~Writer() { _out.resize(_size); }

    // Writes one class level and, ahead of its own fields, the next subclass level as a nested
    // message, so that a reader learns the class first. All levels get the same object, since
    // offsets count from the start of the whole.
    void Record(const RecordShape& shape, const void* object, size_t level = 0) {
        if (level + 1 < shape.levels.size()) {
            Tag(shape.levels[level + 1].number, Wire::Length);
            Nested([&] { Record(shape, object, level + 1); });
        }
        for (const RecordField& field : shape.levels[level].fields) {
            const char* at = static_cast<const char*>(object) + field.offset;
            switch (field.quick) {
            case RecordField::Quick::Int:
                if (int value = *reinterpret_cast<const int*>(at)) Int(field.number, value);
                break;
            case RecordField::Quick::Text:
                if (auto& text = *reinterpret_cast<const Text*>(at)) String(field.number, *text, Omit::Absent);
                break;
            case RecordField::Quick::Ints:
                // One tag per number, zeros included: leaving one out would shorten the list.
                for (int value : *reinterpret_cast<const std::vector<int>*>(at)) Int(field.number, value);
                break;
            case RecordField::Quick::No:
                if (!IsBlank(at, field.blankSize)) Value(field, field.number, *field.type, at, Omit::Default);
            }
        }
    }

    // Whole numbers and texts are most of a save, so they need no call of their own.
    [[gnu::always_inline]] void Value(const RecordField& field, int number, const Type& type, const void* at,
                                      Omit omit) {
        if (type.kind == Kind::Integer || type.kind == Kind::Enum || type.kind == Kind::Bool) {
            int64_t integer = type.size == 4 && type.isSigned ? *static_cast<const int*>(at) : type.Integer(at);
            // The order of Omit matters here: Default and Empty drop a zero, Absent and Nothing
            // write it.
            if (integer == 0 && omit < Omit::Absent) return;
            Tag(number, Wire::Varint);
            Varint(uint64_t(integer));
        } else if (type.kind == Kind::String) {
            String(number, *static_cast<const std::string*>(at), omit);
        } else {
            LargerValue(field, number, type, at, omit);
        }
    }

    [[gnu::noinline]] void LargerValue(const RecordField& field, int number, const Type& type, const void* at,
                                       Omit omit) {
        switch (type.kind) {
        case Kind::Real:
            // -0.0 equals 0 and is dropped like it.
            if (type.Real(at) == 0 && omit < Omit::Absent) return;
            Tag(number, type.size == 4 ? Wire::Fixed32 : Wire::Fixed64);
            Append(at, type.size);  // little-endian, as we are
            return;
        case Kind::Value:
            return String(number, type.write(at), omit);
        case Kind::Optional: {
            const void* held = type.get(at);
            // A held 0 is written to tell it from nothing held, except in an entry of a plain map.
            if (held) return Value(field, number, *type.element, held, omit == Omit::Empty ? omit : Omit::Absent);
            return Absent(field, omit);
        }
        case Kind::Pointer:
            return Pointer(field, number, type, at, omit);
        case Kind::Class:
            Tag(number, Wire::Length);
            return Nested([&] { Record(*field.shape, at); });
        case Kind::List:
            if (type.element->kind == Kind::Integer && type.element->size == 1) return Bytes(number, type, at, omit);
            // Each element gets a tag of its own. Omit::Nothing makes zeros count and an absent
            // element fail.
            return type.Each(at, [&](const void*, const void* element) {
                Value(field, number, *type.element, element, Omit::Nothing);
            });
        case Kind::Map:
            // An entry is a message with the key as field 1 and the value as field 2. In a plain
            // map, key 0 with value 5 is just the bytes 10 05 in hex, as the key is left out.
            return type.Each(at, [&](const void* key, const void* element) {
                Tag(number, Wire::Length);
                Nested([&] {
                    Value(field, 1, *type.key, key, field.isPairs ? Omit::Absent : Omit::Empty);
                    Value(field, 2, *type.element, element, field.isPairs ? Omit::Absent : Omit::Empty);
                });
            });
        default:
            throw BadCall(std::string(field.name) + ": a reference cannot travel");
        }
    }

    // A record through a pointer is written as what it really is.
    void Pointee(const RecordField& field, const Type& type, const void* pointer) {
        if (!type.dynamic) return Record(*field.shape, type.get(pointer));
        const Class* real = type.dynamic(pointer);
        if (real != _lastClass) {
            _lastClass = real;
            _lastShape = real ? &ShapeOf(*real) : nullptr;
        }
        const RecordShape* shape = _lastShape;  // the elements of a list are mostly the same
        // Both must start from the same outermost base, because a reader begins there to find out
        // the class.
        if (!shape || shape->levels.front().type != field.shape->levels.front().type) {
            throw BadCall("Unexpected sub-type: " + (real ? RecordName(*real) : "unknown to " + type.element->Name()));
        }
        Record(*shape, type.whole(pointer));
    }

private:
    // For a class the pointer itself is handed on, not what it holds: Pointee asks it for the real
    // class and the whole object.
    void Pointer(const RecordField& field, int number, const Type& type, const void* at, Omit omit) {
        const void* held = type.get(at);
        if (!held) return Absent(field, omit);
        if (type.element->kind != Kind::Class) return Value(field, number, *type.element, held, Omit::Absent);
        Tag(number, Wire::Length);
        Nested([&] { Pointee(field, type, at); });
    }

    static void Absent(const RecordField& field, Omit omit) {
        if (omit == Omit::Nothing) throw BadCall(std::string(field.name) + ": a list cannot hold what is absent");
    }

    void Bytes(int number, const Type& type, const void* at, Omit omit) {
        if (type.count(at) == 0 && omit < Omit::Absent) return;
        Tag(number, Wire::Length);
        Nested([&] { type.Each(at, [&](const void*, const void* byte) { Append(byte, 1); }); });
    }

    void String(int number, std::string_view text, Omit omit) {
        if (text.empty() && omit < Omit::Absent) return;
        Tag(number, Wire::Length);
        Varint(text.size());
        Append(text.data(), text.size());
    }

    void Int(int number, int value) {
        Tag(number, Wire::Varint);
        // The sign is drawn out to 64 bits, so -1 takes ten bytes while 5 takes one.
        Varint(uint64_t(int64_t(value)));
    }

    // Field 1 as a varint gives 8; from field 16 on, a tag takes more than one byte.
    void Tag(int number, Wire wire) { Varint(uint32_t(number) << 3 | uint32_t(wire)); }

    // Room for that many bytes and a few more.
    char* Room(size_t size) {
        // _size never exceeds the size of the string. The result is good only until the next call,
        // as Grow may move the string.
        if (_out.size() - _size < size + 20) Grow(size);
        return _out.data() + _size;
    }
    // Doubling keeps the moves few while a record grows: 1000 bytes that need 50 more become 2250.
    [[gnu::noinline]] void Grow(size_t size) { _out.resize(2 * _out.size() + size + 200); }

    void Append(const void* bytes, size_t size) {
        std::memcpy(Room(size), bytes, size);
        _size += size;
    }
    void Varint(uint64_t value) { _size += WriteVarint(value, Room(10)); }
    // Needs ten bytes of room. 300 gives AC 02 in hex: the low seven bits with the top bit set,
    // then the rest.
    static size_t WriteVarint(uint64_t value, char* at) {
        at[0] = char(value);
        if (value < 0x80) return 1;
        at[0] = char(value | 0x80);
        at[1] = char(value >> 7);
        if (value < 0x4000) return 2;
        auto* start = reinterpret_cast<uint8_t*>(at);
        return size_t(CodedOutputStream::WriteVarint64ToArray(value, start) - start);
    }

    // Most nested messages are short, so one byte is kept free for the length and more are made when it needs them.
    template <class F>
    void Nested(F write) {
        Room(1);
        // An index, not a pointer, as write may move the string.
        size_t start = _size++;
        write();
        size_t length = _size - start - 1;
        if (length < 0x80) {
            _out[start] = char(length);
            return;
        }
        char bytes[10];
        size_t width = WriteVarint(length, bytes);
        // Room may move the string, so the start is counted back from the end. A length of 300 has
        // width 2: the content shifts by one byte, and the two length bytes fit in front of it.
        char* at = Room(width) - length - 1;
        std::memmove(at + width, at + 1, length);
        std::memcpy(at, bytes, width);
        _size += width - 1;
    }

    std::string& _out;  // with room ahead
    size_t _size = 0;
    const Class* _lastClass = nullptr;
    const RecordShape* _lastShape = nullptr;
};

}  // namespace

void Encode(const Type& type, const void* value, std::string& out) {
    Writer writer(out);
    // A class, bare or behind a pointer, is the message itself without an outer tag. Anything else
    // is written as field 1, and there even a bare 0 is written.
    RecordField root = RootField(type);
    if (type.kind == Kind::Class) {
        writer.Record(*root.shape, value);
    } else if (type.kind == Kind::Pointer && type.element->kind == Kind::Class) {
        if (!type.get(value)) throw BadCall("nothing to write");
        writer.Pointee(root, type, value);
    } else {
        writer.Value(root, 1, type, value, Omit::Absent);
    }
}

std::string Encode(const Type& type, const void* value) {
    std::string out;
    Encode(type, value, out);
    return out;
}

}  // namespace base
