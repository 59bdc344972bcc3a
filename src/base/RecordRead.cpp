/*
 * Reads protobuf messages into described objects, adding to what they already hold. Message splits
 * bytes into tags and contents; a nested content is a view into the same input, read by a Message
 * of its own. Reader finds each field in the RecordShape and hands it to Value, which reads by
 * kind and comes back to Level for classes. After each Next the content must be read or skipped
 * once, or the next tag would be looked for in the middle of a value. One Reader serves a whole
 * Decode, as it carries the memory allowance and the depth.
 */
#include "base/Record.h"

#include "base/RecordShape.h"

#include <google/protobuf/io/coded_stream.h>

#include <cmath>
#include <limits>

namespace base {

namespace {

// Bounds the recursion of Level and the groups open at once, so that deep nesting ends in BadData
// before it uses up the stack. Each level of inheritance counts too.
constexpr int MaxDepth = 100;

[[noreturn]] void Fail(const RecordField& field, const std::string& what) {
    throw BadData(*field.name ? std::string(field.name) + ": " + what : what);
}

// The fields of one message, one after the other.
class Message {
public:
    // The bytes are viewed, not copied, and must outlive the Message. Their count must fit an int,
    // which Decode checks for the whole input.
    explicit Message(std::string_view bytes)
        : _bytes(bytes), _in(reinterpret_cast<const uint8_t*>(bytes.data()), int(bytes.size())) {}

    int number = 0;
    Wire wire = Wire::Varint;

    bool AtEnd() const { return _in.BytesUntilLimit() == 0; }

    bool Next() {
        if (AtEnd()) return false;
        // Lets Group end its content just before the closing tag.
        _tagStart = size_t(_in.CurrentPosition());
        // ReadTag returns 0 when it fails, which Check turns into BadData.
        uint32_t tag = Check(_in.ReadTag());
        number = int(tag >> 3);
        wire = Wire(tag & 7);
        // Field numbers start at 1, and the wire format has no types 6 and 7.
        if (number == 0 || wire > Wire::Fixed32) Check(false);
        return true;
    }

    uint64_t Varint() {
        uint64_t value;
        Check(_in.ReadVarint64(&value));
        return value;
    }
    uint32_t Fixed32() {
        uint32_t value;
        Check(_in.ReadLittleEndian32(&value));
        return value;
    }
    uint64_t Fixed64() {
        uint64_t value;
        Check(_in.ReadLittleEndian64(&value));
        return value;
    }

    // What stands in the current field: a text, a message, a run of numbers.
    std::string_view Content(const RecordField& field) {
        // A record may come as a group as well as with a length; the caller gets its bare content
        // either way.
        if (wire == Wire::Group) return Group();
        if (wire != Wire::Length) Fail(field, "a number stands where a text or record belongs");
        return Length();
    }

    void Skip() {
        switch (wire) {
        case Wire::Varint:
            Varint();
            break;
        case Wire::Fixed64:
            Fixed64();
            break;
        case Wire::Length:
            Length();
            break;
        case Wire::Group:
            Group();
            break;
        case Wire::GroupEnd:
            // An end that closes nothing: Group takes the matching ones itself.
            Check(false);
            break;
        case Wire::Fixed32:
            Fixed32();
        }
    }

private:
    template <class T>
    static T Check(T good) {
        // Hands the value back, so that a read can be tested and used in one expression.
        if (!good) throw BadData("damaged or cut short");
        return good;
    }

    std::string_view Length() {
        uint64_t length = Varint();
        // Compared in 64 bits before the cast to int, so a huge length cannot turn into a small
        // one.
        Check(length <= uint64_t(_in.BytesUntilLimit()));
        auto start = size_t(_in.CurrentPosition());
        Check(_in.Skip(int(length)));
        return _bytes.substr(start, length);
    }

