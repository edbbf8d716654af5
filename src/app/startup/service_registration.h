// Who answers for each service of the client, and when it is initialised. The start-up reads it from top to bottom;
// whoever builds a service that is still absent puts its class into its line.
#pragma once
#include "framework/mvvm/parallel_action_task.h"

namespace Lexaro {

void RegisterMain();                                   // before anything else runs
void RegisterCoreClient();
void RegisterServerEvents();
void RegisterRules(const std::filesystem::path& data);  // what games are played by; throws when its files are missing

// Again after a retry and after each soft restart. The start waits only for what is added to `awaited`.
void InitializeAnonymous();                              // the server's address is known
void InitializeSession();                                // signing in begins
void InitializeConfigured();                             // the server's settings are there
void InitializeForUser();                                // somebody is signed in
void InitializeForGames(ParallelActionTask& awaited);    // his games are known
void InitializeAssets(ParallelActionTask& awaited);      // archives can be loaded
void InitializeForProfile(ParallelActionTask& awaited);  // his profile is there
void InitializeLate();                                   // what the first screen can do without
void InitializeComplete();                               // the first screen is shown

}
