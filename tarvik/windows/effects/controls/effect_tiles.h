#pragma once

#include <QWidget>

#include "common/widgets/form.h"
#include "tarvik/widgets/skin_pictures.h"

class CDirectionPad;
class CLiveNumberBox;

/// The tile of one parameter of an effect: an icon above, the name below, and between them what a subclass shows.
class CEffectControl : public QWidget {
    Q_OBJECT

public:
    CEffectControl(const Form::CCaption &label, SkinPicture icon, QWidget *parent = nullptr);

    QString Label() const { return label(); }
    void SetLabel(const Form::CCaption &newLabel);

protected:
    /// At half strength while the tile is disabled.
    virtual void PaintValue(QPainter &painter) const;
    void paintEvent(QPaintEvent *event) override;

private:
    Form::CCaption label;
    const SkinPicture icon;
};

/// A number that is typed, stepped, or dragged with the editor's cursor.
class CEffectSlider : public CEffectControl {
    Q_OBJECT

public:
    CEffectSlider(const Form::CCaption &label, SkinPicture icon, QWidget *parent = nullptr);

    void SetRange(int minimum, int maximum);  ///< without a signal
    void SetValue(int value, bool notify);
    int Value() const;
    int Minimum() const;
    int Maximum() const;
    /// Where a press counts up, or down.
    static QRect StepRect(bool up);

signals:
    void valueChanged(int value);
    /// The cursor is to serve this tile; with `startsSliding` it takes over the press.
    void sliderPressed(bool startsSliding);

protected:
    void PaintValue(QPainter &painter) const override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    CLiveNumberBox *box;
};

/// On or off; a press anywhere flips it.
class CEffectCheckBox : public CEffectControl {
    Q_OBJECT

public:
    using CEffectControl::CEffectControl;

    void SetChecked(bool on);  ///< without a signal
    bool IsChecked() const { return state; }

signals:
    void checked(bool on);

protected:
    void PaintValue(QPainter &painter) const override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    bool state = false;
};

/// Two arrows or four, one of which is chosen.
class CEffectDirection : public CEffectControl {
    Q_OBJECT

public:
    enum Direction { Left = 1, Right, Up, Down };

    explicit CEffectDirection(QWidget *parent = nullptr);

    void ShowDirection(bool hasFourWays, int direction);  ///< without a signal

signals:
    void dirChanged(int direction);

private:
    QPixmap Picture(int direction) const;

    CDirectionPad *pad;
    bool fourWays = false;
};
