/*
 * Reads and writes FlatBuffers by the descriptions in base::Type, without generated classes. The
 * Reader goes from the root downwards, has each offset and length verified before it uses them,
 * and keeps a budget for the memory that it fills. The Writer goes the other way: texts, lists and
 * inner tables are written first, and the table that points to them last, since a builder can have
 * only one table open. Both agree on the layout: a map of rows is a root whose field 1 lists them,
 * other maps are lists of pairs, and a list within a list is wrapped in a table. Empty fields are
 * left out, and absent ones keep the value they had.
 */
#include "config/FlatTable.h"

#include "base/Describe.h"
#include "core/log/BDebug.h"

#include <flatbuffers/flatbuffers.h>

#include <algorithm>
#include <unordered_set>

namespace Zelk {

namespace {

using base::Kind;
using base::Type;
using flatbuffers::uoffset_t;
using flatbuffers::voffset_t;

// A vtable begins with two sizes of two bytes each, then has two bytes per field: field 1 is at 2
// + 2 * 1 = 4, field 2 at 6.
voffset_t SlotOf(int number) { return voffset_t(2 + 2 * number); }

// Depends on the order of Kind: whatever stands up to Enum, String apart, is stored in place as a
// number.
bool IsNumber(const Type& type) { return type.kind <= Kind::Enum && type.kind != Kind::String; }

// The row's own name is its key in the table.
const base::Member& KeyOf(const Type& rows) {
    // The element of the map is a pointer to the row, and the element of that is the row itself. A
    // missing Uid is a mistake in the type, not in the data, hence BadCall.
    const base::Member* key = rows.element->element->described().Find("Uid");
    if (!key) throw base::BadCall(rows.Name() + ": the rows have no Uid");
    return *key;
}

class Reader {
public:
    Reader(std::string_view bytes, RepeatedRow repeated)
        : _bytes(reinterpret_cast<const uint8_t*>(bytes.data())),
          _verifier(_bytes, bytes.size()),
          _memory((16u << 20) + 64 * bytes.size()),
          _repeated(repeated) {}

    void Root(const Type& type, void* value) {
        // The buffer starts with the offset of the root table, which is checked before it is
        // followed.
        Check(_verifier.VerifyOffset(0));
        const auto* table = Start(_bytes + flatbuffers::ReadScalar<uoffset_t>(_bytes));
        if (type.kind == Kind::Map) {
            Rows(table, type, value);
        } else {
            Fields(table, type.described(), value);
        }
        _verifier.EndTable();
    }

private:
    static void Check(bool good) {
        if (!good) throw base::BadData("damaged or cut short");
    }

    // Several places may point to one and the same text, so little can stand for much.
    void Spend(size_t size) {
        // Compared before the subtraction, as an unsigned budget would wrap round to a huge one.
        // Nothing is given back, not even for rows that are skipped later.
        if (size > _memory) throw base::BadData("asks for more memory than its size allows");
        _memory -= size;
    }

    const flatbuffers::Table* Start(const uint8_t* at) {
        const auto* table = reinterpret_cast<const flatbuffers::Table*>(at);
        // Besides the bounds this counts how deep the tables are nested, so each Start needs its
        // EndTable. Without that, tables side by side would add up to the depth limit.
        Check(_verifier.VerifyTableStart(at));
        return table;
    }

    void Fields(const flatbuffers::Table* table, const base::Class& type, void* object) {
        for (const base::Member& field : type.OwnFields()) {
            // Fields without a number are not part of the file and keep their value.
            if (field.number) Field(table, SlotOf(field.number), *field.type, field.At(object));
        }
    }

