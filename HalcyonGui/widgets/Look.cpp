/*
 * Gives the whole application its look: a proxy around the Fusion style, a light palette and the
 * window icon. MapStyle corrects a few sizes and the labels of tabs, and leaves the rest to
 * Fusion.
 */
#include "HalcyonGui/widgets/Look.h"

#include "documents/Letters.h"

#include <QApplication>
#include <QIcon>
#include <QMenu>
#include <QPalette>
#include <QProxyStyle>
#include <QStyleFactory>
#include <QStyleOption>

namespace {

/// Fusion with the icons of tool bars and menus in the size they are drawn for.
class MapStyle : public QProxyStyle
{
public:
    // The proxy takes ownership of the style it wraps.
    MapStyle() : QProxyStyle(QStyleFactory::create("Fusion")) {}

    int pixelMetric(PixelMetric metric, const QStyleOption *option,
                    const QWidget *widget) const override
    {
        // Other widgets ask for the small icon size too, so it is changed for menus only.
        const bool isOurs = metric == PM_ToolBarIconSize
                            || (metric == PM_SmallIconSize && qobject_cast<const QMenu *>(widget));
        return isOurs ? forLetters(24) : QProxyStyle::pixelMetric(metric, option, widget);
    }

    /// Fusion measures a title too tightly for large letters.
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex *option, SubControl part,
                         const QWidget *widget) const override
    {
        const QRect rect = QProxyStyle::subControlRect(control, option, part, widget);
        // Only the right edge moves: a title 50 pixels wide gets 54.
        return control == CC_GroupBox && part == SC_GroupBoxLabel ? rect.adjusted(0, 0, 4, 0)
                                                                  : rect;
    }

    /// It also forgets that the arrow of a list grows with them.
    QSize sizeFromContents(ContentsType type, const QStyleOption *option, const QSize &contents,
                           const QWidget *widget) const override
    {
        const QSize size = QProxyStyle::sizeFromContents(type, option, contents, widget);
        // Only the growth beyond 8 is added: if forLetters(8) gives 12, the box becomes 4 wider.
        return type == CT_ComboBox ? size + QSize(forLetters(8) - 8, 0) : size;
    }

    /// The tab of a dock shows its caption, in which "&" before a blank marks no key.
    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget) const override
    {
        const auto *tab = qstyleoption_cast<const QStyleOptionTab *>(option);
        if (element != CE_TabBarTabLabel || !tab)
            return QProxyStyle::drawControl(element, option, painter, widget);
        // The option is const, so a copy is changed. "Roads & Rivers" becomes "Roads && Rivers",
        // which draws one "&", while "&File" keeps its key.
        QStyleOptionTab shown = *tab;
        shown.text.replace(" & ", " && ");
        QProxyStyle::drawControl(element, &shown, painter, widget);
    }
};

QPalette lightPalette()
{
    const QColor ink(0x26, 0x32, 0x3e), grey(0x8d, 0x97, 0xa1), accent(0x28, 0x78, 0xc0);
    // This one colour yields the whole palette; the roles set below replace what was derived from
    // it.
    QPalette palette(QColor(0xee, 0xf0, 0xf2));
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::AlternateBase, QColor(0xf5, 0xf7, 0xf9));
    palette.setColor(QPalette::Highlight, accent);
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::Link, accent);
    for (QPalette::ColorRole role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        // Without a group the colour goes to all groups, the disabled one included, so the grey
        // has to follow the ink.
        palette.setColor(role, ink);
        palette.setColor(QPalette::Disabled, role, grey);
    }
    palette.setColor(QPalette::Disabled, QPalette::Highlight, grey);
    return palette;
}

} // namespace

void installLook()
{
    // Resources linked from a static library need this call, and before the icon is loaded from
    // them. The macro does not work inside a namespace, which is why this function stands outside.
    Q_INIT_RESOURCE(icons);
    Q_INIT_RESOURCE(layouts);
    // The application owns the style from here on.
    QApplication::setStyle(new MapStyle);
    QApplication::setPalette(lightPalette());
    QApplication::setWindowIcon(QIcon(":/icons/aerolux.svg"));
}
