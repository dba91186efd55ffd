#pragma once

#include <array>
#include <cstddef>

/// A program's ways to the outside. One that fails never stops a show: its icon blinks.
enum class Connection { Usb, Network, ArtNet, Visualiser, RemoteServer, Sacn, Midi, Serial, Count };

/// Which of them have failed.
class ConnectionErrors {
public:
    bool &operator[](Connection connection) { return failed[size_t(connection)]; }
    bool operator[](Connection connection) const { return failed[size_t(connection)]; }
    bool Any() const { return failed != decltype(failed){}; }

private:
    std::array<bool, size_t(Connection::Count)> failed{};
};
