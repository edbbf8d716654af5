#pragma once
#include "platform/foundation/api/layers.h"

namespace Harbix {

// One page of a question to the server.
template <class T>
struct PagedList {
    std::vector<T> Items;
    int Total = 0;  // on all pages
};

}
