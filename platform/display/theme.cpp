#include "platform/display/theme.hpp"
#include <QApplication>
#include <QLibraryInfo>
#include <QPainter>
#include <QProxyStyle>
#include <QStyleOption>
#include <QToolTip>
#include <QTranslator>
#include <QWidget>

namespace qt {
namespace {

constexpr int fontPixels = 13;
constexpr double pixelsInPoint = 1.5;  // windows think of 8 to 9 points as the usual size

// Fusion without its gradients and bevels.
class FlatStyle final : public QProxyStyle {
public:
    FlatStyle() : QProxyStyle("fusion") {}

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter, const QWidget* widget) const override
    {
        switch (element) {
        case PE_PanelLineEdit:
            if (auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option); frame && frame->lineWidth > 0)
                drawField(*option, *painter, option->palette.base().color());
            return;
        case PE_Frame: return drawPanel(*painter, option->rect, Qt::transparent, edgeOf(*option));
        case PE_PanelButtonTool:
            return drawPanel(*painter, option->rect, option->state & State_Sunken ? colour::chosen : colour::hover, {});
        case PE_FrameFocusRect:
            if (widget && widget->inherits("QAbstractButton")) drawPanel(*painter, option->rect, Qt::transparent, colour::accent);
            return;
        case PE_IndicatorCheckBox: return drawCheck(*option, *painter);
        case PE_IndicatorRadioButton: return drawRadio(*option, *painter);
        case PE_PanelMenu:
            painter->fillRect(option->rect, QColor(colour::border));
            return painter->fillRect(option->rect.adjusted(1, 1, -1, -1), QColor(colour::paper));
        case PE_PanelScrollAreaCorner:
        case PE_FrameStatusBarItem:
        case PE_FrameTabBarBase: return;
        default: QProxyStyle::drawPrimitive(element, option, painter, widget);
        }
    }

    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter, const QWidget* widget) const override
    {
        switch (element) {
        case CE_TabBarTabShape: return drawTab(*option, *painter);
        case CE_Splitter: return drawGrip(*option, *painter);
        case CE_ToolBar:
            painter->fillRect(option->rect, QColor(colour::paper));
            return painter->fillRect(option->rect.adjusted(0, option->rect.height() - 1, 0, 0), QColor(colour::border));
        case CE_MenuItem: return drawMenuItem(*static_cast<const QStyleOptionMenuItem*>(option), *painter, widget);
        case CE_MenuBarEmptyArea: return painter->fillRect(option->rect, QColor(colour::paper));
        case CE_MenuBarItem:
            painter->fillRect(option->rect, QColor(option->state & State_Selected ? colour::chosen : colour::paper));
            return drawItemText(painter, option->rect, int(Qt::AlignCenter) | Qt::TextShowMnemonic, option->palette,
                                option->state & State_Enabled, static_cast<const QStyleOptionMenuItem*>(option)->text, QPalette::Text);
        default: QProxyStyle::drawControl(element, option, painter, widget);
        }
    }

    void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                            const QWidget* widget) const override
    {
        if (control == CC_ScrollBar) {
            painter->fillRect(option->rect, QColor(colour::window));
            QRect slider = subControlRect(control, option, SC_ScrollBarSlider, widget).adjusted(2, 2, -2, -2);
            drawPanel(*painter, slider, option->state & (State_MouseOver | State_Sunken) ? colour::faint : colour::border, {});
            bool across = option->state & State_Horizontal;
            auto centre = [&](SubControl part) { return QRectF(subControlRect(control, option, part, widget)).center(); };
            drawChevron(*painter, centre(SC_ScrollBarSubLine), across ? Qt::LeftArrow : Qt::UpArrow, colour::faint);
            drawChevron(*painter, centre(SC_ScrollBarAddLine), across ? Qt::RightArrow : Qt::DownArrow, colour::faint);
        } else if (control == CC_ComboBox) {
            drawField(*option, *painter, option->palette.base().color());
            drawChevron(*painter, QRectF(subControlRect(control, option, SC_ComboBoxArrow, widget)).center(), Qt::DownArrow,
                        option->state & State_Enabled ? colour::quiet : colour::faint);
        } else QProxyStyle::drawComplexControl(control, option, painter, widget);
    }

    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget, QStyleHintReturn* answer) const override
    {
        if (hint == SH_ComboBox_Popup || hint == SH_MenuBar_AltKeyNavigation || hint == SH_EtchDisabledText) return 0;
        return hint == SH_UnderlineShortcut ? 1 : QProxyStyle::styleHint(hint, option, widget, answer);
    }

    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override
    {
        switch (metric) {
        case PM_ScrollBarExtent: return 12;
        case PM_MenuHMargin:
        case PM_MenuVMargin: return lineGap;
        case PM_SplitterWidth: return 7;
        case PM_TabBarTabVSpace: return 9;
        case PM_TabBarTabHSpace: return 20;
        case PM_TabBarTabShiftVertical: return 0;
        default: return QProxyStyle::pixelMetric(metric, option, widget);
        }
    }

