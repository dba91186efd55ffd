#pragma once

#include <QWidget>
#include <array>
#include <vector>

class CMiniList;
class CPresetCtrl;
class CPresetSlot;
class QHBoxLayout;
class QScrollArea;

/// Arranges preset controls in columns: a big one stands alone, two small ones may share one. The user drags them about
/// and minimises them into a list at the right; their records in the show remember where he left them.
class CPresetColumns : public QWidget {
    Q_OBJECT

public:
    explicit CPresetColumns(QWidget *parent = nullptr);

    const QVector<CPresetCtrl *> &Controls() const { return controls; }
    /// Takes a new control to where its record wants it. After the last one: Arrange.
    void PlaceControl(CPresetCtrl *control);
    /// Lays the controls out, without columns that are empty.
    void Arrange();
    /// The same after a change by the user, which the show keeps.
    void UpdateLayout();

private:
    enum Row { Upper, Lower };
    using Column = std::array<CPresetCtrl *, 2>;  // by Row; null for an empty place

    void PlaceAt(CPresetCtrl &control, size_t column, Row row);
    void Take(const CPresetCtrl &control);
    size_t ColumnOf(const CPresetCtrl &control) const;
    void InsertColumn(size_t column, CPresetCtrl &control);
    void AddToMiniList(CPresetCtrl &control);
    QWidget *NewEmptyPlace(size_t column, Row row);

    void OnStartDragging(int id);
    void OnDropBehind(int id, const CPresetCtrl *target);
    void OnDropInto(int id, size_t column, Row row);
    void OnMinimizePreset(CPresetCtrl &control);
    void OnMaximizePreset(int id);
    void OnResizePreset(CPresetCtrl &control);

    QVector<CPresetCtrl *> controls;  // by id
    std::vector<Column> columns;
    QVector<CPresetSlot *> emptyPlaces;
    QHBoxLayout *columnRow;
    CMiniList *miniList;
    QScrollArea *miniArea;
};
