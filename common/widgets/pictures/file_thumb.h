#pragma once

#include <QMovie>
#include <QWidget>

/// Sizes in pixels. As it stands, the animations of the desk.
struct ThumbLook {
    QSize size = {64, 84};
    int columns = 5;
    int spacing = 6;
    bool framesAll = true;  ///< otherwise only the chosen one has a frame
};

/// A picture file to choose. An animation plays while it is chosen or under the mouse.
class CFileThumb : public QWidget {
    Q_OBJECT

public:
    CFileThumb(const QString &file, const ThumbLook &look, QWidget *parent = nullptr);

    void SetSelected(bool on);  ///< without a signal
    bool IsSelected() const { return selected; }
    QString File() const { return movie.fileName(); }

signals:
    /// It wasn't chosen before.
    void picked();
    void dblClicked();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QMovie movie;
    const bool framesAll;
    bool selected = false;
};
