// Reports what happens with adverts. Each step is sent to the collector of events. Error reports include
// the last step for each type of advert.
//
//   _reports->ReportLoadRequest(AdType::REWARDED, AdMediator::MAX);
//   …
//   _reports->ReportDisplayRequest(AdType::REWARDED, placement);
//   _reports->ReportDisplay(AdType::REWARDED);
#pragma once
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/house_network.h"

namespace Harbix {

// The result of an auction between two networks: which one has won, and what each advert would have earned.
struct AdCompetition {
    AdMediator Winner = AdMediator::NONE;
    double Revenue = 0, BidderRevenue = 0;
    double FloorPrice = 0;  // for 1,000 impressions
    Text Status = "rtb_enabled";
};

class AdReports {
public:
    AdReports();

    void ReportInitialization();
    void ReportConsent(bool granted);

    void ReportSkippedLoad(AdType type, const Text& detail, const Text& reason = "AD_DISABLED");
    void ReportLoadRequest(AdType type, AdMediator mediator, double floorPrice = 0, bool isRefresh = false);
    void ReportLoad(AdType type, AdMediator mediator, const HouseNetwork::Offer& offer);
    void ReportLoadFailure(AdType type, AdMediator mediator, const Text& reason);

    void ReportSkippedDisplay(
        AdType type, const Placement& placement, const Text& reason, const Text& detail);
    void ReportDisplayRequest(AdType type, const Placement& placement, bool isRefresh = false);
    void ReportCompetition(AdType type, const AdCompetition& competition);
    void ReportUpcomingDisplay(AdType type, AdMediator mediator);
    void ReportDisplay(AdType type);
    void ReportDisplayFailure(AdType type, const Text& reason);
    void ReportClick(AdType type);
    void ReportReward(AdType type);
    void ReportDismissal(AdType type, const Text& reason = "NONE", const Value::Map& more = {});

    Text LastStepOf(AdType type) const;  // "14:05:09 - Status: WillShow | Network: house | Placement: store"

private:
    struct Load {
        Text Id = "unknown";
        DateTime StartTime = DateTime::UtcNow();
        double FloorPrice = 0, Revenue = 0;
        Text Creative = "";
        bool IsRefresh = false;
    };
    // One attempt to show an advert. The next attempt replaces it.
    struct Display {
        Text Id{}, Placement{}, Extras{};
        bool IsRefresh = false;
        AdMediator Mediator = AdMediator::NONE;
        Load Loaded{};
        Text CompetitionId{};
        AdCompetition Competition{};
    };
    struct Report {
        DateTime Time = DateTime::UtcNow();
        Text Status = "None", Network{}, Placement{}, ItemId{}, FailReason{};
    };
    void RecordStep(AdType type, const char* status);
    bool IsReported(const Text& event) const;
    void SendEvent(const char* event, const Value::Map& facts);
    Value::Map LoadFacts(AdType type, const Load& load) const;
    Value::Map DisplayFacts(AdType type) const;
    Value::Map ShownFacts(AdType type) const;
    Value::Map AdvertFacts(AdType type) const;

    std::map<AdType, Report> _reports;
    std::map<std::pair<AdType, AdMediator>, Load> _loads;
    std::map<AdType, Display> _displays;
    bool _isSampled;  // whether this session reports more than the mandatory events
};

}
