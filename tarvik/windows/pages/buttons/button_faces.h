#pragma once

#include <QFont>
#include <QRegion>

#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/pages/buttons/page_buttons.h"

class QPainter;

/// Paints the buttons of a page. While scenes play their times are repainted many times a second: only what touches the
/// exposed region is drawn.
class CButtonFaces {
public:
    CButtonFaces(QPainter &painter, const QRegion &exposed);

    /// `blink`: the marks of running fades show.
    void Draw(const PageButton &button, bool blink);
    void DrawTile(const QRect &target, ButtonPiece tile);

    /// What moves on such a button while it plays.
    static QRect FadeMarksRect(const PageButton &button);

private:
    struct Marks {
        QPoint fadeIn, fadeOut, next;  // what follows them begins at `next`
        bool hasFadeIn, hasFadeOut;
    };
    static Marks PlaceFadeMarks(const CScene &scene, const QPoint &start);

    void DrawScene(const PageButton &button, const CScene &scene, bool blink);
    void DrawEffect(const PageButton &button, const CEffectScene &scene);
    void DrawCommand(const PageButton &button, const CTriggerButtonData &command);

    void DrawGround(const PageButton &button, const ButtonLook &look, ButtonPiece idle);
    void DrawBottom(const PageButton &button, const CScene &scene, bool blink);
    bool DrawStates(const CScene &scene, QPoint place);
    void DrawState(QPoint &place, Icon16 icon);
    void SetTextColor(const PageButton &button, SkinColor skinColor);
    void DrawKey(const QString &name, QPoint &place);
    void DrawTriggers(const CTriggerSet &set, QPoint &place);
    void DrawPreset(const PageButton &button, const CPresetEffect &effect);
    void DrawSlider(const PageButton &button, const CPresetEffect &effect);
    void DrawSceneName(const PageButton &button, const QString &name, const QPoint &secondLine);

    /// Its edges keep their width.
    void DrawStretched(const QRect &target, const QPixmap &picture, int edge);
    void Icon(const QPoint &place, const QPixmap &icon);
    void Icon(QPoint &place, Icon16 icon);  // the place moves on
    QPixmap Readable(const QPixmap &icon) const;
    void Text(const QRect &rect, int alignment, const QString &text);
    void WrappedText(const QRect &rect, const QString &text);

    QPainter &painter;
    QRegion part;            // of the button that is being drawn
    bool needsEdge = false;  // texts lie on a picture
    QColor iconColor;        // where the skin's icons would be lost on the button's colour
    const QRegion &exposed;
};
