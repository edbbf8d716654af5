#pragma once

namespace Lexaro {

void RegisterSummary();

}
