#pragma once

namespace Lexaro {

void RegisterShowdown();          // what screen files may name
void RegisterShowdownServices();  // with its card and its route

// Its families of views, each in the file of that name.
void RegisterShowdownPopups();
void RegisterShowdownStageViews();
void RegisterShowdownPlayViews();

}
