// One page of a list that the server returns in pages.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Harbix {

template <class T>
struct PagedList {
    std::vector<T> Items;
    int Total = 0;  // items on all pages
};

}
