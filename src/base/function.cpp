#include "base/function.h"

namespace Base::Detail {

void HeldCall::Release() {
    if (_call->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete _call;
}

HeldCall::Call& HeldCall::ThrowEmpty() { throw NullReference("An empty function was called"); }

}
