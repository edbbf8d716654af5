#pragma once

namespace Lexaro {

void RegisterTutorial();

}
