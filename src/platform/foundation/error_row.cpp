#include "platform/foundation/error_row.h"

#include "base/culture.h"

namespace Kindrel {

ErrorRow::operator Ref<Error>() const {
    static std::mutex lock;
    static auto& shared = *new std::unordered_map<const ErrorRow*, Ref<Error>>;
    std::lock_guard hold(lock);
    auto& error = shared[this];
    if (!error) error = Make<Error>(ErrorCode, Message, StatusCode);
    return error;
}

Ref<Error> ErrorRow::MakeError(std::span<const Value> values) const {
    return Make<Error>(ErrorCode, Culture::Invariant().Format(Message, values), StatusCode);
}

}
