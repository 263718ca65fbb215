// The main window: menu, toolbar with the scanner field, the workspace, and the bar of open windows and status zones.
#pragma once
#include "platform/display/gate.hpp"
#include "platform/display/workspace.hpp"
#include <QMainWindow>

class QLabel;
class QTabBar;

namespace qt {

class Shell final : public QMainWindow, Gate::Beyond {
public:
    explicit Shell(Report);
    ~Shell() override;
    void host(const screen::HostState&);
    void mirror(std::shared_ptr<const screen::WindowState>);
    void remove(int window);
    void ask(const screen::Question&);

    Gate gate{*this};
    Workspace* const workspace;

private:
    void deliver(const screen::Stroke&) override;
    bool takesWholeCodes() const override;
    void deliverCode(const std::string&) override;
    bool workHears(int key) const override;
    void beforeClick(QWidget*) override;
    int listeningThread() const override;
    void closeEvent(QCloseEvent*) override;
    QMenu* createPopupMenu() override { return nullptr; }
    void tell(screen::Input);
    void buildMenu();
    void buildToolbar();
    void showZones(const std::vector<std::string>&);
    void showTasks();
    bool takeOwnKey(int key);
    void scan(const screen::Stroke&);
    void leaveScanner();
    QAction* actionFor(const screen::HostState::Entry&, QObject* owner);

    Report report;
    std::vector<screen::HostState::Entry> entries;
    std::map<int, int> threadOfWindow;
    QToolBar* const toolbar;
    QAction* toolbarEnd = nullptr;  // the entries of the menu stand before it
    LineField* const scanner;
    bool scanning = false;
    QTabBar* const taskbar;
    std::vector<QLabel*> zones;
};

}
