#pragma once

namespace Lexaro {

void RegisterStore();
void RegisterStoreServices();

}
