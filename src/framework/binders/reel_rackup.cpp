/*
 * Connects a bound number to a ReelPreciseRackupMaster. The binder only chooses where a count
 * starts and ends; the master then advances it on its own ticks and calls back when it arrives,
 * which triggers the bound action.
 */
#include "framework/binders/reel_rackup.h"

#include "base/numbers.h"
#include "engine/label.h"
#include "engine/parts.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/number_source.h"
#include "framework/binders/register.h"

namespace Harbix {

namespace {

enum class RackupType : int32_t { DOWN_TO_ZERO = 0, UP_FROM_ZERO = 1, TO_CURRENT = 2, FROM_CURRENT = 3 };
ENUM_NAMES(RackupType, DOWN_TO_ZERO, UP_FROM_ZERO, TO_CURRENT, FROM_CURRENT)

// Starts a count for each new number. If a count is under way, the number becomes its new target.
class ReelRackupBinder final : public WithTarget<Component, ReelPreciseRackupMaster> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_component");
        PART_FIELDS(f, ReelRackupBinder, _countToRackup, _onComplete, _inputType, _rackupType);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        // Casting a double beyond the range of int64_t is undefined behaviour, so the number is
        // saturated first.
        BindNumber(
            _countToRackup, [this](double number) { StartCount(SaturatedInt<int64_t>(RoundEven(number))); });
    }
    void StartCount(int64_t count) {
        // The callback of the running count stays in place, so a count whose target changes on the
        // way still completes just once.
        if (_target->IsOnGoing()) return _target->ChangeTarget(_inputType, count);
        const bool involvesZero =
            _rackupType == RackupType::DOWN_TO_ZERO || _rackupType == RackupType::UP_FROM_ZERO;
        int64_t otherEnd = involvesZero ? 0 : _target->GetCurrent(_inputType);
        bool leadsToCount =
            _rackupType == RackupType::UP_FROM_ZERO || _rackupType == RackupType::FROM_CURRENT;
        // With a number of 50 and a counter at 20, DOWN_TO_ZERO runs from 50 to 0, UP_FROM_ZERO
        // from 0 to 50, TO_CURRENT from 50 to 20 and FROM_CURRENT from 20 to 50.
        const int64_t from = leadsToCount ? otherEnd : count;
        const int64_t to = leadsToCount ? count : otherEnd;
        // If both ends are equal, Complete is called before this returns.
        _target->RackupFromTo(_inputType, from, to, {this, &ReelRackupBinder::Complete});
    }
    void Complete() { _onComplete.InvokeAction(); }

    NumberObserver _countToRackup;
    ActionObserver _onComplete;
    TimeType _inputType = TimeType::CUSTOM;
    RackupType _rackupType{};
};

}

void RegisterReelRackup() {
    REGISTER_PARTS(ReelPreciseRackup, ReelPreciseRackupMaster, ReelRackupBinder);
}

}
