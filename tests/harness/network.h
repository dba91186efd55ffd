#pragma once

#include <QString>

/// A network that exists for one test program alone. The test moves into it before its first thread starts;
/// every program that it starts is a computer of its own there, plugged into the same switch.
/// So fixed ports never collide, programs find each other by broadcast, the test can play devices,
/// and nothing leaves the machine. It vanishes with the test.
namespace TestNetwork {

/// The test's own address. Started programs have 10.0.0.2, 10.0.0.3 and so on.
inline const QString kTestAddress = QStringLiteral("10.0.0.1");

/// Works as root and as an ordinary user. Throws std::runtime_error where the system allows no namespaces.
void Enter();

/// The open file of a new computer's network namespace; the caller closes it. `address` receives its address.
int AddComputer(QString *address);

/// Runs lines of the ip command where the calling thread lives: "link set eth0 down". Throws std::runtime_error when
/// one fails.
void Configure(const QString &lines);
/// Pulls the plug of a computer out of the switch, or puts it back. The computer keeps its address.
void Plug(const QString &address, bool isIn);

}  // namespace TestNetwork
