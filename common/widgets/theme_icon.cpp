#include "common/widgets/theme_icon.h"

#include <QAbstractButton>
#include <QIcon>

namespace {

QIcon ThemeIcon(Pic role, const QSize &size) {
    if (size.width() != size.height()) {
        return Theme().Picture(role);
    }
    // The larger one is for screens with twice the pixels.
    QIcon icon(Theme().Picture(role, size.width()));
    icon.addPixmap(Theme().Picture(role, 2 * size.width()));
    return icon;
}

}  // namespace

void ShowIcon(QAbstractButton *button, Pic role, const QSize &size) {
    button->setIconSize(size);
    button->setIcon(ThemeIcon(role, size));
    QObject::connect(&Theme(), &CTheme::changed, button, [=] { button->setIcon(ThemeIcon(role, size)); });
}
