// torvan_demo FOLDER: carries documents through the real windows without a screen, and leaves their pictures there.
#include "host/demo/road.hpp"
#include <cstdio>
#include <cstdlib>
#include <exception>

int main(int argc, char** argv)
{
    if (argc != 2) {
        std::fputs("Użycie: torvan_demo FOLDER\n", stderr);
        return 2;
    }
    setenv("TORVAN_PICTURES", argv[1], 1);
    try {
        const Teller tell = [](const std::string& step) { std::printf("  %s\n", step.c_str()); };
        std::puts("Magazyn firmy przykładowej");
        walkWarehouseRoad(argv[1], tell);
        std::puts("Pierwszy dzień nowej firmy");
        walkFirmsDay(argv[1], tell);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "Pokaz nie powiódł się: %s\n", failure.what());
        return 1;
    }
    std::printf("Obrazy okien i wydruki są w folderze %s\n", argv[1]);
}
