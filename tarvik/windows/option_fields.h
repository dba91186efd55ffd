#pragma once

#include <QPushButton>

#include "common/widgets/colors/color_label.h"

class CTriggerSet;
class QComboBox;
class QDialog;
class QLineEdit;

// What the small dialogs for the options of pages, groups and fixtures are made of.

/// Says what the triggers are; a press edits them in place.
QPushButton *NewTriggersButton(CTriggerSet &triggers);
/// A press asks for another colour.
CColorLabel *NewColorField(const QColor &color);
/// Its index is a PictureMode.
QComboBox *NewPictureModeBox(int mode);

/// The path of a picture, typed or chosen.
class CPicturePathEdit : public QWidget {
    Q_OBJECT

public:
    /// The choice begins in `folder`, which follows it; it must live as long as the field.
    CPicturePathEdit(const QString &path, const QString &title, QString &folder, QWidget *parent = nullptr);
    QString Path() const;
    void SetFilter(const QString &names) { filter = names; }  ///< for other files than pictures
    void SetLeastPathWidth(int width);
    void SetHint(const QString &text);  ///< while it is empty

signals:
    void chosen();

private:
    QLineEdit *edit;
    QString filter;
};

/// Runs a modal dialog where it was last time. True when it was accepted.
bool RunDialogAt(QDialog &dialog, QRect &place);
