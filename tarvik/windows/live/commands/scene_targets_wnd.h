#pragma once

#include <QTabWidget>

#include "tarvik/model/fixtures/custom_channel.h"

class CMarkCheckBox;
class QCheckBox;
class QTableWidget;
class QTableWidgetItem;

/// The scenes of all pages, to choose those that a custom channel drives, and at which level each starts and stops.
class CSceneTargetsWnd : public QTabWidget {
public:
    using Targets = std::vector<CCustomChannel::SceneTarget>;

    explicit CSceneTargetsWnd(const Targets &chosen, QWidget *parent = nullptr);

    Targets Chosen() const;

private:
    struct Row {
        CPage *page;
        CScene *scene;
        QCheckBox *isChosen;
        CMarkCheckBox *start, *stop;
        QTableWidgetItem *threshold;
    };

    QTableWidget *NewTable();
    void AddSceneRow(QTableWidget &table, const CCustomChannel::SceneTarget &target, bool isChosen);

    std::vector<Row> rows;
};
