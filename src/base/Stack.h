#pragma once

#include <string>
#include <vector>

namespace base {

// The calls that led to a place. To note them is cheap; whoever reads them looks up their names.
class Stack {
public:
    static Stack Here();
    // The functions, the innermost first, one a line.
    std::string Text() const;

private:
    std::vector<void*> _callers;
};

// That of the caller. A log listener runs within the call that logs, so it gets the stack of a line by asking for its
// own.
std::string StackText();

// From now on a program that crashes or aborts says where. Under a sanitizer, that one does.
void TellCrashes();

}  // namespace base
