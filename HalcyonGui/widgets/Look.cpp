#include "HalcyonGui/widgets/Look.h"

#include <QApplication>
#include <QIcon>
#include <QMenu>
#include <QPalette>
#include <QProxyStyle>
#include <QStyleFactory>

namespace {

/// Fusion with the icons of tool bars and menus in the size they are drawn for.
class MapStyle : public QProxyStyle
{
public:
    MapStyle() : QProxyStyle(QStyleFactory::create("Fusion")) {}

    int pixelMetric(PixelMetric metric, const QStyleOption *option,
                    const QWidget *widget) const override
    {
        const bool isOurs = metric == PM_ToolBarIconSize
                            || (metric == PM_SmallIconSize && qobject_cast<const QMenu *>(widget));
        return isOurs ? 24 : QProxyStyle::pixelMetric(metric, option, widget);
    }
};

QPalette lightPalette()
{
    const QColor ink(0x26, 0x32, 0x3e), grey(0x8d, 0x97, 0xa1), accent(0x28, 0x78, 0xc0);
    QPalette palette(QColor(0xee, 0xf0, 0xf2));
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::AlternateBase, QColor(0xf5, 0xf7, 0xf9));
    palette.setColor(QPalette::Highlight, accent);
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Link, accent);
    for (QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        palette.setColor(role, ink);
        palette.setColor(QPalette::Disabled, role, grey);
    }
    palette.setColor(QPalette::Disabled, QPalette::Highlight, grey);
    return palette;
}

} // namespace

void installLook()
{
    Q_INIT_RESOURCE(icons);
    Q_INIT_RESOURCE(layouts);
    QApplication::setStyle(new MapStyle);
    QApplication::setPalette(lightPalette());
    QApplication::setWindowIcon(QIcon(":/icons/aerolux.svg"));
}
