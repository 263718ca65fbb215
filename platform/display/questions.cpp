#include "platform/display/questions.hpp"
#include "platform/display/icons.hpp"
#include "platform/display/keys.hpp"
#include "platform/display/widgets.hpp"
#include <QApplication>
#include <QBoxLayout>
#include <QCalendarWidget>
#include <QClipboard>
#include <QColorDialog>
#include <QFileDialog>
#include <QLabel>
#include <QMenu>
#include <QRegularExpression>
#include <QScrollArea>
#include <QScrollBar>
#include <QStandardPaths>
#include <QUrl>

using screen::Question;

namespace qt {
namespace {

constexpr int boxMargin = 16, boxIconSide = 36, narrowestQuestion = 260, widestQuestion = 560, tallestText = 420;
const QDate dayZero(1800, 12, 28);

// A popup has hidden before Qt tells what was chosen in it, so the answer waits for the event's end.
template <class Base> class Popup final : public Base {
public:
    Popup(QWidget* parent, Answer answer) : Base(parent), answer(std::move(answer)) {}
    int chosen = 0;
    QString value;

private:
    void hideEvent(QHideEvent* event) override
    {
        Base::hideEvent(event);
        QMetaObject::invokeMethod(
            this, [this] { finish(); }, Qt::QueuedConnection);
    }
    void finish()
    {
        if (answer) std::exchange(answer, {})(chosen, value);
        this->deleteLater();
    }
    Answer answer;
};

QString menuText(const Question::Item& item)
{
    QString words = str(item.text).trimmed(), key = str(item.key);
    if (auto hint = words.lastIndexOf(u'<'); hint > 0 && words.endsWith(u'>')) {
        key = words.mid(hint + 1).chopped(1);
        words = words.left(hint).trimmed();
    }
    return key.isEmpty() ? words : words + u'\t' + key;
}

QWidget* openMenu(const Question& question, QWidget* parent, QPoint corner, Answer answer)
{
    auto* menu = new Popup<QMenu>(parent, std::move(answer));
    QMenu* inner = menu;
    int count = int(question.items.size());
    for (int index = 0; index < count; ++index) {
        const Question::Item& item = question.items[index];
        QMenu* holder = item.level ? inner : menu;
        bool opens = !item.level && index + 1 < count && question.items[index + 1].level;
        if (opens) inner = menu->addMenu(iconNamed(item.icon), menuText(item));
        QAction* action = opens ? inner->menuAction() : item.text == "-" ? holder->addSeparator() : holder->addAction(menuText(item));
        action->setIcon(iconNamed(item.icon));
        action->setEnabled(!item.disabled);
        action->setCheckable(item.checked);
        action->setChecked(item.checked);
        QObject::connect(action, &QAction::triggered, menu, [menu, index] { menu->chosen = index + 1; });
    }
    menu->popup(corner);
    if (!menu->isVisible()) QApplication::postEvent(menu, new QHideEvent);
    auto usable = [](QAction* action) { return action->isEnabled() && !action->isSeparator() && !action->menu(); };
    if (QAction* first = menu->actions().value(std::max(0, question.standard - 1)); first && usable(first)) menu->setActiveAction(first);
    return menu;
}

void styleCalendar(QCalendarWidget& calendar)
{
    calendar.setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    for (auto [name, icon] : {std::pair{"qt_calendar_prevmonth", "poprzedni"}, {"qt_calendar_nextmonth", "nastepny"}})
        if (auto* button = calendar.findChild<QAbstractButton*>(name)) button->setIcon(iconNamed(icon));
    if (auto* bar = calendar.findChild<QWidget*>("qt_calendar_navigationbar")) {
        QPalette light = bar->palette();
        light.setColor(QPalette::Highlight, colour::window);
        light.setColor(QPalette::HighlightedText, colour::ink);
        bar->setPalette(light);
    }
}

QWidget* openCalendar(const Question& question, QWidget* parent, QPoint corner, Answer answer)
{
    auto* popup = new Popup<QFrame>(parent, std::move(answer));
    popup->setWindowFlags(Qt::Popup);
    popup->setFrameShape(QFrame::StyledPanel);
    auto* calendar = new QCalendarWidget(popup);
    auto* today = new Button(popup);
    auto* column = new QVBoxLayout(popup);
    column->setContentsMargins(lineGap, lineGap, lineGap, lineGap);
    column->addWidget(calendar);
    column->addWidget(today, 0, Qt::AlignRight);
    today->set({.caption = "Dzisiaj", .icon = iconNamed("kalendarz")});
    styleCalendar(*calendar);
    int proposed = str(question.value).toInt();
    calendar->setSelectedDate(dayZero.addDays(proposed ? proposed : int32(TODAY())));
    auto choose = [popup](QDate day) {
        popup->chosen = 1;
        popup->value = QString::number(dayZero.daysTo(day));
        popup->hide();
    };
    QObject::connect(calendar, &QCalendarWidget::clicked, popup, choose);
    QObject::connect(calendar, &QCalendarWidget::activated, popup, choose);
    QObject::connect(today, &Button::clicked, popup, [choose] { choose(dayZero.addDays(int32(TODAY()))); });
    popup->adjustSize();
    QRect room = parent->window()->geometry();
    popup->move(std::min(corner.x(), room.right() - popup->width()), std::min(corner.y(), room.bottom() - popup->height()));
    popup->show();
    calendar->setFocus();
    return popup;
}

// "Opis|*.txt;*.csv|Wszystkie|*.*", or masks alone.
QStringList fileFilters(const std::string& kinds)
{
    QStringList parts = str(kinds).replace(u'\n', u'|').replace(u';', u' ').replace("*.*", "*").split(u'|', Qt::SkipEmptyParts), filters;
    for (int index = 0; index < parts.size(); ++index) {
        bool described = index + 1 < parts.size() && parts[index + 1].startsWith(u'*') && !parts[index].startsWith(u'*');
        if (described) ++index;
        if (parts[index].contains(u'*'))
            filters << (described ? parts[index - 1].section(" (", 0, 0) + " (" + parts[index] + ")" : parts[index]);
    }
    return filters;
}

// The person's own folders, and the disks of his PC, which a remote desktop shows in this folder.
QList<QUrl> placesFor(const QFileDialog& dialog)
{
    const QFileInfoList disks = QDir(QDir::home().filePath("thinclient_drives")).entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot);
    QList<QUrl> places = dialog.sidebarUrls();
    places.removeIf([](const QUrl& place) { return !place.path().isEmpty() && !QFileInfo::exists(place.toLocalFile()); });
    QStringList wished{QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation)};
    for (const QFileInfo& disk : disks) wished << disk.filePath();
    for (const QString& folder : wished)
        if (QUrl place = QUrl::fromLocalFile(folder); !places.contains(place) && QFileInfo::exists(folder)) places << place;
    return places;
}

