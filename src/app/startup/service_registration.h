// What the start does with the features of all rooms, and the services that are there before it.
#pragma once
#include "app/startup/api/feature.h"
#include "framework/mvvm/parallel_action_task.h"

namespace Lexaro {

void RegisterMain();      // before anything else runs
void RegisterAllServices();  // of all features
void RegisterServerEvents();
void NamePopups();                                       // those that the server's rules can open

// In the order of the features. With `awaited` the start waits for their answers.
void InitializeServices(StartStage stage);
void InitializeServices(StartStage stage, ParallelActionTask& awaited);

}
