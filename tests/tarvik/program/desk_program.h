#pragma once

#include <functional>

#include "tests/harness/program.h"
#include "tests/tarvik/support/show_builder.h"

/// The desk as its user has it, with settings and shows that a test writes for it. The pages of its wizard are off.
class CDeskProgram : public CProgramUnderTest {
public:
    static constexpr quint8 kRed = 200;

    CDeskProgram();

    /// Changes what the next start reads.
    void Configure(const std::function<void(COptionsStore &)> &change);
    /// From the next start on, it plays to Art-Net alone and serves remotes.
    void JoinNetwork();
    /// Saves a show where the desk is started.
    void WriteShow(const QString &name, const std::function<void(ShowBuilder &)> &fill);
    /// One with a scene that lets the first channel rise to kRed within a second, and fall as slowly.
    void WriteFadingShow(const QString &name);
    /// Starts the program and waits until the desk is there.
    void StartDesk(const QStringList &arguments = {}, const QString &title = "^Tarvik - ");

    /// Opens the dialog for adding fixtures, if it isn't there, and patches some of this profile.
    void Patch(const QString &profile, int count);
    /// Waits for it, presses the key, and waits until it has gone. Another one with the same
    /// title may follow.
    void CloseDialog(const QString &title, const QString &key);
};
