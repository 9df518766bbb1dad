#pragma once

#include <functional>
#include <string>

namespace Ostra {

// A change to the disk creates, writes, renames or removes a file or a folder. Changes are counted from 1. If `folder`
// is set, only changes inside it count.

// Does the work in a separate process, which is killed at the given change. If that is a write, half of it is written.
// Returns false if the work ended before that change.
bool crashesAt(int change, const std::function<void()>& work, const std::string& folder = "");

// Does the work. From the given change on, the disk is full, so nothing can be created or written. Returns false if the
// work ended before that change.
bool withFullDisk(int change, const std::function<void()>& work, const std::string& folder = "");

// Makes a file unreadable until it is removed or replaced.
void makeUnreadable(const std::string& file);

}  // namespace Ostra
