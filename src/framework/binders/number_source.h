// Binds to a number of any type.
#pragma once
#include "framework/mvvm/observer.h"

namespace Harbix {

using NumberObserver = ObserverOf<int, int64_t, float, std::optional<int>, std::optional<int64_t>,
    std::optional<float>, AnyEnum>;

// Calls `take` with the number in an observable of any type, at once and at each change. An empty optional is
// ignored.
template <std::invocable<double> F>
void BindNumber(Observer& source, F take) {
    auto bind = [&]<class T>(std::type_identity<T>) {
        source.Bind<T>([take](T number) { take(double(number)); });
        source.Bind<std::optional<T>>([take](std::optional<T> number) {
            if (number) take(double(*number));
        });
    };
    bind(std::type_identity<int>());
    bind(std::type_identity<int64_t>());
    bind(std::type_identity<float>());
    source.BindEnum([take](int number) { take(number); });
}

}
