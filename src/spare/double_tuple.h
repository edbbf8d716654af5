// A pair of values, such as a board as text for the word search, or two results.
#pragma once

namespace Kindrel {

template <class T1, class T2>
struct DoubleTuple {
    T1 Item1;
    T2 Item2;
    bool BlankTilesHasScore = true;
};

}
