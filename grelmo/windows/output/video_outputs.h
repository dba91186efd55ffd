#pragma once

#include <QObject>
#include <QPointer>
#include <map>

#include "grelmo/windows/mapper_window.h"

class CDockMatrixViewWnd;
class CVideoOutput;
class QDialog;
class QMenu;

/// The pictures that leave the program: the open video outputs with their menu, and the dialog that records.
class CVideoOutputs : public QObject, public CMapperWindow {
public:
    /// A child of the dock.
    CVideoOutputs(QMenu &menu, CDockMatrixViewWnd &dock);
    ~CVideoOutputs() override;

    /// Opens or closes it. The number behind the last matrix is that of all together.
    void SwitchOutput(int number);
    void SwitchRecordDialog();

    void ProjectClosing() override { CloseFrom(0); }
    void ProjectLoaded(bool) override { BuildMenu(); }
    void StorePlaces() override;
    void ProgramClosing() override;
    void BoxOpening() override;
    void BoxClosed() override;
    void TimerTick(int elapsedMs) override;
    void MatrixGone(int index) override { CloseFrom(index); }

private:
    void BuildMenu();
    void Close(int key);
    void CloseFrom(int first);

    QMenu &menu;
    CDockMatrixViewWnd &dock;
    std::map<int, std::unique_ptr<CVideoOutput>> outputs;
    QPointer<QDialog> recordDialog;
};
