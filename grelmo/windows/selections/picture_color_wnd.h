#pragma once

#include <QImage>
#include <QWidget>

class CColorViewer;
class CPictureWnd;
class QComboBox;

/// Makes a shape from a picture: the user picks the colour that counts as transparent, and sees what is left.
class CPictureColorWnd : public QWidget {
    Q_OBJECT

public:
    CPictureColorWnd(const QString &path, QWidget *parent);

    // The arguments of MakeShapeMask.
    const QString &Path() const { return path; }
    /// Invalid while the picture's own transparency holds.
    QColor Color() const;
    int GetTolerance() const;

signals:
    void ok();
    void cancel();

private:
    void Open();
    void Load(const QString &file);
    void SetColor(QRgb color);
    void UpdatePreview();

    QString path;
    QImage picture;
    CColorViewer *swatch;
    QComboBox *tolerances;
    CPictureWnd *pictureView, *preview;
};
