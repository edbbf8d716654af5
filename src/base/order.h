#pragma once

namespace Base {

// −1, 0 or 1, as a CompareTo answers.
constexpr int Sign(std::weak_ordering order) {
    return (order > 0) - (order < 0);
}

}
