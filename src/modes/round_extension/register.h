#pragma once

namespace Lexaro {

void RegisterRoundExtension();
void RegisterRoundExtensionServices();

}
