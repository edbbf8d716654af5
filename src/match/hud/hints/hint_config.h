// A hint as one of the server's data rules describes it. Its texts are keys of translations. A text without a
// translation is shown as it is.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "rules/play/api/enums/boosts.h"

namespace Harbix {

struct DynamicHintConfig : Record {
    Lexaro::HintsType HintType{};
    Base::Text Title, Text;
    float Delay = 0;  // seconds until it appears
    float Timeout = 0;  // seconds until it closes by itself; negative: it stays
    int StyleID = 0;
    Base::Text AnalyticsScreenName, AnalyticsEntityName;

    // Only for hints that call to action.
    Base::Text IconStyleID, CTADeeplinkPath, CTADeeplinkParams, CTAButtonLabel;
    bool ForceClick = false;  // a tap elsewhere doesn't close the hint
    bool ShowArrow = false;

    // Taken from the rule that contains the hint.
    bool IsCta = false;
    int FeatureId = 0, Priority = 0;
    std::vector<Base::Text> Triggers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
