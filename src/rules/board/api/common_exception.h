// What rules code throws: refusals of an action, and bad game data.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"

namespace Lexaro {

// An action that the rules refuse, normally with an entry of the game's error table.
class CommonException : public Exception {
public:
    explicit CommonException(const std::string& message) : Exception(message) {}
    explicit CommonException(Ref<::Kindrel::Error> error, Ref<Object> data = nullptr)
        : Exception(error->Message.Str()), Error(std::move(error)), ObjectData(std::move(data)) {}

    Ref<::Kindrel::Error> Error;
    Ref<Object> ObjectData;  // what was refused, if the thrower says so
};

BASE_EXCEPTION(MissingDataParcelException, Exception, "A data parcel that the game needs is missing")
BASE_EXCEPTION(InvalidDataSupplied, Exception, "Invalid game data")

}
