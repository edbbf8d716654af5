// What a room brings to the game, told once, in its register.cpp or wherever its views or its service are:
//
//   const Feature LeaguesFeature{
//       .parts = RegisterLeagueViews,
//       .services = [] { CommonServiceFactory::Register<ILeaguesService, LeaguesService>(); },
//       .start = {{StartStage::LATE, Initialize<ILeaguesService>}},
//       .links = {{TopLevelRoute::LEAGUES, NavigationViews::LOBBY_LEAGUES}},
//       .facts = {{"LeagueTier", [] { return Service<ILexaroProfileService>()->Self()->LeagueTierId; }}},
//   };
//
// src/rooms.h lists them in the order in which each of these is done.
#pragma once
#include "base/answer.h"
#include "base/value.h"
#include "framework/shell/api/navigation_model.h"
#include "metagame/api/enums/feature_locks.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_route.h"

namespace Lexaro {

// When the start initialises a service; again after a retry and after each soft restart.
enum class StartStage : uint8_t {
    ANONYMOUS,   // the server's address is known
    SESSION,     // signing in begins
    CONFIGURED,  // the server's settings are there
    USER,        // somebody is signed in
    GAMES,       // his games are known; the start waits for the answers, as at the next two
    ASSETS,      // archives can be loaded
    PROFILE,     // his profile is there
    LATE,        // what the first screen can do without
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

// A place that links name: "lexaroqz://LEAGUES".
struct Link {
    enum Argument : uint8_t { IGNORED, READ, TAKEN };

    TopLevelRoute route;
    NavigationViews view = NavigationViews::NONE;
    std::string_view id = "";                // which of those in that view
    // or the link says which; what is only read the page can take for itself
    Argument argument = IGNORED;
    FeatureLocks lock = FeatureLocks::NONE;  // until then no button offers it
    // where the view depends on more
    Ref<NavigationModel> (*find)(const DeepLinkRoute& link, const Text& argument) = nullptr;
};

// What the server's rules can ask about the player by name.
struct Fact {
    std::string_view name;
    Value (*get)();

    template <class F>
    constexpr Fact(std::string_view name, F) : name(name), get([]() -> Value { return F()(); }) {}
};

struct Feature {
    void (*parts)() = nullptr;     // what screen files may name
    // who answers for its interfaces; its cards, and the popups one can navigate to
    void (*services)() = nullptr;
    void (*popups)() = nullptr;    // those that the server's rules can open
    std::initializer_list<StartStep> start = {};
    std::initializer_list<Link> links = {};
    std::initializer_list<Fact> facts = {};
};

// Enters the parts; the rest follows in the course of the start.
void RegisterFeatures(std::initializer_list<const Feature*> all);

const Link* FindLink(TopLevelRoute route);  // null where no feature has it
const Fact* FindFact(const Text& name);

}
