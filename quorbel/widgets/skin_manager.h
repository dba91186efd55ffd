#pragma once

#include <QVector>

#include "common/widgets/theme.h"
#include "quorbel/widgets/icon_names.h"

/// The pictures and colours of the panel. There is one; while it lives it is the theme of the shared widgets too.
class CSkinManager : public CTheme {
public:
    enum class SliderPiece { GrooveTop, GrooveBody, GrooveBottom, Handle };
    enum class Face { Scene, Program, Selected, DropTarget, EmptyCell };
    enum class ButtonSize { Flat, Medium, Large };

    static constexpr QColor kWindowColor{220, 220, 220};

    CSkinManager();
    ~CSkinManager() override;

    static QPixmap Picture(Icon32 icon);
    static QPixmap Picture(Icon48 icon);
    static QPixmap Picture(SliderPiece piece);
    static QPixmap Picture(Face face, ButtonSize size);
    /// One with a file of its own: "ConnectOk".
    static QPixmap Picture(const char *name);

    QColor Color(Col role) const override;
    QPixmap Picture(Pic role, int size) const override;
    int Metric(Met role) const override;
    QString StyleSheet(Sheet) const override { return {}; }

private:
    const QVector<QPixmap> icons32, icons48, sliderPieces, buttonPieces;
    const QPixmap colorWheel;
};
