// The views in which a person types or chooses without asking the window.
#include "platform/display/keys.hpp"
#include "platform/display/views.hpp"
#include "platform/values/pictures.hpp"
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QMenu>
#include <QPainter>
#include <QPlainTextEdit>
#include <QStyledItemDelegate>

using screen::ControlState, screen::Gesture, screen::Look, screen::Stroke;

namespace qt {
namespace {

constexpr int usualCharacters = 20, mostCharacters = 36, stretchesFrom = 30, arrowsWidth = 16;

bool dropsList(int key) { return key == Key::Down || key == Key::Ctrl + Key::Down || key == Key::Alt + Key::Down; }

// The arrows at the right end of a spin, or the one of a combo.
class Arrows final : public QWidget {
public:
    Arrows(LineField* field, bool both, std::function<void(int)> pressed) : QWidget(field), both(both), pressed(std::move(pressed))
    {
        setCursor(Qt::ArrowCursor);
        field->setTextMargins(2, 0, arrowsWidth, 0);
        field->installEventFilter(this);
    }

private:
    bool eventFilter(QObject*, QEvent* event) override
    {
        QSize room = parentWidget()->size();
        if (event->type() == QEvent::Resize) setGeometry(room.width() - arrowsWidth - 2, 0, arrowsWidth, room.height());
        return false;
    }
    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        QPointF centre = QRectF(rect()).center(), apart(0, both ? 4 : 0);
        QColor ink = isEnabled() ? colour::quiet : colour::faint;
        if (both) drawChevron(painter, centre - apart, Qt::UpArrow, ink);
        drawChevron(painter, centre + apart, Qt::DownArrow, ink);
    }
    void mousePressEvent(QMouseEvent* event) override { pressed(event->position().y() < height() / 2 ? 1 : -1); }
    bool both;
    std::function<void(int)> pressed;
};

class EntryView final : public View {
public:
    EntryView(Look look, QWidget* parent, Report report) : View(std::move(report)), line(new LineField(parent))
    {
        widget = line;
        label = new Label(parent);
        if (look == Look::Spin) new Arrows(line, true, [this](int direction) { spin(direction); });
        if (look == Look::Combo) new Arrows(line, false, [this](int) { offerChoices(); });
        QObject::connect(line, &QLineEdit::textEdited, [this] {
            edited = true;
            if (state().everyChange) tell({.gesture = Gesture::Change});
        });
    }
    bool isField() const override { return true; }
    bool uses(const Stroke& stroke) const override { return editsText(stroke) || spins(stroke.key) || drops(stroke.key); }
    void describe(screen::Input& input) override { describeText(input, line->text(), line->cursorPosition()); }

    void leave() override
    {
        line->home(false);
        line->untouched = true;
    }

    void take(const Stroke& stroke) override
    {
        if (spins(stroke.key)) spin(stroke.key == Key::Up ? 1 : -1);
        else if (drops(stroke.key)) offerChoices();
        else line->type(stroke);
    }

    void takeFocus(bool selectAll) override
    {
        // A box may have come between a click's press and its release. Where none did, the selection may just be dragged.
        const bool comesBack = !line->hasFocus();
        line->setFocus();
        if (!selectAll && !(comesBack && line->untouched && line->isReplacedWhole())) return;
        line->untouched = state().caret < 0;
        if (line->untouched) line->selectAll();
        else line->setCursorPosition(state().caret);
    }

private:
    bool spins(int key) const { return state().look == Look::Spin && (key == Key::Up || key == Key::Down); }
    bool drops(int key) const { return state().look == Look::Combo && dropsList(key); }

    void apply(const ControlState& now, const ControlState& before) override
    {
        label->set(str(now.caption), now.required);
        line->setPicture(now.picture, now.length);
        line->seeks = now.seeks;
        line->setReadOnly(now.readOnly);
        if (now.password != before.password) line->setEchoMode(now.password ? QLineEdit::Password : QLineEdit::Normal);
        measure(now);
        bool allSelected = line->hasSelectedText() && line->selectionLength() == line->text().size();
        if (auto shown = news(now.shown)) showText(*line, *shown);
        if (now.caret >= 0 && now.caret != before.caret) line->setCursorPosition(now.caret);
        else if (allSelected) line->selectAll();
    }

