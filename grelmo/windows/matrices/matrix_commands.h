#pragma once

#include <QObject>
#include <functional>

#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/views/dock_matrix_view_wnd.h"

class NetworkOutputs;

/// Adds, patches and removes the project's matrices, and opens the other dialogs of the matrix view. The show rests
/// while a patch dialog is open, so that its test levels go out.
class CMatrixCommands : public QObject, public MatrixCommands, public ViewDialogs {
public:
    /// A child of the dock.
    CMatrixCommands(QWidget &window, CDockMatrixViewWnd &dock, NetworkOutputs &networks);

    void AddMatrix() override;
    void EditMatrix(int index) override;
    void RemoveMatrix(int index) override;
    /// For a new project: makes it with what adds the matrix once it is empty. False when the user cancels.
    using MakeProject = std::function<void(const std::function<void()> &addMatrix)>;
    bool AskFirstMatrix(bool dmxOutput, const MakeProject &make);

    void ShowMatrixInfo(int matrix) override;
    void EditBackground(int matrix) override;
    QDialog *NewOptionsDialog(QWidget *parent) override;

private:
    /// Gets what the user has patched.
    using Use = std::function<void(CMatrixLayout)>;
    bool AskMatrices(bool dmxOutput, const CMatrixLayout &layout, const CMatrix *matrix, const Use &use);
    bool AskPatch(const CMatrixLayout &layout, const CMatrix *matrix, const Use &use);
    bool AskVideoSize(const CMatrixLayout &layout, const CMatrix *matrix, const Use &use);
    void Patch(int index);
    void ShowChange();

    QWidget &window;
    CDockMatrixViewWnd &dock;
    NetworkOutputs &networks;
};
