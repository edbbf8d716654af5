// A feature is what a folder adds to the game. It is declared once, in the folder's register.cpp or next to
// its views or its service:
//
//   const Feature LeaguesFeature{
//       .parts = RegisterLeagues,
//       .services = [] { CommonServiceFactory::Register<ILeaguesService, LeaguesService>(); },
//       .start = {{StartStage::LATE, Initialize<ILeaguesService>}},
//       .links = {{TopLevelRoute::LEAGUES, NavigationViews::LOBBY_LEAGUES}},
//       .facts = {{"LeagueTier", [] { return Service<ILexaroProfileService>()->Self()->LeagueTierId; }}},
//   };
//
// src/all_features.h lists all features, in the order in which they are registered and started.
#pragma once
#include "base/answer.h"
#include "base/value.h"
#include "framework/shell/api/navigation_model.h"
#include "metagame/api/enums/feature_locks.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_route.h"

namespace Lexaro {

// The stages at which the start initialises services. After a retry or a restart of the client, services are
// initialised again. At GAMES, ASSETS and PROFILE, the start waits until they are ready.
enum class StartStage : uint8_t {
    ANONYMOUS,   // the server's address is known
    SESSION,     // signing in begins
    CONFIGURED,  // the server's settings are loaded
    USER,        // the player is signed in
    GAMES,       // the player's games are loaded
    ASSETS,      // archives can be loaded
    PROFILE,     // the player's profile is loaded
    LATE,        // for everything that the first screen doesn't need
    COMPLETE,    // the first screen is shown
};

struct StartStep {
    StartStage stage;
    void (*initialize)(Answer<> ready);
};

template <class S>
void Initialize(Answer<> ready) {
    Service<S>()->Initialize(std::move(ready));
}

// A place to which links can lead, such as "lexaroqz://LEAGUES".
struct Link {
    // What happens with the argument that follows the route. IGNORED: the view gets `id` instead. READ:
    // the view gets the argument, which also stays in the link for the page. TAKEN: the view gets it,
    // and it leaves the link.
    enum Argument : uint8_t { IGNORED, READ, TAKEN };

    TopLevelRoute route;
    NavigationViews view = NavigationViews::NONE;
    std::string_view id = "";  // tells the view what to show
    Argument argument = IGNORED;
    FeatureLocks lock = FeatureLocks::NONE;  // while it is locked, no button offers the link
    // If set, this function finds the place, for links that need more than a view and an id.
    Ref<NavigationModel> (*find)(const DeepLinkRoute& link, const Text& argument) = nullptr;
};

// Something about the player that the server's rules can ask for by its name.
struct Fact {
    std::string_view name;
    Value (*get)();

    template <class F>
    constexpr Fact(std::string_view name, F) : name(name), get([]() -> Value { return F()(); }) {}
};

struct Feature {
    void (*parts)() = nullptr;  // registers the components that screen files can use
    // Registers the folder's services, its cards in the lobby, and the popups to which players can go.
    void (*services)() = nullptr;
    void (*popups)() = nullptr;  // registers the popups that the server's rules can open
    std::initializer_list<StartStep> start = {};
    std::initializer_list<Link> links = {};
    std::initializer_list<Fact> facts = {};
};

// Registers the parts of all features. The rest follows in the course of the start.
void RegisterFeatures(std::initializer_list<const Feature*> all);

const Link* FindLink(TopLevelRoute route);  // null if no feature has it
const Fact* FindFact(const Text& name);     // null if no feature has it

}
