#pragma once

#include "base/Stack.h"

#include <stdexcept>
#include <string>

namespace base {

// What went wrong, by who has to do something about it.
class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Something from outside (a file, a server, pasted text) cannot be used. The last good state stays.
class BadData : public Error {
public:
    using Error::Error;
};

// Our own code broke a promise: a wrong argument, a call at the wrong time, an object that is gone. The log also tells
// where.
class BadCall : public Error {
public:
    explicit BadCall(const std::string& what) : Error(what), _where(Stack::Here()) {}
    const Stack& Where() const { return _where; }

private:
    Stack _where;
};

// What was asked for by name does not exist.
class NotFound : public Error {
public:
    using Error::Error;
};

// The outside world does not answer: no network, a full disk, no right to write.
class Unavailable : public Error {
public:
    using Error::Error;
};

// The awaited operation was stopped. Not a failure, so nobody logs it.
class Cancelled : public Error {
public:
    Cancelled() : Error("cancelled") {}
    using Error::Error;
};

}  // namespace base
