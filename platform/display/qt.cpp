#include "platform/display/qt.hpp"
#include "platform/display/icons.hpp"
#include "platform/display/questions.hpp"
#include "platform/display/screenroom.hpp"
#include "platform/display/shell.hpp"
#include <QApplication>
#include <QClipboard>
#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QMessageBox>
#include <QPainter>
#include <QProcess>
#include <QPushButton>
#include <QStandardPaths>
#include <QThread>
#include <QTimer>
#include <QUrl>
#include <clocale>
#include <future>

using qt::str;

namespace {

constexpr QSize smallestScreen{1366, 768};
constexpr std::chrono::seconds clipboardPatience{2}, viewerPatience{15};

// The application lives to the end of the process: Qt does not take well to being started twice.
void startQt(int& argc, char** argv)
{
    if (qApp) return;
    new QApplication(argc, argv);
    std::setlocale(LC_NUMERIC, "C");  // Qt has taken over the user's comma, by which SQLite would read 192.85 in JSON as 192
    QApplication::setQuitOnLastWindowClosed(false);
    qt::applyTheme();
}

void startQtWithoutScreen()
{
    static char name[] = "torvan", option[] = "-platform", platform[] = "offscreen";
    static char* arguments[] = {name, option, platform, nullptr};
    static int count = 3;
    if (qApp) return;
    // The offscreen platform remarks on every window that it cannot raise it.
    static QtMessageHandler usual = qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& where, const QString& message) {
        if (!message.startsWith("This plugin does not support")) usual(type, where, message);
    });
    startQt(count, arguments);
}

void letQtCatchUp()
{
    for (int round = 0; round < 3; ++round) QApplication::processEvents();
}

void saveElsewhere(QWidget* over, const QString& file)
{
    const screen::Question where{.kind = screen::Question::SaveFile,
                                 .title = "Zapisz kopię",
                                 .value = QDir(str(documentsFolder())).filePath(QFileInfo(file).fileName()).toStdString()};
    qt::openQuestion(where, over, {}, [=](int accepted, const QString& chosen) {
        if (!accepted || QFileInfo(chosen) == QFileInfo(file)) return;
        QFile::remove(chosen);  // the dialog has asked
        if (!QFile::copy(file, chosen)) QMessageBox::warning(over, "Torvan", "Nie można zapisać pliku " + chosen);
    });
}

// One at a time: the lower of two would keep the keys from what the upper one opens.
void whenNothingAsks(QWidget* over, const std::function<void()>& work)
{
    QWidget* asking = QApplication::activeModalWidget();
    if (!asking) return work();
    QObject::connect(
        asking, &QObject::destroyed, over, [=] { whenNothingAsks(over, work); }, Qt::QueuedConnection);
}

void sayNotOpened(QWidget* over, const QString& name, bool file)
{
    QString words = file ? "Na tym komputerze nie ma programu, który otworzy ten plik.\nPlik jest zapisany jako:\n"
                         : "Na tym komputerze nie ma programu, który otworzy adres:\n";
    auto* box = new QMessageBox(QMessageBox::NoIcon, "Torvan", words + name, QMessageBox::NoButton, over);
    box->setIconPixmap(qt::iconNamed("info").pixmap(32));
    if (file)
        QObject::connect(box->addButton("Zapisz &kopię…", QMessageBox::ActionRole), &QPushButton::clicked, over,
                         [=] { saveElsewhere(over, name); });
    box->setDefaultButton(box->addButton("&Zamknij", QMessageBox::RejectRole));  // it comes late, under keys that were meant for a window
    box->setTextFormat(Qt::PlainText);
    box->setTextInteractionFlags(Qt::TextSelectableByMouse);
    box->setAttribute(Qt::WA_DeleteOnClose);
    box->open();
}

std::unique_ptr<qt::Shell> shellWithoutScreen()
{
    startQtWithoutScreen();
    auto shell = std::make_unique<qt::Shell>([](screen::Input) {});
    shell->setFixedSize(smallestScreen);
    shell->show();
    shell->activateWindow();
    letQtCatchUp();
    return shell;
}

}

struct QtDisplay::Parts {
    qt::Shell shell;
    template <class Work> void later(Work work) { QMetaObject::invokeMethod(&shell, std::move(work), Qt::QueuedConnection); }
};

QtDisplay::QtDisplay(int& argc, char** argv, std::function<void(screen::Input)> report)
{
    startQt(argc, argv);
    parts.reset(new Parts{qt::Shell(std::move(report))});
    qt::Shell& shell = parts->shell;
    qt::fillScreen(shell);
    shell.activateWindow();
}

QtDisplay::~QtDisplay() = default;

int QtDisplay::run() { return QApplication::exec(); }

