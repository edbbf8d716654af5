// Binders that format numbers, roll digits to a number, and tell the program's version and platform.
#include "base/culture.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/number_source.h"
#include "framework/binders/register.h"
#include "framework/binders/tweener.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/device_info.h"

namespace Harbix {

namespace {

// ---- Formatted numbers ----

enum class Format : int32_t {
    UNDEFINED = 0,
    CUSTOM = 1,
    COMMA_SEPARATED = 2,
    SHORT_NUMBERS_NO_DECIMALS = 3,
    SHORT_NUMBERS_ONE_DECIMALS = 4,
    SHORT_NUMBERS_TWO_DECIMALS = 5
};
ENUM_NAMES(Format, UNDEFINED, CUSTOM, COMMA_SEPARATED, SHORT_NUMBERS_NO_DECIMALS, SHORT_NUMBERS_ONE_DECIMALS,
    SHORT_NUMBERS_TWO_DECIMALS)

class NumberStringFormatBinder final : public ObservableBehaviour, public IShowsNumber {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, NumberStringFormatBinder, _numberInput, _format, _customFormatStr, _customFormat);
    }
    float ShownNumber() const override { return _currentValue; }
    // Numbers from the binding and from callers of IShowsNumber both come through here, which
    // keeps ShownNumber and the text in step.
    void ShowNumber(float number) override {
        _currentValue = number;
        _stringOutput.Set(FormatNumber(number));
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _stringOutput); }
    void OnCreated() override {
        _numberInput.Bind<int>([this](int number) { ShowNumber(float(number)); });
        _numberInput.Bind<float>([this](float number) { ShowNumber(number); });
    }
    Text FormatNumber(double number) const {
        auto& culture = Culture::Current();
        switch (_format) {
            case Format::CUSTOM: {
                // The format is chosen anew for each number, so a change of _customFormat shows
                // with the next number, not at once.
                const Text format = _customFormat.GetValueOr(_customFormatStr);
                return culture.FormatNumber(number, format.Or("").View());
            }
            case Format::SHORT_NUMBERS_NO_DECIMALS: return FormatShort(number, "#,#");
            case Format::SHORT_NUMBERS_ONE_DECIMALS: return FormatShort(number, "#,#.#");
            case Format::SHORT_NUMBERS_TWO_DECIMALS: return FormatShort(number, "#,#.##");
            // UNDEFINED and COMMA_SEPARATED both end here, as does a value outside the
            // enumeration.
            default: return culture.FormatNumber(number, "N0");
        }
    }
    // The localized suffix follows the divided number: with one decimal, 2,500,000 becomes 2.5 and
    // the suffix for millions. Millions must be tested first, because they would pass the test for
    // thousands too. Numbers below 1,000, and so all negative ones, are written in full without
    // decimals.
    static Text FormatShort(double number, std::string_view format) {
        auto& culture = Culture::Current();
        if (number >= 1'000'000) {
            return Concat(
                culture.FormatNumber(number / 1'000'000, format), "SHORT_MILLION_FORMAT"_text.Localize());
        }
        if (number >= 1'000) {
            return Concat(
                culture.FormatNumber(number / 1'000, format), "SHORT_THOUSAND_FORMAT"_text.Localize());
        }
        return culture.FormatNumber(number, "N0");
    }
    ObserverOf<int, float> _numberInput;
    Format _format = Format::UNDEFINED;
    Text _customFormatStr;
    ObserverOf<Text> _customFormat;  // if set, used instead of _customFormatStr
    float _currentValue = 0;
    Observable<Text> _stringOutput;
};

// ---- Rolling digits ----

// Shows the last four digits of a number. They roll as on an odometer: each digit makes as many whole turns
// as the change of the number requires.
class SpeedometerRackupControl final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, SpeedometerRackupControl, _totalInt, _startingScore, _onComplete,
            _tweenDelayBetweenDigits, _tweenDigitRackUpTime, _tweenEquation);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _countUnits, _countTens, _countHundreds, _countThousands);
    }
    // The tweeners must exist before the number is bound, since RollTo uses one for each digit, at
    // the digit's own index.
    void OnStarted() override {
        for (auto& tweener : _tweeners) tweener = &node->Add<Tweener>().SetEquation(_tweenEquation);
        // The cast drops any fraction, so 12.9 rolls to 12.
        BindNumber(_totalInt, [this](double total) { RollTo(int64_t(total)); });
        _startingScore.Bind<Text>([this](const Text& text) {
            // A text that is no number, or a negative one, counts as 0. The score 42 gives the
            // digits 2, 4, 0 and 0, from the units up, so leading zeros are shown.
            int64_t score = std::max<int64_t>(ParseNumber<int>(text).value_or(0), 0);
            for (auto* digit : Digits()) {
                digit->Set(Text(Concat(score % 10)));
                score /= 10;
            }
        });
    }
    static constexpr size_t DigitCount = 4;
    // The order, units first, must stay as it is: the loops that use it split off the lowest digit
    // of the number first.
    std::array<Observable<Text>*, DigitCount> Digits() {
        return {&_countUnits, &_countTens, &_countHundreds, &_countThousands};
    }
    // Going from 1200 to 1234 is a change of 34, so the units make 3 whole turns and roll from 0
    // to 34, which ends on the digit 4. The tens roll from 0 to 3 without a whole turn, as 34 /
    // 100 is 0. If the number falls, the turns are limited to 0 and each digit goes straight to
    // its new value.
    void RollTo(int64_t total) {
        int64_t change = total - _lastTotal;
        _lastTotal = total;
        _tweenCount = 0;
        // _lastTotal has been updated by now, so the change to the next number is measured from
        // this one although it was never shown.
        if (total <= 0) return;  // the last number stays in sight
        int64_t remainingNumber = total;
        for (size_t i = 0; i < DigitCount; ++i) {
            // From here on, `change` is the number of whole turns of this digit. The thousands make none.
            change = i + 1 < DigitCount ? change / 10 : 0;
            auto* digit = Digits()[i];
            // Starts from the digit in sight, which may be one that an unfinished roll has
            // reached.
            int from = ParseNumber<int>(digit->Value()).value_or(0);
            // Leaves out leading digits that already show 0. A digit that is no longer needed
            // still rolls to 0, like the hundreds on the way from 100 to 99. Skipping the division
            // below does no harm, since the remaining number is 0.
            if (remainingNumber == 0 && from == 0) continue;
            ++_tweenCount;
            // The delay grows with the place of the digit: at 0.2 seconds, the units start at
            // once, the tens after 0.2 and the thousands after 0.6 seconds.
            _tweeners[i]
                ->Tween(_tweenDigitRackUpTime, _tweenDelayBetweenDigits * float(i))
                .StartToEnd(float(from), float(remainingNumber % 10 + 10 * std::max<int64_t>(change, 0)))
                .SetUpdateDelegate([tweener = _tweeners[i], digit = Weak<Observable<Text>>(digit)] {
                    if (tweener && digit) {
                        // The tweened value counts through the whole turns, and its last digit is
                        // the one to show: 12.6 is rounded to 13 and shows 3.
                        const auto number = SaturatedInt<int64_t>(RoundEven(tweener->Value()));
                        digit->Set(Text(Concat(number % 10)));
                    }
                })
                .SetCompleteDelegate([self = Weak<SpeedometerRackupControl>(this)] {
                    if (!self) return;
                    // Digits finish at different times because of their delays, so the action
                    // waits for the one that brings the count to 0.
                    --self->_tweenCount;
                    if (self->_tweenCount <= 0) self->_onComplete.InvokeAction();
                });
            remainingNumber /= 10;
        }
    }
    NumberObserver _totalInt;
    ObserverOf<Text> _startingScore;  // shown at once, without rolling
    ActionObserver _onComplete;
    float _tweenDelayBetweenDigits = 0.2f, _tweenDigitRackUpTime = 0.3f;  // seconds
    EquationEnum _tweenEquation = EquationEnum::QuadEaseOut;
    Observable<Text> _countUnits{"0"}, _countTens{"0"}, _countHundreds{"0"}, _countThousands{"0"};
    std::array<Weak<Tweener>, DigitCount> _tweeners;
    int64_t _lastTotal = 0;
    int _tweenCount = 0;  // digits that are still rolling
};