    std::string_view Group() {
        auto start = size_t(_in.CurrentPosition());
        // The numbers of the groups still open, innermost last. Each end must name the innermost:
        // where group 3 holds group 4, the ends come as 4, then 3.
        std::vector<int> open{number};
        while (!open.empty()) {
            Check(Next());
            if (wire == Wire::Group) {
                open.push_back(number);
                Check(open.size() <= size_t(MaxDepth));
            } else if (wire == Wire::GroupEnd) {
                Check(number == open.back());
                open.pop_back();
            } else {
                // Not a group at this point, so Skip does not come back here and the nesting costs
                // no recursion.
                Skip();
            }
        }
        return _bytes.substr(start, _tagStart - start);
    }

    std::string_view _bytes;
    google::protobuf::io::CodedInputStream _in;
    size_t _tagStart = 0;
};

// Objects made behind pointers, map entries and list elements other than bytes are paid for
// through Spend. An input of 1000 bytes has 16777216 + 64000 bytes to spend.
class Reader {
public:
    // A few bytes can ask for a large object, over and over; real records stay far below this.
    explicit Reader(size_t size) : _memory((16u << 20) + 64 * size) {}

    // An object whose class is settled. If it is a subclass on the wire, the message must say so.
    void Object(const RecordField& field, std::string_view bytes, const RecordShape& shape, void* object) {
        // With a single level there is no subclass to look for; Level then refuses a message that
        // names one.
        if (shape.levels.size() > 1) {
            const Class& named = NamedIn(bytes, *shape.levels.front().type);
            if (&named != shape.Type()) Fail(field, "is a " + named.FullName() + ", not a " + shape.Type()->FullName());
        }
        Level(bytes, shape, object, 0);
    }

    // A record that is owned through a pointer, perhaps to its base: made as what the message names.
    void Pointee(const RecordField& field, std::string_view bytes, const Type& type, void* pointer) {
        void* held = type.get(pointer);
        if (!type.dynamic) {
            // What is already held is read into, so a field that comes twice is merged.
            if (!held) held = type.make(Spend(pointer, type.element->size));
            return Object(field, bytes, *field.shape, held);
        }
        const Class& declared = type.element->described();
        const Class& named = NamedIn(bytes, *field.shape->levels.front().type);
        std::string before;
        if (held) {
            const Class* real = type.dynamic(pointer);
            // The object is of the named class or a subclass of it, so it takes the fields as it
            // stands. Its own shape and its whole address are used, since offsets count from
            // there.
            if (real && real->Is(named)) return Level(bytes, ShapeOf(*real), const_cast<void*>(type.whole(pointer)), 0);
            before = Encode(type, pointer);  // the base's fields came first and are carried over
            // A held object gives way only to a subclass of its own class.
            if (!real || !named.Is(*real)) Fail(field, "is two things at once");
        }
        if (!named.Is(declared)) Fail(field, "is a " + named.FullName() + ", not a " + declared.FullName());
        void* object = named.creator.create();
        // As gives the declared base within the object, which is what the pointer holds; its
        // address can differ from that of the whole.
        type.adopt(Spend(pointer, named.type.size), named.As(declared, object));
        const RecordShape& shape = ShapeOf(named);
        // The old fields go in first, so that the values of the message win.
        Level(before, shape, object, 0);
        Level(bytes, shape, object, 0);
    }

