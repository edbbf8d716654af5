// Binds to a number of any type.
#pragma once
#include "framework/mvvm/observer.h"

namespace Harbix {

using NumberObserver = ObserverOf<int, int64_t, float, std::optional<int>, std::optional<int64_t>,
    std::optional<float>, AnyEnum>;

// Calls `handler` with the number in an observable of any type, at once and at each change. An empty optional
// is ignored.
template <std::invocable<double> F>
void BindNumber(Observer& source, F handler) {
    auto bind = [&]<class T>(std::type_identity<T>) {
        source.Bind<T>([handler](T number) { handler(double(number)); });
        source.Bind<std::optional<T>>([handler](std::optional<T> number) {
            if (number) handler(double(*number));
        });
    };
    bind(std::type_identity<int>());
    bind(std::type_identity<int64_t>());
    bind(std::type_identity<float>());
    source.BindEnum([handler](int number) { handler(number); });
}

}