// ---- Version and platform ----

class VersionCompareBinder final : public ObservableBehaviour {
public:
    enum class CompareMode : int32_t {
        EQUAL = 0,
        EQUAL_OR_GREATER = 1,
        GREATER = 2,
        MINOR = 3,
        EQUAL_OR_MINOR = 4
    };
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _output); }
    // The comparison is made when the component is enabled, and its result stands until the next
    // time.
    void OnEnabled() override {
        auto numbersOf = [](const Text& version) {
            std::vector<int> numbers;
            for (auto& part : Split(version.Or("").View(), ".")) {
                // Parts are compared as numbers, so "1.10" comes after "1.9". A part that is no
                // number counts as 0.
                numbers.push_back(ParseNumber<int>(part).value_or(0));
            }
            return numbers;
        };
        // A version with more parts is the greater one: "1.2" comes before "1.2.0".
        _output.Set(Matches(numbersOf(Service<DeviceInfo>()->Version) <=> numbersOf(compareVersion)));
    }
    // The order is that of the device's version relative to compareVersion, so GREATER holds if
    // the device reports 1.3 and compareVersion is 1.2. MINOR means lower.
    bool Matches(std::strong_ordering order) const {
        using enum CompareMode;
        switch (compareMode) {
            case EQUAL: return order == 0;
            case EQUAL_OR_GREATER: return order >= 0;
            case GREATER: return order > 0;
            case MINOR: return order < 0;
            case EQUAL_OR_MINOR: return order <= 0;
        }
        // Reached only if compareMode holds a value outside the enumeration.
        return false;
    }
    CompareMode compareMode = CompareMode::EQUAL;
    Text compareVersion;
    Observable<bool> _output;
};
ENUM_NAMES(VersionCompareBinder::CompareMode, EQUAL, EQUAL_OR_GREATER, GREATER, MINOR, EQUAL_OR_MINOR)
void VersionCompareBinder::Describe(PartFields& f) {
    // The body stands outside the class so that it comes after ENUM_NAMES, which can name
    // CompareMode only once the class has been defined.
    PART_FIELDS(f, VersionCompareBinder, compareMode, compareVersion);
}

class DevicePlatformBinder final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _platform); }
    // Read once at the start, since the platform doesn't change while the program runs.
    void OnStarted() override { _platform.Set(Service<DeviceInfo>()->Platform); }
    Observable<decltype(DeviceInfo::Platform)> _platform;
};

}

void RegisterNumberFormats() {
    REGISTER_PARTS(
        NumberStringFormatBinder, SpeedometerRackupControl, VersionCompareBinder, DevicePlatformBinder);
}

}
