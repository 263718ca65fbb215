#include "platform/display/widgets.hpp"
#include "platform/display/keys.hpp"
#include "platform/values/pictures.hpp"
#include <QPainter>
#include <QToolTip>
#include <QValidator>

namespace qt {
namespace {

constexpr int starWidth = 9, padding = 8, partGap = 5, dropWidth = 8, leastButtonWidth = 68;
constexpr int widestText = 640;  // longer texts go on in the next line
constexpr int narrowestText = 160, narrowestField = 12, fieldPadding = 12;

}

Label::Label(QWidget* parent) : QWidget(parent) { setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed); }

void Label::set(const QString& caption, bool required)
{
    if (caption == words && required == starred) return;
    words = caption;
    starred = required;
    measured = {};
    setAccessibleName(caption);
    updateGeometry();
    update();
}

int Label::flags() const { return int(alignment | Qt::AlignVCenter) | (yields ? 0 : Qt::TextShowMnemonic); }

QSize Label::sizeHint() const
{
    if (!measured.isValid()) {
        measured = fontMetrics().boundingRect(QRect(0, 0, widestText, 0), flags() | Qt::TextWordWrap, words).size();
        measured.rwidth() += 2 + (starred ? starWidth : 0);
        measured = measured.expandedTo({characters(font(), wishedCharacters), fontMetrics().height()});
    }
    return measured.grownBy(contentsMargins());
}

void Label::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::FontChange) measured = {};
    QWidget::changeEvent(event);
}

QSize Label::minimumSizeHint() const
{
    QSize size = sizeHint();
    return yields && size.height() < 2 * fontMetrics().height() ? size.boundedTo({narrowestText, size.height()}) : size;
}

void Label::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    bool oneLine = sizeHint().height() < 2 * fontMetrics().height();
    QRect drawn;
    if (oneLine)
        painter.drawText(contentsRect(), flags(), yields ? fontMetrics().elidedText(words, Qt::ElideRight, width()) : words, &drawn);
    else painter.drawText(contentsRect(), flags() | Qt::TextWordWrap, words, &drawn);
    if (!starred) return;
    painter.setPen(QColor(isEnabled() ? colour::red : colour::faint));
    painter.drawText(QRect(drawn.right() + 1, drawn.top(), starWidth, fontMetrics().height()), Qt::AlignRight, "*");
}

Button::Button(QWidget* parent) : QAbstractButton(parent)
{
    setFocusPolicy(Qt::NoFocus);
    setAttribute(Qt::WA_Hover);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void Button::set(Face next)
{
    face = std::move(next);
    if (face.caption.isEmpty() && !face.icon.isNull()) face.keyHint.clear();
    setAccessibleName(face.caption);
    contentWidth = measureContent();
    updateGeometry();
    update();
}

QFont hintFont(QFont small)
{
    small.setBold(false);
    small.setPixelSize(11);
    return small;
}

int Button::measureContent() const
{
    int width = -partGap;
    if (!face.icon.isNull()) width += iconSide + partGap;
    if (!face.caption.isEmpty()) width += fontMetrics().size(Qt::TextShowMnemonic, face.caption).width() + partGap;
    if (!face.keyHint.isEmpty()) width += QFontMetrics(hintFont(font())).horizontalAdvance(face.keyHint) + partGap;
    return std::max(0, width + (face.drop ? dropWidth + partGap : 0));
}

QSize Button::sizeHint() const
{
    bool compact = face.caption.size() <= 3 && face.keyHint.isEmpty() && face.caption != "OK";
    int width = compact ? std::max(buttonHeight, contentWidth + 2 * partGap) : std::max(leastButtonWidth, contentWidth + 2 * padding);
    int lines = std::max(face.lines, int(face.caption.count(u'\n')) + 1);
    int height = std::max(face.caption.isEmpty() ? fieldHeight : buttonHeight, lines * fontMetrics().height() + gap);
    return {std::max(width, characters(font(), face.wishedCharacters)), height};
}

void Button::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    bool usable = isEnabled();
    QColor fill = !usable                         ? colour::window
                  : isDown() || face.on           ? colour::chosen
                  : underMouse() || face.standard ? colour::hover
                                                  : face.fill;
    QColor edge = !usable ? colour::line : hasFocus() || face.standard || face.on ? colour::accent : colour::border;
    drawPanel(painter, rect(), fill, edge, hasFocus() ? 2 : 1);
    int x = (width() - contentWidth) / 2;
    if (!face.icon.isNull()) {
        face.icon.paint(&painter, {x, (height() - iconSide) / 2, iconSide, iconSide}, Qt::AlignCenter,
                        usable ? QIcon::Normal : QIcon::Disabled);
        x += iconSide + partGap;
    }
    auto write = [&](const QString& words, const QFont& font, QColor ink, int lower) {
        if (words.isEmpty()) return;
        int length = QFontMetrics(font).size(Qt::TextShowMnemonic, words).width();
        painter.setFont(font);
        painter.setPen(usable ? ink : colour::faint);
        painter.drawText(QRect(x, lower, length, height()), int(Qt::AlignCenter) | Qt::TextShowMnemonic | Qt::TextDontClip, words);
        x += length + partGap;
    };
    write(face.caption, font(), face.ink, 0);
    write(face.keyHint, hintFont(font()), colour::quiet, 1);
    if (face.drop) drawChevron(painter, {x + dropWidth / 2.0, height() / 2.0}, Qt::DownArrow, usable ? colour::quiet : colour::faint);
}

