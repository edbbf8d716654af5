// An answer that a routine waits for:
//
//   Awaited<Ref<Error>> opened;
//   _user->Open(opened.Taker());
//   Ref<Error> error = co_await opened;                       // or, with a limit:
//   co_await Until([opened] { return opened.Ready(); }, 10);
#pragma once
#include "base/answer.h"
#include "base/object.h"

namespace Base {

template <class T>
class Awaited {
public:
    auto Taker() const {
        return [value = _value](T given) { *value = std::move(given); };
    }
    bool Ready() const { return _value->has_value(); }
    T Result() const { return **_value; }

private:
    Ref<std::optional<T>> _value = Make<std::optional<T>>();  // the answer may outlive the routine
};

}
