// What a room brings to the game, told once, in its register.cpp or wherever its views or its service are:
//
//   const Feature Features::Leagues{
//       .parts = RegisterLeagueViews,
//       .services = [] { CommonServiceFactory::Register<ILeaguesService, LeaguesService>(); },
//       .start = {{StartStage::LATE, Initialize<ILeaguesService>}},
//   };
//
// src/rooms.h lists them in the order in which each of these is done.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/common_service_factory.h"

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
void Initialize(Answer<> ready) { Service<S>()->Initialize(std::move(ready)); }

struct Feature {
    void (*parts)() = nullptr;     // what screen files may name
    void (*services)() = nullptr;  // who answers for its interfaces; its cards, and the popups one can navigate to
    void (*popups)() = nullptr;    // those that the server's rules can open
    std::initializer_list<StartStep> start = {};
};

// Enters the parts; the rest follows in the course of the start.
void RegisterFeatures(std::initializer_list<const Feature*> all);

}
