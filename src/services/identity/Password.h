#pragma once

#include <string>

namespace Zelk {

// The user id of whoever signs in with these: the same on every device and at every server, and the only thing that is
// kept of the password. Small and large letters, marks and blanks make no difference in the name. It takes a good part
// of a second, so that nobody can try many, and belongs on another thread.
std::string UserIdOf(const std::string& name, const std::string& password);

}  // namespace Zelk