    void Value(const RecordField& field, Message& in, const Type& type, void* at) {
        switch (type.kind) {
        case Kind::Bool:
        case Kind::Integer:
        case Kind::Enum:
            return type.SetInteger(at, Integer(field, in, type));
        case Kind::Real:
            return type.SetReal(at, Real(field, in, type));
        case Kind::String:
            static_cast<std::string*>(at)->assign(in.Content(field));
            return;
        case Kind::Value:
            if (!type.read(in.Content(field), at)) Fail(field, "not a " + type.Name());
            return;
        case Kind::Optional: {
            void* held = type.get(at);
            return Value(field, in, *type.element, held ? held : type.make(Spend(at, type.element->size)));
        }
        case Kind::Pointer: {
            if (type.element->kind == Kind::Class) return Pointee(field, in.Content(field), type, at);
            void* held = type.get(at);
            return Value(field, in, *type.element, held ? held : type.make(Spend(at, type.element->size)));
        }
        case Kind::Class:
            return Object(field, in.Content(field), *field.shape, at);
        case Kind::List:
            return List(field, in, type, at);
        case Kind::Map:
            return Entry(field, in.Content(field), type, at);
        case Kind::Reference:
            Fail(field, "a reference cannot travel");
        }
    }

private:
    void Level(std::string_view bytes, const RecordShape& shape, void* object, size_t level) {
        if (++_depth > MaxDepth) throw BadData("nested too deeply");
        const auto& [type, _, fields] = shape.levels[level];
        bool isInner = level + 1 < shape.levels.size();
        // The field after the last one read is tried before any search, which suits messages
        // written in ascending order. With fields 1, 2 and 5, a message of 1 and 5 tries 2 in vain
        // and then finds 5 by binary search, for which the fields must be sorted by number.
        auto next = fields.begin();
        Message in(bytes);
        while (in.Next()) {
            // The subclass part goes into the same object, with the fields of the next level.
            if (isInner && in.number == shape.levels[level + 1].number) {
                Level(in.Content({""}), shape, object, level + 1);
                continue;
            }
            if (next == fields.end() || next->number != in.number) {
                next = std::lower_bound(fields.begin(), fields.end(), in.number,
                                        [](const auto& field, int number) { return field.number < number; });
            }
            if (next != fields.end() && next->number == in.number) {
                Value(*next, in, *next->type, static_cast<char*>(object) + next->offset);
                // A list or map may repeat its number for each element, so it stays the first
                // guess.
                if (next->type->kind != Kind::List && next->type->kind != Kind::Map) ++next;
            } else if (const Class* other = type->Sub(in.number)) {
                throw BadData("a " + other->FullName() + " stands where a " + shape.Type()->FullName() + " belongs");
            } else {
                in.Skip();
            }
        }
        // Not reached on a throw, which ends the whole Decode anyway.
        _depth--;
    }

    // The subclass that a message names: usually its first field.
    static const Class& NamedIn(std::string_view bytes, const Class& base) {
        // Goes down from the base to the most derived class named. A class that can be made itself
        // is searched to its end; one that cannot must have the subclass as its very first field,
        // where Writer puts it.
        Message in(bytes);
        while (in.Next()) {
            if (const Class* sub = base.Sub(in.number)) return NamedIn(in.Content({""}), *sub);
            if (!base.creator.create) break;
            in.Skip();
        }
        if (!base.creator.create) throw BadData("No parameterless constructor found for " + RecordName(base));
        return base;
    }

    void List(const RecordField& field, Message& in, const Type& type, void* at) {
        Kind kind = type.element->kind;
        if (kind == Kind::Integer && type.element->size == 1) {
            for (char byte : in.Content(field)) type.insert(at, nullptr, &byte);
        } else if (in.wire == Wire::Length && kind <= Kind::Enum && kind != Kind::String) {
            // A packed run: many numbers behind one tag. Next is not called on it, so the wire
            // type that Integer and Real look at is set by hand.
            Message run(in.Content(field));
            run.wire = kind != Kind::Real ? Wire::Varint : type.element->size == 4 ? Wire::Fixed32 : Wire::Fixed64;
            while (!run.AtEnd()) Element(field, run, type, at);
        } else {
            Element(field, in, type, at);
        }
    }

    void Element(const RecordField& field, Message& in, const Type& type, void* at) {
        // Paid for even when the content is empty: an element of two bytes on the wire can take
        // hundreds in memory.
        Spend(at, type.element->size);
        // Where the list can append, the new element is read in place; otherwise it is read aside
        // and then inserted.
        if (type.append) return Value(field, in, *type.element, type.append(at));
        // Needs the base:: in front, as Value alone means the method here.
        base::Value element(*type.element);
        Value(field, in, *type.element, element.At());
        type.insert(at, nullptr, element.At());
    }

