#pragma once

namespace Lexaro {

void RegisterMetagame();

}
