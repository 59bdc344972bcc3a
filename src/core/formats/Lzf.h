#pragma once

#include <string>
#include <string_view>

// One LZF block, without a header or a length before it.
namespace Zelk::Lzf {

std::string Compress(std::string_view bytes);
// Throws BadData if the block is broken, or would give more than so many bytes.
std::string Decompress(std::string_view block, size_t mostBytes);

}  // namespace Zelk::Lzf
