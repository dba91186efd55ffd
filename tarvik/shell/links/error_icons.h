#pragma once

#include <QObject>
#include <array>

class CMainActions;
class QAction;

/// Connection errors never stop a show: they blink at the right end of the tool bar.
class CErrorIcons : public QObject {
    Q_OBJECT

public:
    static constexpr int kTypes = 5;  // USB, network, Art-Net, visualiser, remote control

    /// Adds them to the tool bar. Errors may be reported before.
    void Build(CMainActions &actions);
    /// Reports that change nothing return at once.
    void Error(int type, bool on);
    void Tick(int elapsedMs);

signals:
    void clicked(int type);

private:
    void Draw();

    std::array<QAction *, kTypes> icons{};
    int blinkMs = 0;
    bool isBlank = false;
};
