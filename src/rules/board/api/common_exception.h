// The exceptions that the rules throw, for refused actions and for invalid game data.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"

namespace Lexaro {

// Thrown for an action that the rules refuse. `Error` is normally one of LexaroErrors.
class CommonException : public Exception {
public:
    explicit CommonException(const std::string& message) : Exception(message) {}
    explicit CommonException(Ref<::Kindrel::Error> error, Ref<Object> data = nullptr)
        : Exception(error->Message.Str()), Error(std::move(error)), ObjectData(std::move(data)) {}

    Ref<::Kindrel::Error> Error;
    Ref<Object> ObjectData;  // what was refused; may be null
};

BASE_EXCEPTION(MissingDataParcelException, Exception, "A data parcel that the game needs is missing")
BASE_EXCEPTION(InvalidDataSupplied, Exception, "Invalid game data")

}
