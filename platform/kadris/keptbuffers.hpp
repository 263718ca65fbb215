#pragma once
#include "platform/tables/record.hpp"

// Puts record buffers back at its end: for a window that opens other documents while its caller's is being edited.
class KeptBuffers {
public:
    template <class... B> explicit KeptBuffers(B&... buffers) : copies{Copy{&buffers, buffers.saveBuffer()}...} {}
    KeptBuffers(const KeptBuffers&) = delete;
    ~KeptBuffers()
    {
        for (auto [buffer, copy] : copies) buffer->restoreBuffer(copy);
    }
private:
    struct Copy {
        FILEMANAGER* buffer;
        short copy;
    };
    std::vector<Copy> copies;
};
