#pragma once

namespace Lexaro {

void RegisterCareServices();
void InitializeCareServices();  // once somebody is signed in

}
