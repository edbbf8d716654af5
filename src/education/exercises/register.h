#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature ExercisesFeature;

void RegisterExercises();  // what screen files may name

}
