#pragma once

#include "base/Type.h"

#include <string>
#include <string_view>

namespace Zelk {

// What a second row with the same Uid does to a table: it fails the whole, or is logged and passed over.
enum class RepeatedRow { Refuse, Skip };

// Described records in the FlatBuffers format: the number of a FIELD, less one, is its place in the schema.
//
// A map from Uid to std::shared_ptr<const Row> is the file of a table: a root with one list of rows, sorted by Uid.
// A class is a root of its own.
// Everything is checked against the bounds of the buffer before it is read. Throws BadData for what is no such buffer.
void ReadFlat(std::string_view bytes, const base::Type& type, void* value, RepeatedRow repeated = RepeatedRow::Refuse);
std::string WriteFlat(const base::Type& type, const void* value);

}  // namespace Zelk
