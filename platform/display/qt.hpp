// The display that people look at. Qt stays behind this header.
#pragma once
#include "platform/runtime/display.hpp"
#include <functional>

// Made and run on the main thread. The calls of Display come from window threads and are queued to it.
class QtDisplay : public screen::Display {
public:
    QtDisplay(int& argc, char** argv, std::function<void(screen::Input)> report);
    ~QtDisplay() override;
    int run();    // until quit
    void quit();  // from any thread

    void show(std::shared_ptr<const screen::WindowState>) override;
    void close(int window) override;
    void ask(std::shared_ptr<const screen::Question>) override;
    void waits(int thread, std::int64_t sequence) override;
    void rests(std::int64_t sequence) override;
    void bringForward(int thread) override;
    void host(std::shared_ptr<const screen::HostState>) override;
    void beep(int tone, int length) override;
    void openOutside(text addressOrFile) override;
    void copy(text) override;
    std::string pasted() override;

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

bool hasScreen();
std::string documentsFolder();  // where the person keeps his documents

// Draws the 1366 × 768 main window with these windows, and the box over them, into a file; throws when it cannot be written.
// This and leastSize need no screen; they are for the main thread while no QtDisplay exists.
void drawPicture(const screen::HostState&, const std::vector<std::shared_ptr<const screen::WindowState>>& bottomToTop,
                 const screen::Question* box, const std::string& pngFile);

struct Pixels {
    int width, height;
};
constexpr Pixels roomForWindows{1024, 660};    // what the main window leaves of the smallest screen
Pixels leastSize(const screen::WindowState&);  // with its frame
