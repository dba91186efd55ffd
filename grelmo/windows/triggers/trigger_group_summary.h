#pragma once

#include <QWidget>
#include <functional>

struct CTriggerEntry;

/// The parts of a trigger entry, in the order in which its editor lists them.
enum class EntryPart { Selection, FadeIn, Scene, FadeOut, Type, Count };

/// A small picture of one part of a trigger entry. It takes the buttons of that kind that are dropped on it.
class CTriggerGroupSummary : public QWidget {
public:
    explicit CTriggerGroupSummary(EntryPart part, QWidget *parent = nullptr);

    /// Null for none; it is read at each paint.
    void SetEntry(const CTriggerEntry *shown);

    std::function<void(int index)> buttonDropped;

protected:
    void paintEvent(QPaintEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    QPixmap Picture() const;
    void SetHover(bool on);

    const EntryPart part;
    const CTriggerEntry *entry = nullptr;
    bool isHovered = false;
};
