#pragma once

namespace Lexaro {

void RegisterVanityService();
void RegisterCharmsService();

void RegisterCosmetics();  // what screen files may name

}
