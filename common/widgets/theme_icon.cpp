/*
 * Puts theme pictures and translated tool tips on widgets and renews them when the theme announces
 * a change. The connections have the widget as their context, so they end with it, and they belong
 * to the theme that is current at the time of the call.
 */
#include "common/widgets/theme_icon.h"

#include <QAbstractButton>
#include <QIcon>
#include <algorithm>
#include <memory>

namespace {

constexpr std::pair<Pic, Text> kTips[] = {
    {Pic::Plus, Text::Up},
    {Pic::Minus, Text::Down},
    {Pic::Ok, Text::Ok},
    {Pic::Cancel, Text::Cancel},
    {Pic::Apply, Text::Apply},
    {Pic::ExpandDown, Text::DisplayAll},
    {Pic::ExpandRight, Text::DisplayAll},
    {Pic::Save, Text::Save},
    {Pic::Help, Text::Help},
    {Pic::Refresh, Text::Update},
    {Pic::Add, Text::Add},
    {Pic::Remove, Text::Remove},
    {Pic::Edit, Text::Edit},
    {Pic::Calendar, Text::Select},
};

QIcon ThemeIcon(Pic role, const QSize &size) {
    // Picture scales to squares only, so any other size takes the picture as it was drawn.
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
    const auto tip =
        std::find_if(std::begin(kTips), std::end(kTips), [role](const auto &row) { return row.first == role; });
    // A picture without a row in kTips gets no tip.
    if (tip != std::end(kTips)) {
        OfferTip(button, tip->second);
    }
}

void OfferTip(QWidget *widget, Text text) {
    const auto offered = std::make_shared<QString>();
    const auto show = [=] {
        // Both are empty at first. Later a tip that differs from the one last offered was set by
        // someone else and stays. The copies of this lambda share that string.
        if (widget->toolTip() == *offered) {
            *offered = Translate(text);
            widget->setToolTip(*offered);
        }
    };
    show();
    QObject::connect(&Theme(), &CTheme::changed, widget, show);
}
