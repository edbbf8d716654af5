// What the server's rules may show, by name. Names ignore case.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

class DynamicGamePopupConfig;
class NativePopupContent;

class IDynamicContentRuleService : public virtual IBaseService {
public:
    virtual void RegisterGamePopup(const Text& /*id*/, Ref<DynamicGamePopupConfig>) {}  // the first for a name stays
    virtual void RegisterNativePopup(const Text& /*id*/, Ref<NativePopupContent>) {}    // the last one does
    virtual Ref<DynamicGamePopupConfig> GetRegisteredPopup(const Text& /*id*/) const { return nullptr; }
};

}
