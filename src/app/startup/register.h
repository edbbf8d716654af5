#pragma once

namespace Lexaro {

void RegisterStartup();

}
