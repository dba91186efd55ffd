#pragma once

#include <QMovie>
#include <QPixmap>

#include "common/widgets/pictures/select_area.h"

/// Shows a picture as large as fits, on which an area can be marked.
class CPictureViewer : public CSelectAreaCtrl {
    Q_OBJECT

public:
    explicit CPictureViewer(QWidget *parent = nullptr);

    /// Nothing is shown of a file that can't be read.
    void SetPicture(const QString &file);
    const QString &File() const { return file; }

protected:
    void Show(const QPixmap &newPicture);
    void paintEvent(QPaintEvent *event) override;

    QString file;

private:
    QPixmap picture;
};

/// The same with a moving picture.
class CGifViewer : public CPictureViewer {
    Q_OBJECT

public:
    explicit CGifViewer(QWidget *parent = nullptr);

    void Play(const QString &file);
    void Stop();

private:
    QMovie movie;
};