    void measure(const ControlState& now)
    {
        int held = widthOf(now.picture) ? int(widthOf(now.picture)) : now.length;
        int suggested = held ? std::clamp(held + (held < 8), 3, line->holdsNumber() ? mostDigits : mostCharacters) : usualCharacters;
        int wished = now.width ? now.width : suggested;
        bool stretches = wished >= stretchesFrom || (!held && !now.width);
        if (wished == line->wishedCharacters) return;
        line->wishedCharacters = wished;
        line->setSizePolicy(stretches ? QSizePolicy::Expanding : QSizePolicy::Maximum, QSizePolicy::Fixed);
        line->updateGeometry();
    }

    void enter(const QString& shown, int value)
    {
        if (state().readOnly) return;
        bool elsewhere = line->window()->focusWidget() != line;
        if (elsewhere) tell({.gesture = Gesture::Focus});
        showText(*line, shown);
        line->selectAll();
        edited = true;
        tell({.gesture = Gesture::Change, .value = value});
    }

    void spin(int direction)
    {
        const ControlState& now = state();
        text picture = now.picture.empty() ? text("n-14") : now.picture;
        double value = ::numberOf(parse(line->text().toStdString(), picture, typeOf<double>)) + direction * now.step;
        if (now.low != now.high) value = std::max<double>(now.low, now.high > now.low ? std::min<double>(value, now.high) : value);
        std::string shown = format(toValue(value), picture);
        if (faultOf(shown, picture, typeOf<double>).empty()) enter(str(shown), int(value));
    }

    void offerChoices()
    {
        auto* menu = new QMenu(line);
        menu->setAttribute(Qt::WA_DeleteOnClose);
        int number = 0;
        for (const std::string& choice : state().choices)
            menu->addAction(str(choice).replace("&", "&&"), [this, shown = str(choice), number = ++number] { enter(shown, number); });
        menu->popup(line->mapToGlobal(line->rect().bottomLeft()));
    }

    LineField* line;
};

class MemoView final : public View {
public:
    MemoView(QWidget* parent, Report report) : View(std::move(report)), memo(new Memo(parent))
    {
        widget = memo;
        label = new Label(parent);
        QObject::connect(memo, &QPlainTextEdit::textChanged, [this] { changed(); });
    }
    bool isField() const override { return true; }
    void take(const Stroke& stroke) override { send(stroke, memo); }
    void describe(screen::Input& input) override { describeText(input, memo->toPlainText(), memo->textCursor().position()); }

    bool uses(const Stroke& stroke) const override
    {
        constexpr int moves[] = {Key::Up, Key::Down, Key::PageUp, Key::PageDown};
        return editsText(stroke) || (stroke.key == Key::Enter && !state().readOnly) || std::ranges::count(moves, stroke.key & ~Key::Shift);
    }

private:
    struct Memo final : QPlainTextEdit {
        using QPlainTextEdit::QPlainTextEdit;
        QSize sizeOf(int width, int height) const { return {characters(font(), width), height * fontMetrics().lineSpacing() + 2 * gap}; }
        QSize sizeHint() const override { return sizeOf(wishedCharacters, lines); }
        QSize minimumSizeHint() const override { return sizeOf(std::min(wishedCharacters, usualCharacters), std::min(lines, 2)); }
        int wishedCharacters = 0, lines = 0;
    };

    void apply(const ControlState& now, const ControlState& before) override
    {
        QSignalBlocker silent(memo);
        label->set(str(now.caption), now.required);
        memo->setReadOnly(now.readOnly);
        memo->wishedCharacters = now.width ? now.width : 44;
        memo->lines = now.lines > 1 ? now.lines : 3;
        if (auto shown = news(now.shown); shown && *shown != memo->toPlainText()) memo->setPlainText(*shown);
        if (now.caret < 0 || now.caret == before.caret) return;
        QTextCursor caret = memo->textCursor();
        caret.setPosition(std::min(now.caret, memo->document()->characterCount() - 1));
        memo->setTextCursor(caret);
    }

    void changed()
    {
        int excess = state().length ? memo->document()->characterCount() - 1 - state().length : 0;
        if (excess > 0) {
            QSignalBlocker silent(memo);
            QTextCursor typed = memo->textCursor();
            typed.setPosition(std::max(0, typed.position() - excess), QTextCursor::KeepAnchor);
            typed.removeSelectedText();
            tellCut(memo, state().length);
        }
        edited = true;
        if (state().everyChange) tell({.gesture = Gesture::Change});
    }