// A proposal without a folder, or in one that is gone, leads to the person's documents.
QString proposedPath(const Question& question)
{
    const QFileInfo wished(str(question.value));
    if (wished.isAbsolute() && (wished.isDir() || wished.dir().exists())) return wished.filePath();
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    const QDir folder(QFileInfo::exists(documents) ? documents : QDir::homePath());
    return question.kind == Question::SaveFile ? folder.filePath(wished.fileName()) : folder.path();
}

// What a name gets that is typed without an ending: that of the proposal, or the first that the dialog shows.
QString usualEnding(const Question& question)
{
    const QString proposed = QFileInfo(str(question.value)).suffix();
    return proposed.isEmpty() ? str(question.text).section("*.", 1, 1).section(QRegularExpression("\\W"), 0, 0) : proposed;
}

QWidget* openFileDialog(const Question& question, QWidget* parent, Answer answer)
{
    auto* dialog = new QFileDialog(parent, str(question.title), proposedPath(question));
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    if (QStringList filters = fileFilters(question.text); !filters.isEmpty()) dialog->setNameFilters(filters);
    if (question.kind == Question::SaveFile) {
        dialog->setAcceptMode(QFileDialog::AcceptSave);
        dialog->setDefaultSuffix(usualEnding(question));
    } else dialog->setFileMode(question.kind == Question::Folder ? QFileDialog::Directory : QFileDialog::ExistingFile);
    dialog->setSidebarUrls(placesFor(*dialog));
    dialog->setOption(QFileDialog::ShowDirsOnly, question.kind == Question::Folder);
    QObject::connect(dialog, &QDialog::finished, dialog,
                     [dialog, answer](int accepted) { answer(accepted, accepted ? dialog->selectedFiles().value(0) : ""); });
    dialog->open();
    return dialog;
}

QWidget* openColourDialog(const Question& question, QWidget* parent, Answer answer)
{
    auto* dialog = new QColorDialog(colourOf(str(question.value).toInt(), Qt::white), parent);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    if (!question.title.empty()) dialog->setWindowTitle(str(question.title));
    QObject::connect(dialog, &QDialog::finished, dialog,
                     [dialog, answer](int accepted) { answer(accepted, accepted ? QString::number(bgrOf(dialog->currentColor())) : ""); });
    dialog->open();
    return dialog;
}

}

QWidget* openQuestion(const Question& question, QWidget* parent, QPoint corner, Answer answer)
{
    switch (question.kind) {
    case Question::Menu: return openMenu(question, parent, corner, std::move(answer));
    case Question::Day: return openCalendar(question, parent, corner, std::move(answer));
    case Question::Colour: return openColourDialog(question, parent, std::move(answer));
    default: return openFileDialog(question, parent, std::move(answer));
    }
}