    void Field(const flatbuffers::Table* table, voffset_t slot, const Type& type, void* value) {
        // An absent field leaves the value as it was constructed, and an Optional stays empty,
        // because make is called only below this line.
        if (!table->CheckField(slot)) return;
        if (type.kind == Kind::Optional) {
            Spend(type.element->size);
            return Field(table, slot, *type.element, type.make(value));
        }
        if (IsNumber(type)) return Number(table->GetAddressOf(slot), type, value);
        // Checks the offset alone; what it leads to is checked in Behind, by its type.
        Check(table->VerifyOffset(_verifier, slot));
        Behind(table->GetPointer<const uint8_t*>(slot), type, value);
    }

    void Number(const uint8_t* at, const Type& type, void* value) {
        Check(_verifier.VerifyFromPointer(at, type.size));
        // A byte such as 2, copied straight into a bool, would be undefined behaviour, so it goes
        // through SetInteger.
        if (type.kind == Kind::Bool) {
            type.SetInteger(value, *at);
        } else {
            std::memcpy(value, at, type.size);
        }
    }

    // What an offset leads to.
    void Behind(const uint8_t* at, const Type& type, void* value) {
        if (type.kind == Kind::String) {
            const auto* text = reinterpret_cast<const flatbuffers::String*>(at);
            Check(_verifier.VerifyString(text));
            Spend(text->size());
            static_cast<std::string*>(value)->assign(text->data(), text->size());
        } else if (type.kind == Kind::Class) {
            const auto* table = Start(at);
            Fields(table, type.described(), value);
            _verifier.EndTable();
        } else {
            List(at, type, value);
        }
    }

    void List(const uint8_t* at, const Type& type, void* value) {
        // Numbers stand in the list themselves, all else as offsets of four bytes. Items begin
        // after the count: with four-byte items, the one at index 2 is at 4 + 2 * 4 = 12.
        size_t size = type.kind == Kind::List && IsNumber(*type.element) ? type.element->size : sizeof(uoffset_t);
        for (uoffset_t i = 0, count = Count(at, size); i < count; i++) {
            const uint8_t* item = at + sizeof(uoffset_t) + i * size;
            if (type.kind == Kind::Map) {
                Pair(Follow(item), type, value);
                continue;
            }
            // Spent before the append, so that a long list runs into the budget before it takes
            // the memory.
            Spend(type.element->size);
            void* element = type.append(value);
            if (IsNumber(*type.element)) {
                Number(item, *type.element, element);
            } else if (type.element->kind == Kind::List) {
                // FlatBuffers has no vector of vectors, so the inner list is field 1 of a table of
                // its own.
                const auto* table = Start(Follow(item));
                Field(table, SlotOf(1), *type.element, element);
                _verifier.EndTable();
            } else {
                Behind(Follow(item), *type.element, element);
            }
        }
    }

    uoffset_t Count(const uint8_t* list, size_t size) {
        Check(_verifier.VerifyVectorOrString(list, size));
        return flatbuffers::ReadScalar<uoffset_t>(list);
    }

    const uint8_t* Follow(const uint8_t* at) {
        Check(_verifier.VerifyOffset(size_t(at - _bytes)));
        // An offset counts from the place where it stands: 12 at position 40 leads to 52.
        return at + flatbuffers::ReadScalar<uoffset_t>(at);
    }

    void Pair(const uint8_t* at, const Type& type, void* map) {
        const auto* table = Start(at);
        // A pair is a table with the key as field 1 and the element as field 2. Either may be
        // absent if it is empty, and then the fresh value made here is used.
        Spend(type.key->size + type.element->size);
        base::Value key(*type.key), element(*type.element);
        Field(table, SlotOf(1), *type.key, key.At());
        Field(table, SlotOf(2), *type.element, element.At());
        type.insert(map, key.At(), element.At());
        _verifier.EndTable();
    }

