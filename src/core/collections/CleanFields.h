#pragma once

#include "base/Describe.h"

namespace Zelk {

// Puts the fields back to 0, false or nothing that the record's description marks with this word:
//     FIELD(3, Score).Marked("leave_Race")   …   CleanFields(state, "leave_Race");
void CleanFields(const base::Class& type, void* record, std::string_view mark);

template <class T>
void CleanFields(T& record, std::string_view mark) {
    CleanFields(base::ClassOf<T>(), &record, mark);
}

}  // namespace Zelk
