#pragma once

namespace Lexaro {

void RegisterEducationServices();

void RegisterCoaching();  // what screen files may name

}
