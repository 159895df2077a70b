#pragma once

#include <functional>
#include <memory>

#include "engine/device/Files.h"

namespace Engine {

// What stands between the program and a file at this moment, for a message to the player; the worst comes last.
enum class FileTrouble {
    None,
    CantWrite, // goes by itself: whatever was to be saved is saved then
    DiskFull,  // the same
    CantRead,  // stays: this file holds what isn't known, so nothing is saved until the program is started again
};

// A file that must be there tomorrow. At every moment there is a whole one to read: it is replaced in one step, says
// how long it is, ends with a checksum, and the one before it may be kept beside it. A file that can't be read now (no
// rights, no handles, a failing disk) isn't damaged, and one that wasn't there may come with its disk: nothing is
// written over it until it has been read. What the disk refuses waits here and is written as soon as the disk takes it.
// Safe from any thread. All who name the same path share what is known about it.
class KeptFile {
public:
    // Without a second path no previous copy is kept.
    explicit KeptFile(Files::Path path, Files::Path previous = {});

    enum class Found {
        Nothing,    // there is no file, or none that is whole
        Latest,     // what was written last
        Previous,   // the one before it, since the latest is damaged; the next write sets that aside as "….damaged"
        Unreadable, // it may be whole, but nobody can tell now; if there was a previous copy, that one was taken
    };
    // Hands over the content, and after it each addition. Whoever can't use it throws, and it counts as damaged; its
    // additions then follow the previous copy. What still waits to be written is written first, or forgotten when the
    // disk refuses it. While it hands over, only Write, Add and FinishInBackground may be called.
    Found Read(const std::function<void(Bytes content)>& take);
    // The content of one file without its additions, and without setting anything aside. Throws FormatError for a
    // damaged one.
    static Bytes ContentOf(const Files::Path& path);

    // Takes what the next Finish brings to the disk. Of several contents the last one counts.
    void Write(const Bytes& content);
    // Takes what the next Finish adds to the file's end, so that a small change of a large file is a small write.
    // False when it is time to Write everything: first in each process and after each Read, and when the additions
    // would outgrow the content three times.
    bool Add(const Bytes& addition);
    // False when the disk refuses; it is tried again every two seconds.
    bool Finish();
    // The same without waiting for the disk, for what happens often.
    void FinishInBackground();
    // What still waits to be written never is.
    void Forget();
    // Waits for the disk after all, for every file: the program may end now.
    static void FinishAll();
    // With its previous copy and whatever waits to be written.
    void Delete();

    using Trouble = FileTrouble;
    Trouble CurrentTrouble() const;

private:
    struct State;
    std::shared_ptr<State> state;
};

}