    void Entry(const RecordField& field, std::string_view bytes, const Type& type, void* at) {
        Spend(at, type.key->size + type.element->size);
        base::Value key(*type.key), element(*type.element);
        // Only a text key can count as missing; a key of another kind passes as present even when
        // the entry leaves it out.
        bool hasKey = type.key->kind != Kind::String;
        Message in(bytes);
        while (in.Next()) {
            if (in.number == 1) {
                Value(field, in, *type.key, key.At());
                hasKey = true;
            } else if (in.number == 2) {
                Value(field, in, *type.element, element.At());
            } else {
                in.Skip();
            }
        }
        if (field.isPairs && !hasKey) Fail(field, "an entry has no key");
        // An insert that does not raise the count has met a repeated key. The name is copied
        // before it, so the message does not depend on what insert leaves in the key.
        size_t count = type.count(at);
        std::string name = field.isPairs && hasKey && type.key->kind == Kind::String ? key.As<std::string>() : "";
        type.insert(at, key.At(), element.At());
        if (field.isPairs && type.count(at) == count) Fail(field, "the key '" + name + "' is repeated");
    }

    static int64_t Integer(const RecordField& field, Message& in, const Type& type) {
        int64_t value;
        switch (in.wire) {
        case Wire::Varint:
            value = int64_t(in.Varint());
            // A negative number travels with its sign drawn out to 64 bits; the lower 32 are the number.
            if (type.size == 4 && type.kind != Kind::Bool) return value;
            break;
        case Wire::Fixed32:
            // The four bytes FF are -1 for a signed type and 4294967295 for an unsigned one.
            value = type.isSigned ? int64_t(int32_t(in.Fixed32())) : in.Fixed32();
            break;
        case Wire::Fixed64:
            value = int64_t(in.Fixed64());
            break;
        default:
            Fail(field, "needs a number");
        }
        // The bits that the number itself may fill: 1 for a bool, 15 for int16_t, 16 for uint16_t.
        // What remains after shifting them out must be 0, or -1 for a negative. For int16_t, 40000
        // >> 15 is 1 and is refused, while -5 >> 15 is -1 and fits. From 63 bits on there is
        // nothing to check.
        int bits = type.kind == Kind::Bool ? 1 : int(type.size) * 8 - type.isSigned;
        if (bits < 63 && (value >> bits) != 0 && !(type.isSigned && (value >> bits) == -1)) {
            Fail(field, "the number " + std::to_string(value) + " is too large");
        }
        return value;
    }

    static double Real(const RecordField& field, Message& in, const Type& type) {
        if (in.wire == Wire::Fixed32) return std::bit_cast<float>(in.Fixed32());
        if (in.wire != Wire::Fixed64) Fail(field, "needs a number with a fraction");
        auto value = std::bit_cast<double>(in.Fixed64());
        // Infinity and NaN pass, as a float has them too; 1e39 is refused for a float.
        if (type.size == 4 && std::isfinite(value) && std::abs(value) > std::numeric_limits<float>::max()) {
            Fail(field, "the number is too large");
        }
        return value;
    }

    // Hands at back so that it can stand as the argument of make, and is thus paid before make
    // runs.
    void* Spend(void* at, size_t size) {
        if (size > _memory) throw BadData("asks for more memory than its size allows");
        _memory -= size;
        return at;
    }

    size_t _memory;
    int _depth = 0;
};

}  // namespace

void Decode(std::string_view bytes, const Type& type, void* value) {
    // Message counts in int. Nested contents are parts of this input, so the check covers them
    // too.
    if (bytes.size() > size_t(std::numeric_limits<int>::max())) throw BadData("larger than any record");
    RecordField root = RootField(type);
    Reader reader(bytes.size());
    if (type.kind == Kind::Class) return reader.Object(root, bytes, *root.shape, value);
    if (type.kind == Kind::Pointer && type.element->kind == Kind::Class) {
        return reader.Pointee(root, bytes, type, value);
    }
    Message in(bytes);
    while (in.Next()) {
        // Each field 1 is read into the same value: a list grows by it, while a plain number keeps
        // the last one.
        if (in.number == 1) {
            reader.Value(root, in, type, value);
        } else {
            in.Skip();
        }
    }
}

}  // namespace base
