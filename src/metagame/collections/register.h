#pragma once

namespace Lexaro {

void RegisterCollections();
void RegisterCollectionsService();

// Its families of views, each in the file of that name.
void RegisterAlbumViews();
void RegisterDetailViews();
void RegisterPackViews();
void RegisterGachaViews();

}
