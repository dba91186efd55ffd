#pragma once

#include <QStyledItemDelegate>

class CSaSceneModel;
class SaHost;
struct SaEntry;

/// Paints the cells of a table of stand-alone scenes: their settings and triggers as rows of small pictures.
class CSaSceneDelegate : public QStyledItemDelegate {
public:
    CSaSceneDelegate(const SaHost &host, const CSaSceneModel &scenes, QObject *parent)
        : QStyledItemDelegate(parent), host(host), scenes(scenes) {}

    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override;

private:
    void PaintProperties(QPainter &painter, const QRect &cell, const SaEntry &scene) const;
    void PaintTriggers(QPainter &painter, const QRect &cell, const SaEntry &scene) const;

    const SaHost &host;
    const CSaSceneModel &scenes;
};
