#pragma once

#include <QDialog>
#include <vector>

#include "common/windows/options/commands_page.h"

/// One tab of the dialog.
struct ShortcutList {
    enum Column { Key, Midi, Dmx, RemoteKey, Button, Contact };

    /// With neither triggers nor a key it heads a section.
    struct Row {
        QString name;
        CTriggerSet *triggers = nullptr;  ///< must outlive the dialog
        QString fixedKey = {};
    };

    QString title;
    std::vector<Row> rows;
    std::vector<Column> columns{Key, Midi, Dmx, RemoteKey, Button, Contact};  ///< behind that of the names
    Text namesTitle = Text::Action;
};

/// Lists the program's fixed keys and all that the user can give triggers to; a click on a row edits them. It also
/// writes the scripts that press keys from outside.
class CShortCutsDlg : public QDialog {
public:
    CShortCutsDlg(const std::vector<ShortcutList> &lists, const TriggerEditor &edit, const QString &scriptFolder,
                  QWidget *parent);

    bool editsByName = true;  ///< else a click on the name of a row does nothing

private:
    QWidget *NewTable(const ShortcutList &list, const TriggerEditor &edit);
    void GenerateShortcuts(const QString &folder);
};
