#pragma once

#include <QtGui/QFont>

#include "grelmo/effects/2d_effect.h"

/// The numbers that project files store; any other stands still.
enum class TextMode { Still, Left, Right, Up, Down };

/// A text that stands or scrolls. Up and down it runs word by word. Up to 6 points it is drawn with the pixel fonts.
class CTextEffect : public C2DEffect {
public:
    CTextEffect();

    EffectIcon Icon() const override;
    void InitName() override { name = text; }
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
    void Step() override;
    bool CanStepOnBeat() const override { return true; }
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// After every change of the settings. `force` lets the text enter anew.
    void PrepareText(bool force);

    QString text = QStringLiteral("Your words !!!");
    QFont font;
    QColor textColor = Qt::white;
    QColor backColor = Qt::black;
    TextMode mode = TextMode::Still;
    int offset = 0;  ///< pixels across the direction; down for a text that stands

private:
    bool IsScrolling() const { return mode >= TextMode::Left && mode <= TextMode::Down; }
    bool IsVertical() const { return mode == TextMode::Up || mode == TextMode::Down; }
    QSize MeasureText(const QString &line) const;
    /// On the background colour, and at least as wide as the effect.
    QImage RenderText(const QString &line, int leastHeight, Qt::Alignment alignment) const;
    QImage RenderWords() const;
    void ShowText(const QPoint &corner);
    void ShowScrolled();

    QImage textImage;
};
