// Counters whose digits roll into view, as on an odometer. Each digit is a reel. The component of the whole
// counter is also the reel of its last digit:
//
//   "ReelPreciseRackupMaster": {
//       "_lowerSlot": "A", "_upperSlot": "B", "_leftReels": ["../Tens"], "_isTimeBased": false},
//   "ReelRackupBinder": {"_countToRackup": ["/", "_coins"], "_rackupType": "FROM_CURRENT"}
#pragma once
#include "engine/label.h"
#include "engine/parts.h"
#include "framework/binders/binder_tables.h"

namespace Harbix {

enum class TimeType : int32_t { MILLISECONDS = 0, SECONDS = 1, MINUTES = 2, HOURS = 3, DAYS = 4, CUSTOM = 5 };
ENUM_NAMES(TimeType, MILLISECONDS, SECONDS, MINUTES, HOURS, DAYS, CUSTOM)

inline int64_t MillisecondsOf(TimeType unit) {
    // In the order of TimeType. A CUSTOM unit counts like a second.
    return std::array<int64_t, 6>{1, 1000, 60'000, 3'600'000, 86'400'000, 1000}[size_t(unit)];
}

// One digit. It consists of two labels as high as the node, so that the next digit can come in from above.
class ReelPreciseRackup : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ReelPreciseRackup, _lowerSlot, _upperSlot); }
    // The last argument says how far the next digit has come in, from 0 to 1.
    void ShowDigits(int digit, int next, float progress) {
        if (digit == next) progress = 0;
        PlaceDigit(*_lowerSlot, digit, -progress);
        PlaceDigit(*_upperSlot, next, 1 - progress);
    }

private:
    static void PlaceDigit(Label& slot, int digit, float bottom) {
        slot.text = Text(Concat(digit));
        slot.Rect()->anchorMin = Vec2(0, bottom);
        slot.Rect()->anchorMax = Vec2(1, bottom + 1);
    }
    Weak<Label> _lowerSlot, _upperSlot;
};

// Counts at an even speed. Shows a plain number, or a time in the units from _higherBlock down to
// _lowerBlock: 75 seconds are shown as 01 15.
class ReelPreciseRackupMaster : public ReelPreciseRackup {
public:
    static void Describe(PartFields& f) {
        ReelPreciseRackup::Describe(f);
        PART_FIELDS(f, ReelPreciseRackupMaster, _leftReels, _reelTimeMultiplier, _totalRackupTime,
            _isTimeBased, _higherBlock, _lowerBlock);
    }

    int64_t GetCurrent(TimeType type) const {
        return ShowsTime(type) ? int64_t(_current) * MillisecondsOf(_lowerBlock) / MillisecondsOf(type)
                               : int64_t(_current);
    }
    void SetInitialValue(TimeType type, int64_t value) {
        if (type == TimeType::CUSTOM) _isTimeBased = false;
        _target = ToSteps(type, value);
        _current = double(_target);
        ShowCurrent();
    }
    void RackupFromTo(TimeType type, int64_t from, int64_t to, Action<> onComplete) {
        SetInitialValue(type, from);
        _target = ToSteps(type, to);
        _onComplete = std::move(onComplete);
        double distance = double(_target) - _current;
        if (distance == 0) return FinishCount();
        _direction = distance > 0 ? 1 : -1;
        const bool hasTotalTime = !ShowsTime(type) && _totalRackupTime > 0;
        _reelTime =
            hasTotalTime ? _totalRackupTime / std::abs(distance) : double(MillisecondsOf(_lowerBlock)) / 1000;
    }
    void ChangeTarget(TimeType type, int64_t value) { _target = ToSteps(type, value); }
    bool IsOnGoing() const { return _direction != 0; }

protected:
    // If the target has changed, the count may already be beyond it. Then it ends at once.
    virtual void Advance(double seconds) {
        _current += seconds * _reelTimeMultiplier * _direction / _reelTime;
        if ((_current - double(_target)) * _direction >= 0) FinishCount();
    }
    void FinishCount() {
        _current = double(_target);
        _direction = 0;
        ShowCurrent();
        if (auto done = std::exchange(_onComplete, nullptr)) done();
    }

    double _current = 0;   // in steps of the last reel
    double _reelTime = 1;  // seconds for a step, if _reelTimeMultiplier is 1
    int64_t _target = 0;
    int _direction = 0;
    float _reelTimeMultiplier = 0.1f;

private:
    void OnCreated() override { ShowCurrent(); }
    void OnTick() override {
        if (!IsOnGoing()) return;
        Advance(Frame::Delta());
        ShowCurrent();
    }

    bool ShowsTime(TimeType type = TimeType::SECONDS) const {
        return _isTimeBased && type != TimeType::CUSTOM && _lowerBlock != TimeType::CUSTOM &&
            _higherBlock != TimeType::CUSTOM;
    }
    int64_t ToSteps(TimeType type, int64_t value) const {
        constexpr int64_t maxValue = 99'999'999'999;
        value = std::clamp<int64_t>(value, 0, maxValue);
        return ShowsTime(type) ? value * MillisecondsOf(type) / MillisecondsOf(_lowerBlock) : value;
    }
    // The digits to show, as one decimal number: 115 for 75 seconds.
    int64_t DigitsOf(int64_t steps) const {
        int64_t digits = 0, place = 1;
        for (int block = int(_lowerBlock); ShowsTime() && block < int(_higherBlock); ++block) {
            int64_t unitsInNext = MillisecondsOf(TimeType(block + 1)) / MillisecondsOf(TimeType(block));
            digits += steps % unitsInNext * place;
            steps /= unitsInNext;
            const bool areMilliseconds = unitsInNext > 100;  // they take three digits, all other units two
            place *= areMilliseconds ? 1000 : 100;
        }
        return digits + steps * place;
    }
    void ShowCurrent() {
        auto wholeSteps = int64_t(_current);
        int64_t currentDigits = DigitsOf(wholeSteps);
        int64_t nextDigits = DigitsOf(wholeSteps + 1);
        auto show = [&](ReelPreciseRackup& reel) {
            reel.ShowDigits(
                int(currentDigits % 10), int(nextDigits % 10), float(_current - double(wholeSteps)));
            currentDigits /= 10;
            nextDigits /= 10;
        };
        show(*this);
        for (auto& reel : _leftReels) show(*reel);
    }

    std::vector<Weak<ReelPreciseRackup>> _leftReels;  // the other digits, beginning with the tens
    // Seconds for a whole count of a plain number, however far it goes, if _reelTimeMultiplier is 1. Unless
    // it is positive, each step takes as long as a _lowerBlock.
    float _totalRackupTime = -1;
    bool _isTimeBased = true;
    TimeType _higherBlock = TimeType::MINUTES, _lowerBlock = TimeType::SECONDS;
    Action<> _onComplete;
};

}
