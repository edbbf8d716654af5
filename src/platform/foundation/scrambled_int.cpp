#include "platform/foundation/scrambled_int.h"

#include "platform/foundation/random.h"

namespace Kindrel {

double ScrambledInt::Scramble(int value) {
    const double fraction = double(ThreadSafeRandom::Random().Next(1 << 20)) / (1 << 20);
    return double(value ^ Mask) + (value < 0 ? -fraction : fraction);
}

}
