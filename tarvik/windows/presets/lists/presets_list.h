#pragma once

#include <QListWidget>
#include <array>
#include <memory>
#include <optional>

/// A ready-made preset that the user can give to a channel of a profile.
struct PresetEntry {
    static constexpr char kDragFormat[] = "vn-preset";

    /// Nothing for other data, or data that is cut short.
    static std::optional<PresetEntry> FromDragData(const QMimeData &data);
    std::unique_ptr<QMimeData> ToDragData() const;

    QPixmap picture;
    int type = 0;  ///< a PresetType
    QString name;
    QString path;     ///< of the picture, from the program folder
    int variant = 0;  ///< by type: a direction, a kind of laser, the number of colours
    std::array<QRgb, 4> colors{};
};
Q_DECLARE_METATYPE(PresetEntry)

/// Pictures of presets, which can be dragged out.
class CPresetsList : public QListWidget {
public:
    explicit CPresetsList(int iconSize, QWidget *parent = nullptr);

    void AddItem(const PresetEntry &entry);
    /// With the picture of that file.
    void AddPreset(int type, const QString &name, const QString &path, int variant);
    /// One for each ".png" of a folder, named after it.
    void LoadImages(int type, const QString &folder);
    std::optional<PresetEntry> GetSelectedPreset() const;
    /// For a list that offers one entry, on a panel.
    void ShowOnly(const PresetEntry &entry, const QString &toolTip);

protected:
    void startDrag(Qt::DropActions actions) override;
};
