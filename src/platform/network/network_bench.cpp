#include <benchmark/benchmark.h>

#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/testing.h"

using namespace Kindrel;
using Config = NetworkRequestConfig;

// The time from queueing a request to its callback. This includes the queue, the signature, encoding and
// decoding, and the way back to the main thread. The frames follow each other without a pause.
static void RequestToCallback(benchmark::State& state) {
    Testing::PretendServer server;
    for (auto _ : state) {
        bool answered = false;
        server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            TypedRequest<void>{Config::Post("route", Make<StringResponse>())},
            [&](Ref<Response>) { answered = true; }));
        while (!answered) Frame::Step(0.0001);
    }
}
BENCHMARK(RequestToCallback)->Unit(benchmark::kMicrosecond);

// The CPU time of the main thread for 50 requests: for queueing them in one frame, and for the longest of the
// frames until all are answered.
static void FiftyRequests(benchmark::State& state) {
    auto cpuMicroseconds = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e6 + double(time.tv_nsec) * 1e-3;
    };
    Testing::PretendServer server;
    double queueing = 0, longest = 0;
    for (auto _ : state) {
        int underway = 50;
        double worst = 0;
        double start = cpuMicroseconds();
        for (int i = 0; i < 50; ++i) {
            server.Network()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
                TypedRequest<void>{Config::Post("route", Make<StringResponse>())},
                [&](Ref<Response>) { --underway; }));
        }
        queueing += cpuMicroseconds() - start;
        start = cpuMicroseconds();
        while (underway > 0) {
            Frame::Step(0.0001);
            worst = std::max(worst, cpuMicroseconds() - start);
            start = cpuMicroseconds();
        }
        longest += worst;
    }
    state.counters["making and queueing them, µs"] =
        benchmark::Counter(queueing, benchmark::Counter::kAvgIterations);
    state.counters["longest frame, µs"] = benchmark::Counter(longest, benchmark::Counter::kAvgIterations);
}
BENCHMARK(FiftyRequests)->Unit(benchmark::kMicrosecond);
