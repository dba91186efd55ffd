#pragma once

#include "tests/harness/network.h"
#include "tests/harness/program.h"

/// A computer without its address has no network: it hasn't come up yet, or a cable was pulled.
inline void TakeAddress(const CProgramUnderTest &program) {
    program.OnItsComputer([&] { TestNetwork::Configure("address del " + program.Address() + "/24 dev eth0\n"); });
}
inline void GiveAddress(const CProgramUnderTest &program) {
    program.OnItsComputer([&] {
        TestNetwork::Configure("address add " + program.Address() +
                               "/24 broadcast 10.0.0.255 dev eth0\nroute replace default dev eth0\n");
    });
}
