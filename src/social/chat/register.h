// The feature for chats: their views and services.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ChatFeature;

// Each registers the views of one source file.
void RegisterConversationView();
void RegisterMessageViews();
void RegisterUserSettings();

}