void tellCut(QWidget* field, int length)
{
    constexpr int shown = 5000;  // milliseconds
    QToolTip::showText(field->mapToGlobal(QPoint(0, field->height())),
                       "Pole jest pełne. Największa liczba znaków: " + QString::number(length), field, {}, shown);
}

// What is typed or pasted is cut where the field ends, and the person told. Numbers, days and times are never trimmed: the window judges them whole.
class LengthRule final : public QValidator {
public:
    explicit LengthRule(LineField& field) : QValidator(&field), field(field) {}

    State validate(QString& typed, int& caret) const override
    {
        if (!field.showing) {
            while (caret > 0 && (typed[caret - 1] == u'\n' || typed[caret - 1] == u'\r')) typed.remove(--caret, 1);
            for (; caret > 0 && (typed[0] == u'\n' || typed[0] == u'\r' || typed[0] == u'\t'); --caret) typed.remove(0, 1);
            if (!field.holdsNumber()) typed.replace(u'\n', u' ').replace(u'\r', u' ').replace(u'\t', u' ');
            // A text that the window put there may be too long, and must still be open to deleting.
            int excess = field.length ? std::clamp(int(typed.size()) - std::max(field.length, accepted), 0, caret) : 0;
            typed.remove(caret -= excess, excess);
            if (excess) tellCut(&field, field.length);
        }
        accepted = int(typed.size());
        return Acceptable;
    }

private:
    LineField& field;
    mutable int accepted = 0;
};

LineField::LineField(QWidget* parent) : QLineEdit(parent)
{
    setFocusPolicy(Qt::NoFocus);
    setValidator(new LengthRule(*this));
    setTextMargins(2, 0, 2, 0);
}

void LineField::setPicture(::text next, int most)
{
    picture = next;
    auto is = [&](::text kind) { return startsWith(replaced(picture, "@", ""), kind); };
    length = is("n") || is("d") || is("t") ? 0 : most;
    if (int shown = is("s") ? int(widthOf(picture)) : 0) length = length ? std::min(length, shown) : shown;
    setAlignment(holdsNumber() ? Qt::AlignRight | Qt::AlignVCenter : Qt::AlignLeft | Qt::AlignVCenter);
}

bool LineField::holdsNumber() const { return startsWith(picture, "n") || startsWith(picture, "@n"); }

void LineField::type(screen::Stroke stroke)
{
    bool moves = stroke.typed.empty() && std::ranges::count(std::array{Key::Left, Key::Right, Key::Home, Key::End}, bareKey(stroke.key));
    if (!moves && standsForNothing()) selectAll();
    untouched = false;
    send(stroke, this);
}

// "<nieokreślony>", "<auto>": such a text of the window is replaced whole, never edited.
bool LineField::standsForNothing() const { return !isReadOnly() && !isModified() && text().startsWith(u'<') && text().endsWith(u'>'); }

void LineField::mousePressEvent(QMouseEvent* event)
{
    pressedAt = event->pos();
    QLineEdit::mousePressEvent(event);
}

// Who clicks into a number means to type another: a caret there makes 121 of 1 and 12. So the first click selects all of it, whether it brings the
// focus or finds it there. It is the first while the field is `untouched`; the next one places the caret.
void LineField::mouseReleaseEvent(QMouseEvent* event)
{
    constexpr int unsteady = 4;  // a hand moves so far in a click; farther it drags, and its selection stays
    QLineEdit::mouseReleaseEvent(event);
    if (standsForNothing()) selectAll();
    if (event->button() != Qt::LeftButton || !hasFocus()) return;  // the window may have kept the focus elsewhere
    const bool first = std::exchange(untouched, false), dragged = (event->pos() - pressedAt).manhattanLength() > unsteady;
    if (first && isReplacedWhole() && !(dragged && hasSelectedText())) selectAll();
}

// Its thousands and decimals are words of their own to Qt.
void LineField::mouseDoubleClickEvent(QMouseEvent* event)
{
    QLineEdit::mouseDoubleClickEvent(event);
    if (event->button() == Qt::LeftButton && isReplacedWhole()) selectAll();
}

// The selection outlasts a box or another window in front; it goes when the window itself moves on.
void LineField::focusOutEvent(QFocusEvent*)
{
    QFocusEvent passing(QEvent::FocusOut, Qt::ActiveWindowFocusReason);
    QLineEdit::focusOutEvent(&passing);
}

QSize LineField::sizeHint() const
{
    QMargins sides = textMargins();
    return {characters(font(), wishedCharacters) + fieldPadding + sides.right(), std::max(fieldHeight, fontMetrics().height() + gap)};
}

QSize LineField::minimumSizeHint() const
{
    QSize size = sizeHint();
    return size.boundedTo({characters(font(), narrowestField) + fieldPadding + textMargins().right(), size.height()});
}

void showText(LineField& field, const QString& shown)
{
    if (field.text() == shown) return;
    field.showing = true;
    field.setText(shown);
    field.showing = false;
    if (!field.hasFocus()) field.setCursorPosition(0);
}

bool editsText(const screen::Stroke& stroke)
{
    using namespace Key;
    if (stroke.key & Alt) return false;
    if (!stroke.typed.empty()) return true;
    constexpr int moves[] = {Left, Right, Home, End, Back};
    constexpr int commands[] = {Delete,     Shift + Delete, Ctrl + Delete, Shift + Insert, Ctrl + Insert,
                                Ctrl + 'A', Ctrl + 'C',     Ctrl + 'V',    Ctrl + 'X',     Ctrl + 'Z'};
    return std::ranges::count(moves, bareKey(stroke.key)) || std::ranges::count(commands, stroke.key);
}

}
