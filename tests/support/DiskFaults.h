#pragma once

#include <functional>
#include <string>

namespace Ostra {

// crashesAt() simulates a crash, and withFullDisk() a full disk. Each call that creates, writes, resizes, renames or
// removes a file or a folder is one change. If `folder` is set, only changes in this folder count.

// Runs `work` in a separate process, and kills this process at the given change to the disk; 1 is the first change. If
// the change is a call of write(), half of the data is written. Returns false if `work` ended before.
bool crashesAt(int change, const std::function<void()>& work, const std::string& folder = "");

// Runs `work` with a disk that becomes full at the given change; 1 is the first change. Returns false if `work` makes
// fewer changes.
bool withFullDisk(int change, const std::function<void()>& work, const std::string& folder = "");

// Makes a file unreadable until it is removed or replaced.
void makeUnreadable(const std::string& file);

}  // namespace Ostra
