// The feature entry of the weekly exercise, which src/all_features.h lists.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ExercisesFeature;

void RegisterExercises();  // registers the components that screen files name

}
