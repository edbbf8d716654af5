// What the chat's screens may name, and its services.
#pragma once

namespace Lexaro {

void RegisterChat();
void RegisterChatServices();
void InitializeChat();

void RegisterConversationView();
void RegisterMessageViews();
void RegisterUserSettings();

}
