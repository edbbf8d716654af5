// Finds the steps that a growing counter has reached, such as the milestones of a quest. The functions get a
// step's value by calling `at`; a step at 20 is reached when the counter is 20. If steps only know their
// distance from the previous one, WithValues finds their values.
//
//   auto won = Milestones::Reached(steps, [](auto& step) { return step->Milestone; }, before, now);
#pragma once
#include "platform/foundation/api/layers.h"

namespace Kindrel::Milestones {

// Returns the steps that the counter has reached on its way from `before` to `now`, or from the beginning if
// there is no `before`. A step at `before` itself isn't among them. They are sorted by value; steps with the
// same value keep their order.
template <class M, class At>
std::vector<M> Reached(const std::vector<M>& steps, At at, std::optional<int> before, int now) {
    std::vector<M> reached;
    std::ranges::copy_if(
        steps, std::back_inserter(reached),
        [&](int place) { return place <= now && (!before || place > *before); }, at);
    std::ranges::stable_sort(reached, {}, at);
    return reached;
}

// Returns the next step that the counter will reach, or null if there is none.
template <class M, class At>
const M* Next(const std::vector<M>& steps, At at, int now) {
    const M* next = nullptr;
    for (auto& step : steps) {
        if (at(step) > now && (!next || at(step) < at(*next))) next = &step;
    }
    return next;
}

// Returns each step with its value, which is the sum of the distances up to this step.
template <class M, class Distance>
std::vector<std::pair<M, int>> WithValues(const std::vector<M>& steps, Distance distanceOf) {
    std::vector<std::pair<M, int>> stepsWithValues;
    int value = 0;
    for (auto& step : steps) {
        value += distanceOf(step);
        stepsWithValues.emplace_back(step, value);
    }
    return stepsWithValues;
}

// The reverse of WithValues: returns each step with its distance from the previous one, sorted by value.
template <class M, class At>
std::vector<std::pair<M, int>> Distances(std::vector<M> steps, At at) {
    std::ranges::stable_sort(steps, {}, at);
    std::vector<std::pair<M, int>> distances;
    int previousValue = 0;
    for (auto& step : steps) {
        const int distance = at(step) - previousValue;
        previousValue = at(step);
        distances.emplace_back(step, distance);
    }
    return distances;
}

}
