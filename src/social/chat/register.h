#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ChatFeature;

// Its families of views, each in a file of its own.
void RegisterConversationView();
void RegisterMessageViews();
void RegisterUserSettings();

}
