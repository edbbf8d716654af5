#pragma once

namespace Lexaro {

void RegisterChallenges();     // what screen files may name
void RouteChallengePopups();  // once the services are registered

}
