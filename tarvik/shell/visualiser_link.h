#pragma once

#include <QObject>

#include "tarvik/model/forward.h"

class C3DManager;
class CDeviceLinks;
class CMainActions;

/// Starts the external visualiser, sends it the patch and feeds it the output levels.
class CVisualiserLink : public QObject {
    Q_OBJECT

public:
    CVisualiserLink(CDeviceLinks &links, CMainActions &actions, QWidget &window);
    ~CVisualiserLink() override;

    void Start3DLink();
    void Stop3DLink();
    void On3DLink();  // one or the other
    bool IsOn() const { return isOn; }

    void Send3DPatch();
    void SendLevels(int universe, const Levels &levels);

private:
    CDeviceLinks &links;
    CMainActions &actions;
    QWidget &window;
    C3DManager *manager = nullptr;
    bool isOn = false;
};
