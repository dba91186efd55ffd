// Plays the library of the colour broadcast: it sends one frame of colours from a thread of its own. It refuses to
// start while BROADCAST_REFUSES is set, and notes the calls that it got in BROADCAST_CALLS.
#include <cstdint>
#include <cstdlib>
#include <string>
#include <thread>

namespace {

struct Guid {
    uint8_t bytes[16];
};

void Note(const char *call) {
    const char *before = getenv("BROADCAST_CALLS");
    setenv("BROADCAST_CALLS", (std::string(before ? before : "") + call + ' ').c_str(), 1);
}

}  // namespace

extern "C" {

int Init(Guid /*application*/) {
    Note("Init");
    return getenv("BROADCAST_REFUSES") ? 1 : 0;
}

int RegisterEventNotification(int (*callback)(int, void *)) {
    Note("Register");
    std::thread([callback] {
        uint32_t colors[] = {0x000000ff, 0x7700ff00, 0x00ff0000, 0x00030201, 0x00ffffff};
        callback(2, reinterpret_cast<void *>(1));
        callback(1, colors);
        callback(1, nullptr);
    }).join();
    return 0;
}

int UnRegisterEventNotification() {
    Note("UnRegister");
    return 0;
}

int UnInit() {
    Note("UnInit");
    return 0;
}
}
