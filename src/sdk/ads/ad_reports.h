// What is told of the adverts: each step to the collector of events, and the last one of every kind with an error report.
//
//   _reports.LoadRequested(AdType::REWARDED);
//   …
//   _reports.DisplayRequested(AdType::REWARDED, placement);
//   _reports.Displayed(AdType::REWARDED);
#pragma once
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/house_network.h"

namespace Harbix {

class AdReports {
public:
    AdReports();

    void Initialized() const;
    void ConsentChanged(bool granted) const;

    void LoadRequested(AdType type);
    void Loaded(AdType type);
    void LoadFailed(AdType type, const Text& reason);

    void DisplaySkipped(AdType type, const Placement& placement, const Text& reason);
    void DisplayRequested(AdType type, const Placement& placement);
    void WillDisplay(AdType type, const HouseAdvert& advert);
    void Displayed(AdType type);
    void DisplayFailed(AdType type, const Text& reason);
    void Clicked(AdType type);
    void Competition(AdType type, bool isOutbid) const;
    void Rewarded(AdType type);
    void Dismissed(AdType type);

    Text LastOf(AdType type) const;  // "14:05:09 - Status: WillShow | Network: house | Placement: store"

private:
    struct Report {
        DateTime Time;
        Text Status = "None", Placement, ItemId, FailReason;
        Text LoadId, DisplayId;  // of the attempts under way
        Text PlacementExtras;
        std::optional<DateTime> LoadBegan;
    };
    void Change(AdType type, const char* status);
    void Send(const char* event, AdType type, Value::Map facts) const;

    std::map<AdType, Report> _reports;
    bool _isSampled;
};

}
