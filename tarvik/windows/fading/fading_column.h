#pragma once

#include <QWidget>

class CFadingSceneList;
class CSkinButton;
struct FadeSide;

/// One side of the fading window: its list of scenes below the buttons that change it.
class CFadingColumn : public QWidget {
    Q_OBJECT

public:
    CFadingColumn(const FadeSide &side, QWidget *parent);

    void Refresh();
    void RemoveSelected();

    CFadingSceneList *list;

signals:
    void edited();  ///< it changed the show; the other side and the fading buttons may be concerned

private:
    void UpdateButtons();
    void CheckSelected();
    void TimeSelected();
    void ImportScenes();

    const FadeSide &side;
    QVector<CSkinButton *> selectionButtons;
};