private:
    // On a light bar, so that icons keep their colours.
    void drawMenuItem(QStyleOptionMenuItem item, QPainter& painter, const QWidget* widget) const
    {
        if (item.state & State_Selected && item.state & State_Enabled) drawPanel(painter, item.rect, colour::chosen, {});
        item.state &= ~State_Selected;
        item.palette.setColor(QPalette::Disabled, QPalette::Text, colour::faint);
        QProxyStyle::drawControl(CE_MenuItem, &item, &painter, widget);
    }

    static void drawField(const QStyleOption& option, QPainter& painter, QColor fill)
    {
        drawPanel(painter, option.rect, fill, edgeOf(option), option.state & State_HasFocus ? 2 : 1);
    }

    static QColor edgeOf(const QStyleOption& option)
    {
        return option.state & State_HasFocus ? colour::accent : option.state & State_Enabled ? colour::border : colour::line;
    }

    static QColor markColour(const QStyleOption& option) { return option.state & State_Enabled ? colour::accent : colour::faint; }
    static QColor rimColour(const QStyleOption& option) { return option.state & State_Enabled ? colour::quiet : colour::border; }

    static void drawCheck(const QStyleOption& option, QPainter& painter)
    {
        if (!(option.state & State_On)) return drawPanel(painter, option.rect, colour::paper, rimColour(option));
        drawPanel(painter, option.rect, markColour(option), {});
        QPointF centre = QRectF(option.rect).center();
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(Qt::white, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPolyline(QPolygonF({centre + QPointF(-3.5, 0.2), centre + QPointF(-1, 2.8), centre + QPointF(3.6, -2.6)}));
        painter.restore();
    }

    static void drawRadio(const QStyleOption& option, QPainter& painter)
    {
        bool on = option.state & State_On;
        double rim = on ? 4 : 1;
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(on ? markColour(option) : rimColour(option), rim));
        painter.setBrush(Qt::white);
        painter.drawEllipse(QRectF(option.rect).adjusted(rim / 2, rim / 2, -rim / 2, -rim / 2));
        painter.restore();
    }

    static void drawTab(const QStyleOption& option, QPainter& painter)
    {
        bool front = option.state & State_Selected;
        if (front || option.state & State_MouseOver) painter.fillRect(option.rect, QColor(front ? colour::paper : colour::hover));
        if (front) painter.fillRect(option.rect.adjusted(0, option.rect.height() - 2, 0, 0), QColor(colour::accent));
    }

    static void drawGrip(const QStyleOption& option, QPainter& painter)
    {
        QRect grip({}, option.state & State_Horizontal ? QSize(3, 28) : QSize(28, 3));
        grip.moveCenter(option.rect.center());
        drawPanel(painter, grip, colour::border, {});
    }
};

