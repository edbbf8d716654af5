// Services of the client that nobody calls yet, so that their interfaces are still empty. Whoever is the first to need one
// declares it in its room's api/, registers it in service_registration.cpp, and takes it off this list.
#pragma once
#include "platform/foundation/common_service_factory.h"

namespace Lexaro::Later {

template <class Name>
struct Interface {};

template <class... Names>
struct List {
    template <class Registry>
    static void RegisterIn() { (Registry::template Register<Interface<Names>, Kindrel::Absent<Interface<Names>>>(), ...); }
};

using Services = List<
    // Adverts
    struct IAdsBannerService, struct IAdsSupplyOpportunityService, struct IAdsDynamicConfigService,
    // Reports and diagnostics
    struct ILexaroFirebaseAnalyticsService, struct IDatadogConfigService,
    struct IGdprService, struct IEventDataNetworkModule,
    // The device
    // Other players
    struct IGiftingService, struct IViralFriendInviteService,
    struct ISocialLeaderboardsDataProviderService>;

}
