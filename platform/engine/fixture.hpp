// A company of two accounts in a folder of its own. Its tables and procedures are those of server_test.cpp.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/testing/shown.hpp"
#include <filesystem>
#include <gmock/gmock.h>
#include <iostream>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

struct Engine : testing::Test {
    Engine()
    {
        std::string pattern = fs::temp_directory_path() / "torvan-engine-XXXXXX";
        folder = mkdtemp(pattern.data());
        file = folder / "firma.db";
        Server(file).run("insert into KONTO(NAZWA) values ('a'), ('b')");
    }
    ~Engine() override { fs::remove_all(folder); }
    static std::string balances(Server& db) { return shown(db.run("select SALDO from KONTO order by ID")); }
    static auto failsWith(const char* part) { return testing::ThrowsMessage<DatabaseError>(testing::HasSubstr(part)); }
    // Another program, which ends with 0 when nothing failed.
    static pid_t program(const std::function<void()>& work)
    {
        if (pid_t child = fork()) return child;
        try {
            work();
        } catch (const std::exception& failure) {
            std::cerr << failure.what() << std::endl;
            _exit(1);
        }
        _exit(HasFailure());
    }
    static int endOf(pid_t child)
    {
        int status = -1;
        waitpid(child, &status, 0);
        return status;
    }
    fs::path folder, file;
};
