#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <array>

#include "common/base/color_math.h"
#include "common/network/sp_agreement.h"
#include "common/network/sp_messages.h"

class CPanelLink;

/// A button of the panel.
struct SceneEntry {
    QString name;
    int id = 0;
    int slot = 0;  ///< its cell, counted along the rows
    bool active = false;
    QElapsedTimer sinceOther = {};  ///< started when it took the place of another one
};
using SceneList = QVector<SceneEntry>;

/// The buttons, colour and commands of the desk as the panel knows them. What the user does is shown at once and sent,
/// and taken back when the desk doesn't answer; what the desk tells is only shown. While there is no link, nothing
/// comes of what the user does.
class CLiveState : public QObject {
    Q_OBJECT

public:
    static constexpr int kAreas = 5;
    static constexpr int kPrograms = -1;  ///< in the place of an area

    explicit CLiveState(CPanelLink &link);

    /// Areas up to the last one that has a scene.
    int AreaCount() const;
    const SceneList &Buttons(int area) const { return view.shown.lists[size_t(area - kPrograms)]; }
    const SpColor &Color() const { return view.shown.color; }
    const SpCommand &Commands() const { return view.shown.commands; }

    /// An area has one active scene; programmes play side by side. Nothing comes of it when another button has stood
    /// there until just now: that is the one that was read.
    void Switch(int area, int id, bool on);
    /// Changes places with the one that is there. The desk doesn't hear of it.
    void MoveButton(int area, int id, int slot);
    void SetColor(const Rgbw &levels, bool on);
    void SetBlackOut(bool on);
    void SetFullWhite(bool on);
    void SetPause(bool on);
    void SetDimmer(int percent);
    void SetSpeed(int percent);
    void Next();

signals:
    /// Other buttons, and maybe other areas.
    void listsReplaced();
    void buttonsChanged();
    void colorReceived();
    /// A scene has started, which ends the live colour.
    void colorReleased();
    void commandsChanged();

private:
    struct Face {
        /// Null where no area is.
        SceneList *List(int area);
        void SetActive(int area, int id, bool on);

        std::array<SceneList, 1 + kAreas> lists;  ///< the programmes first
        SpColor color;
        SpCommand commands;
    };

    void Receive(const SpMessage &message);
    void ReadState(const QJsonObject &content);
    void ReadStateUpdate(const QJsonObject &content);
    void TakeBack();
    /// `isTold` by the desk, or wanted by the user.
    void SetActive(int area, int id, bool on, bool isTold);
    void Set(const SpCommand &wanted);
    bool SendCommands(const SpCommand &wanted, bool next = false);

    CPanelLink &link;
    SpView<Face> view;
    bool ignoreNextUpdate = false;  ///< it may have left the desk before the user's press came
};
