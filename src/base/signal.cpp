#include "base/signal.h"

namespace Base {

Connection::Connection(Function<void()> end) {
    struct Custom final : Link {
        Function<void()> end;
        void End() override {
            if (auto f = std::exchange(end, nullptr)) f();
        }
    };
    auto link = std::make_shared<Custom>();
    link->end = std::move(end);
    _link = std::move(link);
}

}
