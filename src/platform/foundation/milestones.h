// Steps along a counter: which has a value reached, which comes next? `at` says where a step stands; with 20, the step at 20
// is reached. Steps that say how far they lie behind the one before are placed first.
//
//   auto won = Milestones::Reached(steps, [](auto& step) { return step->Milestone; }, before, now);
#pragma once
#include "platform/foundation/api/layers.h"

namespace Kindrel::Milestones {

// The newly reached ones; all that are reached without a value before. In their order along the counter; of equal ones the first stays first.
template <class M, class At>
std::vector<M> Reached(const std::vector<M>& steps, At at, std::optional<int> before, int now) {
    std::vector<M> reached;
    std::ranges::copy_if(
        steps, std::back_inserter(reached),
        [&](int place) { return place <= now && (!before || place > *before); }, at);
    std::ranges::stable_sort(reached, {}, at);
    return reached;
}

// The lowest that is still ahead; null at the end.
template <class M, class At>
const M* Next(const std::vector<M>& steps, At at, int now) {
    const M* next = nullptr;
    for (auto& step : steps) {
        if (at(step) > now && (!next || at(step) < at(*next))) next = &step;
    }
    return next;
}

// Where each stands, from its distance to the one before.
template <class M, class Distance>
std::vector<std::pair<M, int>> Place(const std::vector<M>& steps, Distance distance) {
    std::vector<std::pair<M, int>> placed;
    int at = 0;
    for (auto& step : steps) placed.emplace_back(step, at += distance(step));
    return placed;
}

// And back, in their order along the counter.
template <class M, class At>
std::vector<std::pair<M, int>> Distances(std::vector<M> steps, At at) {
    std::ranges::stable_sort(steps, {}, at);
    std::vector<std::pair<M, int>> distances;
    int before = 0;
    for (auto& step : steps) distances.emplace_back(step, at(step) - std::exchange(before, at(step)));
    return distances;
}

}
