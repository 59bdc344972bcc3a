/*
 * Walks through a record's described fields and empties those whose mark equals the given one, by
 * the kind of their type.
 */
#include "core/collections/CleanFields.h"

namespace Zelk {

void CleanFields(const base::Class& type, void* record, std::string_view mark) {
    using base::Kind;
    for (const base::Member& field : type.Members()) {
        // An empty mark cleans nothing.
        if (mark.empty() || mark != field.mark) continue;
        void* value = field.At(record);
        switch (field.type->kind) {
        case Kind::Bool:
        case Kind::Integer:
        case Kind::Enum:
            field.type->SetInteger(value, 0);
            break;
        case Kind::Real:
            field.type->SetReal(value, 0);
            break;
        case Kind::List:
        case Kind::Map:
            field.type->clear(value);
            break;
        case Kind::Optional:
        case Kind::Pointer:
            field.type->reset(value);
            break;
        default:
            // Thrown only when a marked field of another kind is reached; the fields before it
            // have already been cleaned by then.
            throw base::BadCall(std::string(field.name) + " cannot be cleaned");
        }
    }
}

}  // namespace Zelk
