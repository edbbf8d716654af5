// Asks for all frames while something moves: when its state comes on, or whenever it is enabled.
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
