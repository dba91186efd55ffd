#pragma once

#include <QWidget>

#include "tarvik/model/forward.h"

class CSkinButton;
class QTableWidget;

/// All masks of the show, with those ticked that the edited scene uses. The selected one is the show's current mask:
/// levels that are set by hand go there while this is shown. Its owner connects its Ok and Cancel.
class CMasksWnd : public QWidget {
    Q_OBJECT

public:
    explicit CMasksWnd(QWidget *parent = nullptr);

    void SetScene(CScene &edited);
    void ShowCurrentMask();  ///< on the output and in the level windows
    void MarkRowChanged();   ///< a channel joined the current mask or left it

signals:
    void masksChosen();  ///< the scene has another selection of them

private:
    void Fill(bool selectLast);
    void AddMask();
    void RemoveMask();
    void Rename(int row);

    CScene *scene = nullptr;
    CSkinButton *removeButton;
    QTableWidget *table;
};