MessageBox::MessageBox(const Question& asked, QWidget* workspace, Answer answer)
    : Frame(workspace), question(asked), answer(std::move(answer))
{
    if (question.items.empty()) question.items = {{.text = "OK"}};
    focused = std::clamp(question.standard, 1, int(question.items.size())) - 1;
    setTitle(str(question.title), {}, {Command::Close});
    auto* grid = new QGridLayout(body);
    grid->setContentsMargins(boxMargin, boxMargin, boxMargin, boxMargin - lineGap);
    grid->setSpacing(boxMargin);
    if (QIcon icon = iconNamed(question.icon); !icon.isNull()) {
        auto* picture = new QLabel(body);
        picture->setPixmap(icon.pixmap({boxIconSide, boxIconSide}, devicePixelRatioF()));
        grid->addWidget(picture, 0, 0, Qt::AlignTop);
    }
    grid->addWidget(makeText(), 0, 1);
    auto* row = new QHBoxLayout;
    row->setSpacing(gap);
    row->addStretch();
    for (const Question::Item& item : question.items) {
        auto* button = buttons.emplace_back(new Button(body));
        button->set({.caption = str(item.text), .icon = iconNamed(item.icon), .wishedCharacters = 11});
        connect(button, &Button::clicked, this, [this, number = int(buttons.size())] { choose(number); });
        row->addWidget(button);
    }
    refusal = new QLabel(body);
    refusal->hide();
    refusal->setWordWrap(true);
    QPalette warning = palette();
    warning.setColor(QPalette::WindowText, colour::red);
    refusal->setPalette(warning);
    grid->addWidget(refusal, 1, 1);
    grid->addLayout(row, 2, 0, 1, 2);
    int titled = std::min(widestQuestion, fontMetrics().horizontalAdvance(str(question.title)) * 9 / 8 + 2 * titleHeight);
    resize(leastOuter().expandedTo({titled, 0}).grownBy({shadow, shadow, shadow, shadow}));
}

QWidget* MessageBox::makeText()
{
    auto* words = new QLabel;
    words->setTextFormat(Qt::PlainText);
    words->setText(str(question.text).trimmed());
    words->setWordWrap(true);
    int width = std::clamp(fontMetrics().size(0, words->text()).width() + gap, narrowestQuestion, widestQuestion);
    words->setFixedSize(width, std::max(words->heightForWidth(width), question.icon.empty() ? 0 : boxIconSide));
    if (words->height() <= tallestText) return words;
    longText = new QScrollArea;
    longText->setWidget(words);
    longText->setFocusPolicy(Qt::NoFocus);
    longText->setFixedSize(width + boxMargin, tallestText);
    return longText;
}

void MessageBox::refuse(const QString& code)
{
    refused << code;
    refusal->setText((refused.size() == 1 ? "Nie przyjęto zeskanowanego kodu: " : "Nie przyjęto zeskanowanych kodów: ") + refused.join(", ")
                     + ".\nZeskanuj ponownie po zamknięciu tego okna.");
    const int width = std::clamp(fontMetrics().size(0, refusal->text()).width() + gap, narrowestQuestion, widestQuestion);
    refusal->setFixedSize(width, refusal->heightForWidth(width));
    refusal->show();
    QRect area = outer();
    const QPoint centre = area.center();
    area.setSize(leastOuter().expandedTo(area.size()));
    area.moveCenter(centre);
    setOuter(area);
}

QSize MessageBox::leastOuter() const { return framed(body->sizeHint()); }

void MessageBox::restoreFocus() { buttons[focused]->setFocus(); }

void MessageBox::choose(int item)
{
    if (answer) std::exchange(answer, {})(item, {});
}

void MessageBox::take(const screen::Stroke& stroke)
{
    using namespace Key;
    int count = int(buttons.size()), key = stroke.key;
    if (key == Enter || key == Space) return choose(focused + 1);
    if (key == Esc) return choose(0);
    if (longText && (key == PageDown || key == PageUp))
        return longText->verticalScrollBar()->triggerAction(key == PageDown ? QScrollBar::SliderPageStepAdd
                                                                            : QScrollBar::SliderPageStepSub);
    if (key == Ctrl + 'C') return QApplication::clipboard()->setText(str(question.text));
    if (key == Right || key == Down || key == Tab) focused = (focused + 1) % count;
    if (key == Left || key == Up || key == Shift + Tab) focused = (focused + count - 1) % count;
    restoreFocus();
    QString letter = (key & modifierKeys) == Alt ? QString(QChar(bareKey(key))) : str(stroke.typed).toUpper();
    for (int index = 0; index < count; ++index)
        if (letter == accessLetter(str(question.items[index].text))) return choose(index + 1);
}

}
