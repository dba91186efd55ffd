#pragma once

#include <array>

#include "grelmo/windows/triggers/trigger_group_summary.h"

class QComboBox;

/// Edits one entry of a trigger button in place: a list and a picture for each of its parts.
class CEditTriggerTab : public QWidget {
public:
    explicit CEditTriggerTab(QWidget *parent = nullptr);

    /// Null for none. Also after the project's lists have changed.
    void SetEntry(CTriggerEntry *shown);
    /// By its place in the project's list; -1 for none, which for the selection means all matrices.
    void Choose(EntryPart part, int index);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    struct Row {
        QComboBox *list = nullptr;  // null for the selection of a volume
        CTriggerGroupSummary *picture = nullptr;
    };

    void ShowList(EntryPart part, const QStringList &names, int row);

    CTriggerEntry *entry = nullptr;
    std::array<Row, size_t(EntryPart::Count)> rows;
};
