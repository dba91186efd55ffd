#pragma once

#include <QListWidget>

/// The profile files of a folder. A profile can be dragged out of it, onto a universe.
class CProfilesList : public QListWidget {
    Q_OBJECT

public:
    /// Its data are two strings: the name and the path.
    static constexpr QLatin1String kDragFormat{"vn-profile"};

    explicit CProfilesList(QWidget *parent = nullptr);

    void AddFolderItem(const QString &name);
    QListWidgetItem *AddProfileItem(const QString &name, const QString &path);
    /// Empty for a folder, and for no item.
    static QString PathOf(const QListWidgetItem *item);

protected:
    void startDrag(Qt::DropActions actions) override;
};
