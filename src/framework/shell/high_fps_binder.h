// Asks for the high frame rate for _duration seconds: when the observed state is switched on or, with
// _startOnEnable, whenever the component is enabled.
#pragma once
#include "framework/binders/state_binder_base.h"

namespace Harbix {

class HighFPSBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f);

private:
    void OnEnabled() override { OnBind(_startOnEnable); }
    void OnBind(bool state) override;

    float _duration = 0;  // seconds
    bool _startOnEnable = false;
};

}