void QtDisplay::quit()
{
    parts->later([] { QApplication::exit(0); });
}

void QtDisplay::show(std::shared_ptr<const screen::WindowState> state)
{
    parts->later([this, state] { parts->shell.mirror(state); });
}

void QtDisplay::close(int window)
{
    parts->later([this, window] { parts->shell.remove(window); });
}

void QtDisplay::ask(std::shared_ptr<const screen::Question> question)
{
    parts->later([this, question] { parts->shell.ask(*question); });
}

void QtDisplay::waits(int thread, std::int64_t sequence)
{
    parts->later([=, this] { parts->shell.gate.handled(thread, sequence); });
}

void QtDisplay::rests(std::int64_t sequence)
{
    parts->later([this, sequence] { parts->shell.gate.rested(sequence); });
}

void QtDisplay::bringForward(int thread)
{
    parts->later([this, thread] { parts->shell.workspace->bringForward(thread); });
}

void QtDisplay::host(std::shared_ptr<const screen::HostState> state)
{
    parts->later([this, state] { parts->shell.host(*state); });
}

// The desktop has one signal, of its own tone and length.
void QtDisplay::beep(int, int)
{
    parts->later([] { QApplication::beep(); });
}

// Qt's own opening never learns whether a viewer was found. The opener has no parent, since a viewer must outlast the program;
// it may wait for the viewer, so a late failure is not about opening.
void QtDisplay::openOutside(text addressOrFile)
{
    parts->later([shell = &parts->shell, name = str(addressOrFile)] {
        const QFileInfo file(name);
        auto failed = [=] {
            whenNothingAsks(shell, [=] { sayNotOpened(shell, file.exists() ? file.absoluteFilePath() : name, file.exists()); });
        };
        auto* opener = new QProcess;
        QObject::connect(opener, &QProcess::errorOccurred, shell, [=](QProcess::ProcessError error) {
            if (error != QProcess::FailedToStart) return;
            opener->deleteLater();
            failed();
        });
        QObject::connect(opener, &QProcess::finished, shell, [=, limit = QDeadlineTimer(viewerPatience)](int status) {
            opener->deleteLater();
            if (status != 0 && !limit.hasExpired()) failed();
        });
        opener->setStandardInputFile(QProcess::nullDevice());
        opener->setProcessChannelMode(QProcess::ForwardedChannels);
        opener->start("xdg-open", {file.exists() ? file.absoluteFilePath() : QUrl::fromUserInput(name).toString(QUrl::FullyEncoded)});
    });
}

void QtDisplay::copy(text words)
{
    parts->later([words = str(words)] { QApplication::clipboard()->setText(words); });
}

std::string QtDisplay::pasted()
{
    auto read = [] { return QApplication::clipboard()->text().toStdString(); };
    if (QThread::currentThread() == qApp->thread()) return read();
    auto task = std::make_shared<std::packaged_task<std::string()>>(read);
    auto answer = task->get_future();
    parts->later([task] { (*task)(); });
    return answer.wait_for(clipboardPatience) == std::future_status::ready ? answer.get() : "";
}

bool hasScreen()
{
    if (!qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) return !qgetenv("QT_QPA_PLATFORM").startsWith("offscreen");
    return !qEnvironmentVariableIsEmpty("DISPLAY") || !qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY");
}

std::string documentsFolder() { return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation).toStdString(); }

void drawPicture(const screen::HostState& host, const std::vector<std::shared_ptr<const screen::WindowState>>& bottomToTop,
                 const screen::Question* box, const std::string& pngFile)
{
    auto shell = shellWithoutScreen();
    shell->host(host);
    letQtCatchUp();
    for (const auto& window : bottomToTop) shell->mirror(window);
    letQtCatchUp();
    if (box) shell->ask(*box);
    letQtCatchUp();
    QPixmap picture = shell->grab();
    QWidget* above = QApplication::activePopupWidget() ? QApplication::activePopupWidget() : QApplication::activeModalWidget();
    if (above) {
        QRect area(shell->mapFromGlobal(above->pos()), above->size());
        if (!box || !box->control) area.moveCenter(shell->rect().center());
        QPainter(&picture).drawPixmap(area.topLeft(), above->grab());
    }
    if (!picture.save(str(pngFile), "PNG")) throw std::runtime_error("Nie udało się zapisać obrazu " + pngFile);
}

Pixels leastSize(const screen::WindowState& state)
{
    auto shell = shellWithoutScreen();
    auto shown = std::make_shared<screen::WindowState>(state);
    shown->invisible = shown->minimised = false;
    shell->mirror(shown);
    QSize least = shell->workspace->viewOf(state.id)->leastAt(roomForWindows.width);
    return {least.width(), least.height()};
}
