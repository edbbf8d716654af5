#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

class IInboxService : public virtual IBaseService {
public:
    virtual void MarkDirtyCache() {}
    virtual bool HasArenaItem() const { return false; }  // the result of a tournament
};

}
