#pragma once

#include <functional>

/// Reads and decodes on another thread. The application waits for all such work when it ends.
void RunOnMediaWorker(std::function<void()> work);
