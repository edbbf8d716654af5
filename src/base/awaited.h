// Lets a routine wait for the answer of a callback:
//
//   Awaited<Ref<Error>> opened;
//   _user->Open(opened.Callback());
//   Ref<Error> error = co_await opened;                       // or, with a limit:
//   co_await Until([opened] { return opened.Ready(); }, 10);
//
// An Awaited<void> only waits for the call. Its callback ignores all arguments:
//
//   Awaited<void> closed;
//   _popup->Close(closed.Callback());
//   co_await closed;
#pragma once
#include "base/answer.h"
#include "base/object.h"

namespace Base {

template <class T>
class Awaited {
public:
    // Returns the callback, which can be passed on as an Answer.
    auto Callback() const {
        return [value = _value](T answer) { *value = std::move(answer); };
    }
    bool Ready() const { return _value->has_value(); }
    T Result() const { return **_value; }

private:
    // Shared with the callback, which may be called when the routine has ended.
    Ref<std::optional<T>> _value = Make<std::optional<T>>();
};

template <>
class Awaited<void> {
public:
    auto Callback() const {
        return [wasCalled = _wasCalled](auto&&...) { *wasCalled = true; };
    }
    bool Ready() const { return *_wasCalled; }
    void Result() const {}

private:
    Ref<bool> _wasCalled = Make<bool>(false);
};

}
