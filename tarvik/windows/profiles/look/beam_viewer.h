#pragma once

#include <QWidget>

/// A lamp with the cone of its beam, and the angle of that.
class CBeamViewer : public QWidget {
public:
    explicit CBeamViewer(QWidget *parent);

    void SetOpening(int degrees);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    int opening = 0;
};