    Memo* memo;
};

class DropListView final : public View {
public:
    DropListView(QWidget* parent, Report report) : View(std::move(report)), box(new Box(parent))
    {
        widget = box;
        label = new Label(parent);
        box->setMaxVisibleItems(16);
        box->setItemDelegate(new Spacious(box));
        box->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
        QObject::connect(box, &QComboBox::activated, [this](int index) {
            box->setCurrentIndex(state().value - 1);
            if (!state().readOnly) tell({.gesture = Gesture::Change, .value = index + 1});
        });
    }
    bool uses(const Stroke& stroke) const override { return dropsList(stroke.key) || !stroke.typed.empty(); }

    void take(const Stroke& stroke) override
    {
        if (state().readOnly) return;
        box->showPopup();
        if (!dropsList(stroke.key) && stroke.key != Key::Space) box->seek(str(stroke.typed));
    }

private:
    struct Box final : QComboBox {
        using QComboBox::QComboBox;
        QSize sizeHint() const override { return {wished + 2 * arrowsWidth, std::max(fieldHeight, fontMetrics().height() + gap)}; }
        QSize minimumSizeHint() const override { return sizeHint().boundedTo({characters(font(), usualCharacters), QWIDGETSIZE_MAX}); }
        void wheelEvent(QWheelEvent* event) override { event->ignore(); }
        void showPopup() override
        {
            view()->setMinimumWidth(view()->sizeHintForColumn(0) + arrowsWidth);
            view()->installEventFilter(this);
            sought.clear();
            QComboBox::showPopup();
        }
        // The list stays open while letters come, so that none of them reaches the next field. What fits no choice keeps the present
        // one, and after a pause a letter may begin anew.
        void seek(const QString& typed)
        {
            constexpr int pause = 1000;
            const bool paused = !typedBefore.isValid() || typedBefore.elapsed() > pause;
            typedBefore.start();
            sought += typed;
            int row = rowWith(sought);
            if (row < 0 && paused) row = rowWith(sought = typed);
            if (row < 0) QApplication::beep();
            view()->setCurrentIndex(model()->index(row < 0 ? currentIndex() : row, modelColumn()));
        }
        // One that begins so, or else has such a word: "WZ-Wydanie zewnętrzne".
        int rowWith(const QString& wanted) const
        {
            int row = findText(wanted, Qt::MatchStartsWith);
            for (QChar before : {u' ', u'-'})
                if (row < 0) row = findText(before + wanted, Qt::MatchContains);
            return row;
        }
        // Tab takes the highlighted choice of the open list, as Enter does.
        bool eventFilter(QObject*, QEvent* event) override
        {
            if (event->type() != QEvent::KeyPress) return false;
            const auto& key = *static_cast<QKeyEvent*>(event);
            if (key.key() == Qt::Key_Tab) {
                const int row = view()->currentIndex().row();
                hidePopup();
                if (row >= 0) activated(row);
            } else if (key.key() == Qt::Key_Backspace) sought.chop(1);
            else if (!key.text().isEmpty() && key.text()[0].isPrint() && (key.key() != Qt::Key_Space || !sought.isEmpty()))
                seek(key.text());
            else {
                sought.clear();
                return false;
            }
            return true;
        }
        int wished = 0;
        QString sought;
        QElapsedTimer typedBefore;
    };
    struct Spacious final : QStyledItemDelegate {
        using QStyledItemDelegate::QStyledItemDelegate;
        QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override
        {
            return QStyledItemDelegate::sizeHint(option, index).expandedTo({0, fieldHeight});
        }
    };

    void apply(const ControlState& now, const ControlState& before) override
    {
        label->set(str(now.caption), now.required);
        box->setAttribute(Qt::WA_TransparentForMouseEvents, now.readOnly);
        if (now.choices != before.choices || now.width != before.width || !box->wished) fill(now);
        box->setCurrentIndex(now.value - 1);
    }

    void fill(const ControlState& now)
    {
        box->clear();
        int widest = characters(box->font(), now.choices.empty() ? 10 : 3);
        for (const std::string& choice : now.choices) {
            box->addItem(str(choice));
            widest = std::max(widest, box->fontMetrics().horizontalAdvance(str(choice)));
        }
        box->wished = now.width ? characters(box->font(), now.width) : std::min(widest, characters(box->font(), mostCharacters));
        box->updateGeometry();
    }

    Box* box;
};

}

std::unique_ptr<View> makeFieldView(const ControlState& state, QWidget* parent, Report report)
{
    if (state.look == Look::Memo) return std::make_unique<MemoView>(parent, report);
    if (state.look == Look::DropList) return std::make_unique<DropListView>(parent, report);
    return std::make_unique<EntryView>(state.look, parent, report);
}

}
