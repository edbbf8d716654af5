// Lists all features of the game, in the order in which they are registered and started. See
// app/startup/api/feature.h for what a feature is made of.
#pragma once
#include "app/games/register.h"
#include "app/lobby/register.h"
#include "app/options/register.h"
#include "app/popups/register.h"
#include "app/startup/register.h"
#include "education/coaching/register.h"
#include "education/exercises/register.h"
#include "education/tutorial/register.h"
#include "education/welcome/register.h"
#include "engine/register.h"
#include "framework/assets/register.h"
#include "framework/binders/register.h"
#include "framework/mvvm/register.h"
#include "framework/shell/register.h"
#include "match/hud/boosts/register.h"
#include "match/hud/register.h"
#include "match/board/register.h"
#include "match/board/view/register.h"
#include "match/core/register.h"
#include "match/summary/register.h"
#include "metagame/challenges/register.h"
#include "metagame/collections/register.h"
#include "metagame/cosmetics/register.h"
#include "metagame/register.h"
#include "metagame/store/register.h"
#include "modes/adventures/register.h"
#include "modes/arenas/register.h"
#include "modes/blitz/register.h"
#include "modes/daily_puzzle/register.h"
#include "modes/events/register.h"
#include "modes/ladders/register.h"
#include "modes/leagues/register.h"
#include "modes/live/register.h"
#include "modes/masters/register.h"
#include "modes/minigames/register.h"
#include "modes/multiplayer/register.h"
#include "modes/round_extension/register.h"
#include "modes/showdown/register.h"
#include "modes/streamline/register.h"
#include "modes/tournaments/register.h"
#include "modes/variants/register.h"
#include "sdk/ads/register.h"
#include "sdk/care/register.h"
#include "social/chat/register.h"
#include "social/contacts/register.h"
#include "social/friends/register.h"
#include "social/inbox/register.h"
#include "social/invites/register.h"
#include "social/leaderboards/register.h"
#include "social/rooms/register.h"
#include "devtools/console/console.h"
#include "devtools/gallery/gallery.h"
#include "devtools/telemetry/register.h"

// Registers the engine first, then the parts of the framework, then the console and the gallery,
// and finally hands all features to RegisterFeatures in a single list. Registration belongs to the
// process that does it, so each forked process that needs the features calls this for itself:
// CheckNames and CheckAll do so, and so does the child in SpoiltScreens::Find. They call it before
// they load or check anything that depends on a feature.
inline void RegisterAllFeatures() {
    // These calls stand apart from the list below because the engine, the framework, the console
    // and the gallery have register functions of their own and aren't passed as features. They run
    // before any feature is registered, so features can build on them.
    Engine::RegisterEngine();
    Harbix::RegisterMvvm();
    Harbix::RegisterAssets();
    Harbix::RegisterBinders();
    Harbix::RegisterShell();
    Harbix::RegisterConsole();
    Lexaro::RegisterGallery();

    using namespace Lexaro;
    // The position in this list is the feature's place in the order, so moving an entry changes
    // what is already there when it is registered and started. A new feature needs both its header
    // above and its address here: with the header alone, everything compiles, but this call
    // doesn't register the feature.
    RegisterFeatures({
        &StartupFeature,
        &CareFeature,
        &TelemetryFeature,
        &PopupsFeature,
        &OptionsFeature,
        &MetagameFeature,
        &RuleDataFeature,
        &StoreFeature,
        &StreamlineFeature,
        &LobbyFeature,
        &MatchFeature,
        &BoardFeature,
        &BoardViewFeature,
        &BoostsFeature,
        &EventsFeature,
        &WelcomeFeature,
        &TutorialFeature,
        &BlitzFeature,
        &LaddersFeature,
        &MultiplayerFeature,
        &GamesFeature,
        &DailyPuzzleFeature,
        &ArenasFeature,
        &CollectionsFeature,
        &AdventuresFeature,
        &CoachingFeature,
        &ShowdownFeature,
        &SummaryFeature,
        &MatchAidsFeature,
        &CosmeticsFeature,
        &FriendsFeature,
        &InvitesFeature,
        &LeaderboardsFeature,
        &ContactsFeature,
        &ChatFeature,
        &GameRoomsFeature,
        &ChallengesFeature,
        &ExercisesFeature,
        &InboxFeature,
        &LeaguesFeature,
        &MastersFeature,
        &VariantsFeature,
        &MinigamesFeature,
        &RoundExtensionFeature,
        &LiveFeature,
        &TournamentsFeature,
        &AdsFeature,
    });
}
