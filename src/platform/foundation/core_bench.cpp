/*
 * Measures a service look-up and the raising of an event to ten handlers. DoNotOptimize keeps the
 * compiler from dropping the results.
 */
#include <benchmark/benchmark.h>

#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/domain_events.h"

using namespace Kindrel;

namespace {
struct Thing {
    int number = 1;
};
struct Happened {
    int number = 1;
};
}

// Takes less than 30 ns.
static void LookUp(benchmark::State& state) {
    // Thing isn't registered, so the first look-up makes it and later ones find it.
    Service<Thing> thing;
    for (auto _ : state) benchmark::DoNotOptimize(thing->number);
}
BENCHMARK(LookUp);

// Takes less than 200 ns.
static void RaiseToTenHandlers(benchmark::State& state) {
    int sum = 0;
    // Declared after sum, so it is destroyed before the number to which the handlers refer.
    Connections connections;
    for (int i = 0; i < 10; ++i) {
        connections +=
            DomainEvents::RegisterDomainEventHandler<Happened>([&](const Happened& e) { sum += e.number; });
    }
    for (auto _ : state) DomainEvents::Raise(Happened());
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(RaiseToTenHandlers);
