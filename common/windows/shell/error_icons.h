#pragma once

#include <QObject>
#include <QPixmap>
#include <array>
#include <functional>
#include <vector>

#include "common/base/connection.h"
#include "common/widgets/form.h"

class QAction;
class QToolBar;

/// Connection errors never stop a show: they blink at the right end of the tool bar.
class CErrorIcons : public QObject {
    Q_OBJECT

public:
    enum class Look { Working, Failed, BetweenBlinks };
    struct Row {
        Connection connection;
        Form::CCaption name;
        /// Without a picture the icon of a connection that works is hidden, and one that blinks leaves a gap.
        std::function<QPixmap(Look)> picture;
    };

    /// `errors` belongs to the settings.
    CErrorIcons(ConnectionErrors &errors, std::vector<Row> rows);

    /// Adds them to the tool bar. Errors may be reported before.
    void Build(QToolBar &bar);
    QList<QAction *> Icons() const { return {icons.begin(), icons.end()}; }
    /// Reports that change nothing return at once.
    void Error(Connection connection, bool on);
    /// What should answer there and doesn't. The icon blinks and its tool tip names them, whether the connection itself
    /// works or not.
    void SetMissing(Connection connection, const QStringList &names);
    void Tick(int elapsedMs);
    /// Asks for the pictures again.
    void Draw();

signals:
    void pressed(Connection connection);

private:
    bool HasFailed(Connection connection) const;
    QString Tip(const Row &row) const;
    void BlinkAnew();

    ConnectionErrors &errors;
    std::array<QStringList, size_t(Connection::Count)> missing;
    const std::vector<Row> rows;
    std::vector<QAction *> icons;  // by row, once they are built
    int blinkMs = 0;
    bool isBetweenBlinks = false;
};
