// Binders for buttons that lead to features: whether the feature is locked, and where its button belongs.
#pragma once

namespace Lexaro {

void RegisterFeatureBinders();

}
