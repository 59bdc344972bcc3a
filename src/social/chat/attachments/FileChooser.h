#pragma once

#include "base/Async.h"

#include <filesystem>

namespace Zelk {

// The desktop's dialog for opening a file, by zenity or kdialog; the game goes on meanwhile. The patterns are like
// "*.png *.jpg". Empty if the player has cancelled. Stopping it closes the dialog. Throws Unavailable without either.
base::Async<std::filesystem::path> ChooseFile(std::string patterns);

}  // namespace Zelk
