// An error with a fixed code: a row of an error table, such as errors.h.
//
//   return Errors::Users::EmailInUse;              // converts to a Ref<Error>, always to the same object
//   return Errors::Collections::SetNotFound(id);   // makes an Error, and puts the id in place of {0}
//   if (Errors::General::Maintenance.Is(response.Error)) …
#pragma once
#include "base/value.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Kindrel {

class ErrorRow {
public:
    const int ErrorCode;
    const int StatusCode;
    const char* const Message;

    constexpr ErrorRow(int errorCode, int statusCode, const char* message)
        : ErrorCode(errorCode), StatusCode(statusCode), Message(message) {}
    ErrorRow(const ErrorRow&) = delete;  // the address of the row identifies its shared Error

    operator Ref<Error>() const;  // the object is shared and must not be changed

    template <class... Values>
    Ref<Error> operator()(const Values&... values) const {
        return MakeError(std::array<Value, sizeof...(Values)>{Value(values)...});
    }

    bool Is(const Ref<Error>& error) const { return error && error->ErrorCode == ErrorCode; }

private:
    Ref<Error> MakeError(std::span<const Value> values) const;
};

}
