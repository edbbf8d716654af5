#include <benchmark/benchmark.h>

#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/test_server.h"

using namespace Kindrel;
using Config = NetworkRequestConfig;

// From the call that asks to its callback, with queue, signature, codec and the way back to the main thread; frames as fast
// as they come.
static void RequestToCallback(benchmark::State& state) {
    Testing::TestServer server;
    for (auto _ : state) {
        bool answered = false;
        server.Network()->QueueNetworkRequest(
            NetworkRequestFactory::CreateNetworkRequest(Config::Post("route", Make<StringResponse>()), [&](Ref<Response>) { answered = true; }));
        while (!answered) Frame::Step(0.0001);
    }
}
BENCHMARK(RequestToCallback)->Unit(benchmark::kMicrosecond);

// The main thread's part of a frame: asking for fifty things at once, and waiting for them.
static void FrameWithFiftyRequests(benchmark::State& state) {
    Testing::TestServer server;
    int underway = 0;
    for (auto _ : state) {
        while (underway < 50) {
            ++underway;
            server.Network()->QueueNetworkRequest(
                NetworkRequestFactory::CreateNetworkRequest(Config::Post("route", Make<StringResponse>()), [&](Ref<Response>) { --underway; }));
        }
        Frame::Step(0.0001);
    }
    while (underway > 0) Frame::Step(0.0001);
}
BENCHMARK(FrameWithFiftyRequests)->Unit(benchmark::kMicrosecond)->Iterations(2000);
