#include "platform/display/shell.hpp"
#include "platform/display/icons.hpp"
#include "platform/display/keys.hpp"
#include "platform/runtime/working.hpp"
#include <QApplication>
#include <QHBoxLayout>
#include <QLabel>
#include <QMenuBar>
#include <QStatusBar>
#include <QTabBar>
#include <QToolBar>

using screen::Gesture;
using Entry = screen::HostState::Entry;

namespace qt {
namespace {

constexpr int widestTask = 220, widestZone = 360;

struct Commands final : QToolBar {
    using QToolBar::QToolBar;
    void paintEvent(QPaintEvent*) override {}  // the line around it draws the frame
};

bool sameEntry(const Entry& a, const Entry& b)
{
    auto all = [](const Entry& e) { return std::tie(e.text, e.icon, e.key, e.level, e.id, e.disabled, e.inToolbar); };
    return all(a) == all(b);
}

}

Shell::Shell(Report report)
    : workspace(new Workspace(this, [this](screen::Input input) { tell(std::move(input)); })), report(std::move(report)),
      toolbar(new Commands(this)), scanner(new LineField(this)), taskbar(new QTabBar(this))
{
    setWindowTitle("Torvan");
    setWindowIcon(iconNamed("qel"));
    setCentralWidget(workspace);
    menuBar()->setNativeMenuBar(false);
    buildToolbar();
    taskbar->setFocusPolicy(Qt::NoFocus);
    taskbar->setExpanding(false);
    taskbar->setUsesScrollButtons(false);
    taskbar->setElideMode(Qt::ElideRight);
    taskbar->setFixedHeight(fieldHeight + 3);
    taskbar->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    statusBar()->setSizeGripEnabled(false);
    statusBar()->addWidget(taskbar, 1);
    connect(taskbar, &QTabBar::tabBarClicked, this, [this](int index) { workspace->bringForward(taskbar->tabData(index).toInt()); });
    workspace->changed = [this] {
        showTasks();
        if (scanning) scanner->setFocus();
        else workspace->restoreFocus();
    };
}

Shell::~Shell()
{
    report = [](screen::Input) {};
    delete workspace;
}

void Shell::buildToolbar()
{
    // The commands give way when the room is short, the scanner's field does not.
    auto* whole = addToolBar("");
    whole->setMovable(false);
    auto* line = new QWidget(whole);
    auto* parts = new QHBoxLayout(line);
    parts->setContentsMargins({});
    parts->setSpacing(0);
    parts->addWidget(toolbar, 1);
    parts->addWidget(new QLabel("Skaner ", line));
    parts->addWidget(scanner);
    whole->addWidget(line);
    toolbar->setMovable(false);
    toolbar->setIconSize({18, 18});
    toolbar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    auto* slack = new QWidget(toolbar);
    slack->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    toolbarEnd = toolbar->addWidget(slack);
    scanner->wishedCharacters = 24;
    scanner->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    scanner->setPlaceholderText("kod i Enter (Ctrl+Alt+0)");
    scanner->addAction(iconNamed("kod_kreskowy"), QLineEdit::LeadingPosition);
    whole->setContentsMargins(lineGap, 0, lineGap, 1);
}

QAction* Shell::actionFor(const Entry& entry, QObject* owner)
{
    auto* action = new QAction(iconNamed(entry.icon), str(entry.key.empty() ? entry.text : entry.text + '\t' + entry.key), owner);
    action->setIconText(str(entry.text).remove(u'&'));
    action->setToolTip(tipOf(action->iconText() + str(entry.key.empty() ? "" : " (" + entry.key + ")")));
    action->setEnabled(!entry.disabled);
    connect(action, &QAction::triggered, this, [this, id = entry.id] { tell({.gesture = Gesture::Menu, .value = id}); });
    return action;
}

void Shell::buildMenu()
{
    for (QMenu* old : menuBar()->findChildren<QMenu*>(Qt::FindDirectChildrenOnly)) old->deleteLater();
    menuBar()->clear();
    std::vector<QMenu*> open;  // by level
    for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
        open.resize(std::min<std::size_t>(open.size(), entry->level));
        bool opens = open.empty() || (std::next(entry) != entries.end() && std::next(entry)->level > entry->level);
        if (opens) {
            QString title = str(entry->text);
            open.push_back(open.empty() ? menuBar()->addMenu(title) : open.back()->addMenu(iconNamed(entry->icon), title));
            open.back()->setEnabled(!entry->disabled);
            continue;
        }
        QAction* action = entry->text == "-" ? open.back()->addSeparator() : actionFor(*entry, open.back());
        open.back()->addAction(action);
        if (entry->inToolbar) toolbar->insertAction(toolbarEnd, action);
    }
    for (QWidget* button : toolbar->findChildren<QWidget*>()) button->setFocusPolicy(Qt::NoFocus);
}

void Shell::host(const screen::HostState& state)
{
    setWindowTitle(str(state.title));
    showZones(state.zones);
    if (std::ranges::equal(state.menu, entries, sameEntry)) return;
    entries = state.menu;
    buildMenu();
}

void Shell::showZones(const std::vector<std::string>& texts)
{
    while (zones.size() < texts.size()) {
        auto* zone = zones.emplace_back(new QLabel(this));
        zone->setTextFormat(Qt::PlainText);
        zone->setContentsMargins(margin, 0, margin, 0);
        statusBar()->addPermanentWidget(zone);
    }
    for (std::size_t index = 0; index < zones.size(); ++index) {
        QString words = index < texts.size() ? str(texts[index]) : "";
        zones[index]->setText(fontMetrics().elidedText(words, Qt::ElideRight, widestZone));
        zones[index]->setToolTip(tipOf(words));
        zones[index]->setVisible(!words.isEmpty());
    }
}

