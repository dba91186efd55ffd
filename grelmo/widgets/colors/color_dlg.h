#pragma once

#include <QDialog>
#include <optional>

class CColorPicker;

/// A colour picker above Ok and Cancel.
class CColorDlg : public QDialog {
public:
    CColorDlg(const QColor &start, QWidget *parent);

    CColorPicker *const picker;
};

/// Runs the dialog; nothing if the user cancelled. A valid `suggested` is offered among the fixed colours.
std::optional<QColor> AskColor(QWidget *parent, const QColor &start, const QColor &suggested = {});
