#pragma once

namespace Lexaro {

void RegisterVariants();
void RegisterGameTypeEntryService();

void RegisterGameTypeViews();

}
