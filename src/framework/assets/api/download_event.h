// Raised when the download of an archive or a picture has succeeded or failed.
#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

struct DownloadEvent : SingletonEvent<DownloadEvent> {
    Text Url;
    int Status = 0;  // the HTTP status
    size_t Bytes = 0;
    double Seconds = 0;
};

}
