// A failure that has a name: a row of an error table (errors.h and the game's own).
//
//   return Errors::Users::EmailInUse;                      // as a Ref<Error>: always the same object
//   return Errors::Collections::SetNotFound(id);           // a new one, with {0} of its message filled in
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
    ErrorRow(const ErrorRow&) = delete;  // the shared object belongs to the row's address

    operator Ref<Error>() const;  // to be read only

    template <class... Values>
    Ref<Error> operator()(const Values&... values) const {
        return Fill(std::array<Value, sizeof...(Values)>{Value(values)...});
    }

    bool Is(const Ref<Error>& error) const { return error && error->ErrorCode == ErrorCode; }

private:
    Ref<Error> Fill(std::span<const Value> values) const;
};

}
