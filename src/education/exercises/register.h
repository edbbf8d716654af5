#pragma once

namespace Lexaro {

void RegisterExerciseService();

void RegisterExercises();  // what screen files may name

}