QPalette lightPalette()
{
    QPalette palette{QColor(colour::window), QColor(colour::window)};
    for (auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText}) {
        palette.setColor(role, colour::ink);
        palette.setColor(QPalette::Disabled, role, colour::faint);
    }
    // What a disabled field holds is still read, unlike its label.
    for (auto role : {QPalette::Text, QPalette::ButtonText}) palette.setColor(QPalette::Disabled, role, colour::quiet);
    palette.setColor(QPalette::Base, colour::paper);
    palette.setColor(QPalette::Disabled, QPalette::Base, colour::window);
    palette.setColor(QPalette::AlternateBase, colour::stripe);
    palette.setColor(QPalette::Highlight, colour::accent);
    palette.setColor(QPalette::HighlightedText, colour::paper);
    palette.setColor(QPalette::PlaceholderText, colour::faint);
    palette.setColor(QPalette::ToolTipBase, colour::paper);
    return palette;
}

}

void applyTheme()
{
    QApplication::setStyle(new FlatStyle);
    QApplication::setPalette(lightPalette());
    QToolTip::setPalette(lightPalette());
    QFont font(QStringList{"Noto Sans", "DejaVu Sans Condensed"});
    font.setPixelSize(fontPixels);
    QApplication::setFont(font);
    QLocale::setDefault(QLocale(QLocale::Polish, QLocale::Poland));
    auto* polish = new QTranslator(qApp);
    if (polish->load("qtbase_pl", QLibraryInfo::path(QLibraryInfo::TranslationsPath))) QApplication::installTranslator(polish);
}

int characters(const QFont& font, int count) { return qRound(QFontMetricsF(font).horizontalAdvance(u'0') * count); }

QColor colourOf(int32 bgr, QColor otherwise) { return bgr < 0 ? otherwise : QColor(bgr & 255, bgr >> 8 & 255, bgr >> 16 & 255); }

int32 bgrOf(const QColor& colour) { return colour.red() | colour.green() << 8 | colour.blue() << 16; }

QFont fontOf(const screen::Style& style)
{
    QFont font = QApplication::font();
    if (style.font == "monospace") {  // no family, so any that is named after it would win
        font.setFamilies({"monospace"});
        font.setStyleHint(QFont::TypeWriter);
    } else if (!style.font.empty()) font.setFamilies(QStringList{str(style.font)} + font.families());
    if (style.size) font.setPixelSize(qRound(style.size * pixelsInPoint));
    font.setBold(style.bold);
    font.setItalic(style.italic);
    return font;
}

QString tipOf(const QString& plain) { return plain.isEmpty() ? plain : "<p style='white-space:pre'>" + plain.toHtmlEscaped() + "</p>"; }

QChar accessLetter(const QString& caption)
{
    QString marked = QString(caption).remove("&&");
    auto at = marked.indexOf(u'&');
    return at >= 0 && at + 1 < marked.size() ? marked[at + 1].toUpper() : QChar();
}

void drawPanel(QPainter& painter, const QRectF& area, QColor fill, QColor edge, double edgeWidth)
{
    constexpr double radius = 3;
    double inset = edge.isValid() ? edgeWidth / 2 : 0;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(edge.isValid() ? QPen(edge, edgeWidth) : QPen(Qt::NoPen));
    painter.setBrush(fill);
    painter.drawRoundedRect(area.adjusted(inset, inset, -inset, -inset), radius, radius);
    painter.restore();
}

void drawChevron(QPainter& painter, QPointF centre, Qt::ArrowType direction, QColor ink)
{
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(centre);
    painter.rotate(direction == Qt::UpArrow ? 180 : direction == Qt::LeftArrow ? 90 : direction == Qt::RightArrow ? -90 : 0);
    painter.setPen(QPen(ink, 1.4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPolyline(QPolygonF({QPointF(-3.2, -1.6), QPointF(0, 1.6), QPointF(3.2, -1.6)}));
    painter.restore();
}

}
