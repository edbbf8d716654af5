// A hint as one of the server's data rules describes it. Its texts are keys, or stand for themselves.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "rules/play/api/enums/boosts.h"

namespace Harbix {

struct DynamicHintConfig : Record {
    Lexaro::HintsType HintType{};
    Base::Text Title, Text;
    float Delay = 0;    // seconds
    float Timeout = 0;  // after that, until it goes by itself; negative: it stays
    int StyleID = 0;
    Base::Text AnalyticsScreenName, AnalyticsEntityName;

    // What one has that calls to action
    Base::Text IconStyleID, CTADeeplinkPath, CTADeeplinkParams, CTAButtonLabel;
    bool ForceClick = false;  // a tap elsewhere does not close it
    bool ShowArrow = false;

    // From its rule
    bool IsCta = false;
    int FeatureId = 0, Priority = 0;
    std::vector<Base::Text> Triggers;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
