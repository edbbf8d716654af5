// Runs what all features bring to the start, and registers the services that must be there before.
#pragma once
#include "app/startup/api/feature.h"
#include "framework/mvvm/parallel_action_task.h"

namespace Lexaro {

void RegisterMain();         // called before everything else
void RegisterAllServices();  // of all features
void RegisterServerEvents();
void NameAllPopups();  // registers the popups that the server's rules can open

// Initialises the services of one stage, in the order of the features. With `awaited`, the start waits until
// they are ready.
void InitializeServices(StartStage stage);
void InitializeServices(StartStage stage, ParallelActionTask& awaited);

}
