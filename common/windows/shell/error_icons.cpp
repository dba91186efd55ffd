#include "common/windows/shell/error_icons.h"

#include <QAction>
#include <QToolBar>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/theme.h"

namespace {

constexpr int kBlinkMs = 500;

}  // namespace

CErrorIcons::CErrorIcons(ConnectionErrors &errors, std::vector<Row> rows) : errors(errors), rows(std::move(rows)) {}

void CErrorIcons::Build(QToolBar &bar) {
    auto *spacer = new QWidget(&bar);
    spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    bar.addWidget(spacer);
    for (const Row &row : rows) {
        icons.push_back(bar.addAction(QString(), this, [this, &row] { emit pressed(row.connection); }));
    }
    connect(&Theme(), &CTheme::changed, this, &CErrorIcons::Draw);
    Draw();
}

void CErrorIcons::Draw() {
    for (size_t i = 0; i < icons.size(); ++i) {
        const bool hasFailed = HasFailed(rows[i].connection);
        QPixmap picture = rows[i].picture(!hasFailed        ? Look::Working
                                          : isBetweenBlinks ? Look::BetweenBlinks
                                                            : Look::Failed);
        icons[i]->setVisible(hasFailed || !picture.isNull());
        if (picture.isNull()) {
            picture = QPixmap(1, 1);  // without any, the name would show
            picture.fill(Qt::transparent);
        }
        icons[i]->setIcon(picture);
        icons[i]->setText(rows[i].name());
        icons[i]->setToolTip(Tip(rows[i]));
    }
}

bool CErrorIcons::HasFailed(Connection connection) const {
    return errors[connection] || !missing[size_t(connection)].isEmpty();
}

QString CErrorIcons::Tip(const Row &row) const {
    const QStringList &names = missing[size_t(row.connection)];
    return names.isEmpty() ? row.name()
                           : row.name() + '\n' + Translate(Text::MissingThings).arg(names.join(QStringLiteral(", ")));
}

void CErrorIcons::Error(Connection connection, bool on) {
    if (errors[connection] == on) {
        return;
    }
    errors[connection] = on;
    BlinkAnew();
}

void CErrorIcons::SetMissing(Connection connection, const QStringList &names) {
    if (std::exchange(missing[size_t(connection)], names) != names) {
        BlinkAnew();
    }
}

void CErrorIcons::BlinkAnew() {
    isBetweenBlinks = false;
    blinkMs = 0;
    Draw();
}

void CErrorIcons::Tick(int elapsedMs) {
    if (std::none_of(rows.begin(), rows.end(), [this](const Row &row) { return HasFailed(row.connection); })) {
        return;
    }
    blinkMs += elapsedMs;
    if (blinkMs >= kBlinkMs) {
        blinkMs %= kBlinkMs;
        isBetweenBlinks = !isBetweenBlinks;
        Draw();
    }
}
