#pragma once

#include <QFont>
#include <QRect>
#include <QStringList>
#include <QWidget>
#include <functional>
#include <vector>

/// A row of tabs with an area behind them that adds another. Its owner keeps what belongs to the tabs and follows the
/// signals. Each program lays the tabs out and paints them in its own way.
class CTabStrip : public QWidget {
    Q_OBJECT

public:
    /// Tabs can be dragged within one strip; `dragMime` names the kind of data.
    CTabStrip(const QString &dragMime, QWidget *parent);

    // These three emit nothing.
    void SetTabs(const QStringList &names, const QVector<QPixmap> &icons = {});
    void SetCurrent(int index);
    void SetName(int index, const QString &name);
    /// The new tab becomes the current one, without a signal. False when the user may not edit the tabs.
    bool AddTab(const QString &name, const QPixmap &icon = {});
    /// With `ask`, only if the user may edit the tabs and says yes.
    void CloseTab(int index, bool ask);

    int Count() const { return int(tabs.size()); }
    int Current() const { return current; }  ///< -1 without tabs
    QString Name(int index) const;

    /// Tabs before it stay where they are.
    void SetFirstMovable(int index) { firstMovable = index; }
    /// Tabs before it have no close button.
    void SetFirstClosable(int index);
    void SetDragEnabled(bool on) { dragEnabled = on; }
    void SetAddShown(bool on);

    /// What goes for good with a tab, for the question before it is closed; empty for nothing more.
    std::function<QString(int index)> alsoGoes;

signals:
    void tabAdded();
    void tabClosed(int index);
    void tabChanged(int index);
    void doubleClicked(int index);
    /// How wide the tabs and the area behind them are.
    void sizeChanged(int width);
    /// The two tabs have changed places.
    void tabDropped(int from, int to);

protected:
    struct Tab {
        QString name;
        QPixmap icon;  ///< null for none
        QRect rect;
        QRect closeRect;
    };

    /// Sets the rectangles of all tabs and of the add area; returns the width of it all.
    virtual int LayoutTabs() = 0;
    /// Whether the user may add and close tabs now.
    virtual bool MayEdit() { return true; }

    /// False when the point is beside the tabs and the add area.
    bool PressAt(const QPoint &point);
    void Renew();

    bool IsClosable(int index) const { return index >= firstClosable; }
    /// Painted like the current one: the tab under a dragged one is, too.
    bool IsSelected(int index) const { return index == current || index == dropTarget; }
    int TextWidth(const QString &text) const;

    void mousePressEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

    std::vector<Tab> tabs;
    QRect addRect;
    QFont tabFont{QStringLiteral("Arial"), 10};
    bool addShown = true;

private:
    int TabAt(const QPoint &point, int first = 0) const;
    void SetDropTarget(int index);

    QString dragMime;
    int current = -1;
    int dropTarget = -1;
    int firstMovable = 0;
    int firstClosable = 0;
    bool dragEnabled = false;
    bool tabPressed = false;
    bool dragging = false;
};
