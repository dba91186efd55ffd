#pragma once

#include <QWidget>

class CMapperSaHost;
class CSaSession;
class CSaWriter;

/// The mapper's stand-alone window: interfaces and scenes on the left, the settings of the chosen ones on the right,
/// the calendar below.
class CStandAloneWnd : public QWidget {
public:
    CStandAloneWnd(CSaSession &session, CMapperSaHost &host);

private:
    QLayout *BuildDevices();
    QLayout *BuildScenes();
    QWidget *BuildDeviceTabs();
    QWidget *BuildSceneTabs();
    QWidget *BuildPanels();
    QWidget *BuildWriteBar();

    void AddVirtualDevice();
    void RemoveVirtualDevice();
    void WriteCards(CSaWriter &writer, const QString &folder);
    void OnWritten(bool isSuccess);

    CSaSession &session;
    CMapperSaHost &host;
    QStringList newFolders;  ///< of the write that is under way
};
