#include "sdk/analytics/api/records/client_events.h"

namespace Kindrel {

const RecordType UserDataEvent::record = RecordType::Of<UserDataEvent>("UserDataEvent", nullptr, {
    {1, "UserId", &UserDataEvent::UserId},
});

}

namespace Harbix {

const RecordType AnalyticsEvent::record = RecordType::Of<AnalyticsEvent>("AnalyticsEvent", &UserDataEvent::record, {
    {101, "Timestamp", &AnalyticsEvent::Timestamp},
});

const RecordType MultipleDevicesDetectedEvent::record = RecordType::Of<MultipleDevicesDetectedEvent>("MultipleDevicesDetectedEvent", nullptr, {
    {1, "QuellonToken", &MultipleDevicesDetectedEvent::QuellonToken},
});

}
