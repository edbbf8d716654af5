#pragma once
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

// An archive or a picture has come from the network, or has failed to.
struct DownloadEvent : SingletonEvent<DownloadEvent> {
    Text Url;
    int Status = 0;
    size_t Bytes = 0;
    double Seconds = 0;
};

}