    void Rows(const flatbuffers::Table* root, const Type& type, void* rows) {
        // A root without field 1 is a table without rows, not an error.
        if (!root->CheckField(SlotOf(1))) return;
        Check(root->VerifyOffset(_verifier, SlotOf(1)));
        const auto* list = root->GetPointer<const uint8_t*>(SlotOf(1));
        const base::Member& key = KeyOf(type);
        const Type& record = *type.element->element;
        std::unordered_set<std::string_view> uids;  // they point into the rows
        for (uoffset_t i = 0, count = Count(list, sizeof(uoffset_t)); i < count; i++) {
            Spend(record.size);
            base::Value row(*type.element);
            void* object = type.element->make(row.At());
            // The + 1 steps over the count: the first row's offset is at 4, the third's at 12.
            Behind(Follow(list + sizeof(uoffset_t) * (i + 1)), record, object);
            const auto& uid = *static_cast<const std::string*>(key.At(object));
            if (uid.empty()) throw base::BadData("a row has no Uid");
            if (uids.insert(uid).second) {
                // insert gets a copy of the name, so that the Uid inside the row, which uids
                // points to, stays as it is.
                std::string name = uid;
                type.insert(rows, &name, row.At());
            } else if (_repeated == RepeatedRow::Skip) {
                // The first row of that name stays, and the later one is dropped.
                BDebug::LogError(LogCat::Config, "Attempt to add duplicated key: {}, {}", uid, record.Name());
            } else {
                throw base::BadData("the row '" + uid + "' is repeated");
            }
        }
    }

    const uint8_t* _bytes;
    flatbuffers::Verifier _verifier;
    size_t _memory;
    RepeatedRow _repeated;
};

class Writer {
public:
    std::string Root(const Type& type, const void* value) {
        uoffset_t root;
        if (type.kind == Kind::Map) {
            uoffset_t rows = Rows(type, value);
            uoffset_t start = _out.StartTable();
            _out.AddOffset(SlotOf(1), flatbuffers::Offset<void>(rows));
            root = _out.EndTable(start);
        } else {
            root = Table(type.described(), value);
        }
        _out.Finish(flatbuffers::Offset<void>(root));
        // Copied out, since the buffer belongs to the builder and dies with the Writer.
        return {reinterpret_cast<const char*>(_out.GetBufferPointer()), _out.GetSize()};
    }

private:
    // One field of a table that is about to be written: a number as it is, or the place of what was written before.
    struct Part {
        voffset_t slot;
        // Null if the part is an offset, which is how Table tells the two apart.
        const Type* number;
        const void* value;
        uoffset_t offset;
    };

    uoffset_t Rows(const Type& type, const void* rows) {
        std::vector<std::pair<std::string_view, const void*>> sorted;
        type.Each(rows, [&](const void* key, const void* row) {
            sorted.emplace_back(*static_cast<const std::string*>(key), row);
        });
        // Sorted by key, as FlatBuffers' own lookup by key expects, and so that the same rows give
        // the same order in the file whatever order the map has. The Reader accepts any order.
        std::ranges::sort(sorted, {}, [](const auto& row) { return row.first; });
        const base::Class& record = type.element->element->described();
        std::vector<flatbuffers::Offset<void>> offsets;
        // Each entry must have a row, as Table reads the fields from the pointer unchecked;
        // ConfigTable::Read drops those without one.
        for (const auto& [uid, row] : sorted) offsets.emplace_back(Table(record, type.element->get(row)));
        return _out.CreateVector(offsets).o;
    }

    uoffset_t Table(const base::Class& type, const void* object) {
        std::vector<Part> parts;
        for (const base::Member& field : type.OwnFields()) {
            // Add writes texts, lists and inner tables at once, so all fields are gathered before
            // the other Table opens this one.
            if (field.number) Add(parts, SlotOf(field.number), *field.type, field.At(object));
        }
        return Table(parts);
    }

    uoffset_t Table(const std::vector<Part>& parts) {
        uoffset_t start = _out.StartTable();
        for (const Part& part : parts) {
            if (!part.number) {
                _out.AddOffset(part.slot, flatbuffers::Offset<void>(part.offset));
            } else if (part.number->size == 1) {
                _out.AddElement(part.slot, *static_cast<const uint8_t*>(part.value));
            } else if (part.number->size == 4) {
                _out.AddElement(part.slot, *static_cast<const uint32_t*>(part.value));
            } else {
                _out.AddElement(part.slot, *static_cast<const uint64_t*>(part.value));
            }
        }
        return _out.EndTable(start);
    }

