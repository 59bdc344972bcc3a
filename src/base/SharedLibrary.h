#pragma once

#include "base/Error.h"

#include <dlfcn.h>

#include <string>

namespace base {

// A library that few players ever need, opened when the first one does, so that it costs the start nothing. It stays
// open until the program ends. Throws Unavailable for a library or a function that is not there.
//
//     static const SharedLibrary heif("libheif.so.1");
//     heif_context* context = FUNCTION_OF(heif, heif_context_alloc)();
class SharedLibrary {
public:
    explicit SharedLibrary(const char* file) : _handle(dlopen(file, RTLD_LAZY | RTLD_LOCAL)) {
        if (!_handle) throw Unavailable(std::string(file) + " is not installed");
    }

    template <class Function>
    Function* Get(const char* symbol) const {
        if (void* found = dlsym(_handle, symbol)) return reinterpret_cast<Function*>(found);
        throw Unavailable(std::string("the installed library has no ") + symbol);
    }

private:
    void* _handle;
};

#define FUNCTION_OF(library, name) (library).Get<decltype(name)>(#name)

}  // namespace base
