#include "platform/foundation/scrambled_int.h"

#include "platform/foundation/random.h"

namespace Kindrel {

double ScrambledInt::Scramble(int value) {
    static constexpr int steps = 1 << 20;
    const double fraction = double(ThreadSafeRandom::Random().Next(steps)) / steps;
    return double(value ^ Mask) + (value < 0 ? -fraction : fraction);
}

}