    static bool IsEmpty(const Type& type, const void* value) {
        if (type.kind == Kind::Real) return type.Real(value) == 0;
        if (IsNumber(type)) return type.Integer(value) == 0;
        if (type.kind == Kind::String) return static_cast<const std::string*>(value)->empty();
        // A type without a count, unlike an empty list, is never taken as empty and is written.
        return type.count && type.count(value) == 0;
    }

    void Add(std::vector<Part>& parts, voffset_t slot, const Type& type, const void* value) {
        if (type.kind == Kind::Optional) {
            if (const void* held = type.get(value)) Add(parts, slot, *type.element, held);
        } else if (!IsEmpty(type, value)) {
            bool isNumber = IsNumber(type);
            // Behind runs here, while no table is open, and the part keeps only the offset of what
            // it wrote. For a number, the part points into the object, which must stay unchanged
            // until the table is written.
            parts.push_back({slot, isNumber ? &type : nullptr, value, isNumber ? 0 : Behind(type, value)});
        }
    }

    uoffset_t Behind(const Type& type, const void* value) {
        if (type.kind == Kind::String) return _out.CreateString(*static_cast<const std::string*>(value)).o;
        if (type.kind == Kind::Class) return Table(type.described(), value);
        if (type.kind == Kind::List && IsNumber(*type.element)) return Numbers(type, value);
        std::vector<flatbuffers::Offset<void>> offsets;
        type.Each(value, [&](const void* key, const void* element) {
            // These elements are written even if empty, since leaving one out would shift the
            // places of those after it.
            if (type.kind == Kind::List && type.element->kind != Kind::List) {
                offsets.emplace_back(Behind(*type.element, element));
                return;
            }
            std::vector<Part> parts;
            if (key) Add(parts, SlotOf(1), *type.key, key);
            // A pair has its element in field 2, after the key; an inner list has no key and takes
            // field 1. Reader::Pair and Reader::List expect just this.
            Add(parts, SlotOf(key ? 2 : 1), *type.element, element);
            offsets.emplace_back(Table(parts));
        });
        return _out.CreateVector(offsets).o;
    }

    uoffset_t Numbers(const Type& type, const void* list) {
        std::vector<uint32_t> items;  // ints and floats are all that the schemas have
        if (type.element->size != 4) throw base::BadCall("a table has no list of " + type.element->Name());
        // Copies bits and does not convert: 1.5f keeps its pattern and is read back as 1.5f.
        type.Each(list, [&](const void*, const void* item) { items.push_back(*static_cast<const uint32_t*>(item)); });
        return _out.CreateVector(items).o;
    }

    flatbuffers::FlatBufferBuilder _out;
};

}  // namespace

void ReadFlat(std::string_view bytes, const Type& type, void* value, RepeatedRow repeated) {
    // The smallest buffer there is: a root without a single field.
    if (bytes == std::string_view("\0\0\0\0", 4)) return;
    // Numbers are read where they stand, so the buffer has to begin at an even place.
    std::vector<char> aligned;
    // The copy has to live until the Reader is done, so it is declared outside this block.
    if (reinterpret_cast<uintptr_t>(bytes.data()) % 8) {
        aligned.assign(bytes.begin(), bytes.end());
        bytes = {aligned.data(), aligned.size()};
    }
    // Checked before the Reader is made, because its Verifier is meant for sizes below this limit
    // and Root reads the first four bytes.
    if (bytes.size() < 8 || bytes.size() >= FLATBUFFERS_MAX_BUFFER_SIZE) throw base::BadData("damaged or cut short");
    Reader(bytes, repeated).Root(type, value);
}

std::string WriteFlat(const Type& type, const void* value) { return Writer().Root(type, value); }

}  // namespace Zelk
