// Turns the result of <=> into a number.
#pragma once

namespace Base {

// Returns −1, 0 or 1.
constexpr int Sign(std::weak_ordering order) {
    return (order > 0) - (order < 0);
}

}
