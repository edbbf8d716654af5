// The exceptions of this program. Bugs and broken data throw; what a server or a player can cause is reported
// by return values. Event handlers, callbacks of requests and hooks of components catch exceptions, log them
// and go on, so that a failure ends one handler, never the process.
#pragma once

namespace Base {

class Exception : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
    std::string Message() const { return what(); }
};

#define BASE_EXCEPTION(Name, Parent, otherwise)                                    \
    class Name : public Parent {                                                   \
    public:                                                                        \
        explicit Name(const std::string& message = otherwise) : Parent(message) {} \
    };

BASE_EXCEPTION(InvalidArgument, Exception, "Invalid argument")
BASE_EXCEPTION(OutOfRange, InvalidArgument, "Index or value out of range")
BASE_EXCEPTION(KeyNotFound, Exception, "Key not found")
BASE_EXCEPTION(InvalidOperation, Exception, "Operation not valid in the current state")
BASE_EXCEPTION(InvalidCast, Exception, "Invalid cast")
BASE_EXCEPTION(NullReference, Exception, "Object reference not set")
BASE_EXCEPTION(NotImplemented, Exception, "Not implemented")
BASE_EXCEPTION(NotSupported, Exception, "Not supported")
BASE_EXCEPTION(FormatError, Exception, "Wrong format")
BASE_EXCEPTION(Overflow, Exception, "Value out of the target's range")
BASE_EXCEPTION(IoError, Exception, "File could not be read or written")

}