void Shell::showTasks()
{
    auto tasks = workspace->tasks();
    while (taskbar->count() > int(tasks.size())) taskbar->removeTab(taskbar->count() - 1);
    for (int index = 0; index < int(tasks.size()); ++index) {
        const Workspace::Task& task = tasks[index];
        QString title = fontMetrics().elidedText(task.title, Qt::ElideRight, widestTask).replace("&", "&&");
        if (index == taskbar->count()) taskbar->addTab(title);
        if (taskbar->tabText(index) != title) taskbar->setTabText(index, title);
        if (taskbar->tabIcon(index).cacheKey() != task.icon.cacheKey()) taskbar->setTabIcon(index, task.icon);
        taskbar->setTabData(index, task.thread);
        taskbar->setTabToolTip(index, tipOf(task.title + "\nNastępne okno: Ctrl+Tab"));
        if (task.thread == workspace->frontThread()) taskbar->setCurrentIndex(index);
    }
}

void Shell::mirror(std::shared_ptr<const screen::WindowState> state)
{
    if (threadOfWindow.emplace(state->id, state->thread).second && !state->invisible) scanning = false;
    workspace->mirror(std::move(state));
}

void Shell::remove(int window)
{
    threadOfWindow.erase(window);
    workspace->remove(window);
    gate.closed(window);
}

void Shell::ask(const screen::Question& question)
{
    scanning = false;
    workspace->ask(question);
    gate.asked(question.kind != screen::Question::Menu && question.kind != screen::Question::Day);
}

void Shell::tell(screen::Input input)
{
    if (!input.window) workspace->tellTyping();
    auto owner = input.gesture == Gesture::Answer ? threadOfWindow.end() : threadOfWindow.find(input.window);
    input.sequence = owner == threadOfWindow.end() ? gate.sent(0, 0) : gate.sent(owner->second, input.window);
    report(std::move(input));
}

int Shell::listeningThread() const
{
    int front = workspace->frontThread();
    return workspace->asks(front) ? 0 : front;
}

void Shell::closeEvent(QCloseEvent* event)
{
    event->ignore();
    tell({.gesture = Gesture::CloseBox});
}

void Shell::beforeClick(QWidget* widget)
{
    if (widget == scanner || scanner->isAncestorOf(widget)) {
        scanning = true;
        return scanner->setFocus();
    }
    if (scanning) leaveScanner();
    workspace->clicked(widget);
}

void Shell::leaveScanner()
{
    scanning = false;
    workspace->restoreFocus();
}

void Shell::deliver(const screen::Stroke& stroke)
{
    if (scanning) scan(stroke);
    else if (!takeOwnKey(stroke.key)) workspace->take(stroke);
}

// Over any window a box takes them, to tell that nobody else has.
bool Shell::takesWholeCodes() const
{
    return !scanning
           && (workspace->frontTakesWholeCodes() || (workspace->asks(workspace->frontThread()) && !QApplication::activePopupWidget()));
}

bool Shell::workHears(int key) const { return listeningThread() && workspace->frontClaims(Key::Working) && workspace->frontClaims(key); }

// Its Enter must not answer a box that nobody has read.
void Shell::deliverCode(const std::string& code)
{
    if (!workspace->asks(workspace->frontThread())) return tell({.gesture = Gesture::Answer, .typed = code});
    QApplication::beep();
    workspace->refuseCode(code);
}

void Shell::scan(const screen::Stroke& stroke)
{
    if (editsText(stroke)) return scanner->type(stroke);
    std::string code = scanner->text().trimmed().toStdString();
    scanner->clear();
    // The field stays ready for the next code, unless this one opens a window or the one in front takes codes by itself.
    const bool entered = stroke.key == Key::Enter && !code.empty();
    if (!entered || workspace->frontTakesWholeCodes()) leaveScanner();
    if (entered) tell({.gesture = Gesture::Answer, .typed = code});
    else if (stroke.key != Key::Enter && stroke.key != Key::Esc && stroke.key != Key::Tab) deliver(stroke);
}

// The window in front has the first claim on every key but the one that leaves it.
bool Shell::takeOwnKey(int key)
{
    if ((key & ~Key::Shift) == Key::Ctrl + Key::Tab) {
        workspace->bringNextForward(key & Key::Shift ? -1 : 1);
        return true;
    }
    bool bare = !workspace->frontThread();
    if (!bare && (!(key & (Key::Ctrl + Key::Alt)) || workspace->frontClaims(key))) return false;
    if (key == Key::Ctrl + Key::Alt + '0') {
        scanning = true;
        scanner->setFocus();
        return true;
    }
    for (const Entry& entry : entries) {
        if (entry.disabled || keyNamed(entry.key) != key) continue;
        tell({.gesture = Gesture::Menu, .value = entry.id});
        return true;
    }
    for (QAction* menu : menuBar()->actions()) {
        bool byLetter = (key & modifierKeys) == Key::Alt && bareKey(key) && accessLetter(menu->text()) == QChar(bareKey(key));
        if (!byLetter && !(bare && (key == Key::Alt || key == Key::F10))) continue;
        menuBar()->setActiveAction(menu);
        if (menu->menu()->isVisible() && !menu->menu()->activeAction()) send({Key::Down}, menu->menu());
        return true;
    }
    return false;
}

}
