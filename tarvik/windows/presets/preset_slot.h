#pragma once

#include <QWidget>
#include <memory>

class QMimeData;

/// What is dragged when the user moves a preset control.
std::unique_ptr<QMimeData> PresetDragData(int id);

/// A place on which a preset control can be dropped. As it stands, it is the empty half of a column.
class CPresetSlot : public QWidget {
    Q_OBJECT

public:
    explicit CPresetSlot(QWidget *parent);

signals:
    /// The user lock has agreed.
    void dropPreset(int id);

protected:
    bool IsHighlighted() const { return isHighlighted; }

    void paintEvent(QPaintEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    void SetHighlighted(bool on);

    bool isHighlighted = false;
};
