#pragma once

#include <QApplication>

/// The application object of every program of the suite: one style, sharp pictures on fine screens, windows that stay
/// on a screen, and a wheel that only scrolls. The program folder becomes the current one.
class CSuiteApplication : public QApplication {
public:
    CSuiteApplication(int &argc, char **argv);

    /// The first argument. One that named a file in the folder where the program was started is an absolute path.
    QString LaunchText() const { return launchText; }

private:
    QString launchText;
};
