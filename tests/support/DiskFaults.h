#pragma once

#include <functional>
#include <string>

namespace Ostra {

// A change to the disk is a file that is made, written, renamed or removed, or a folder. They are counted from 1; those
// outside the folder don't count.

// Does the work in a process of its own, which is killed at its n-th change; a write still gets half through. False
// when the work ended before it came that far.
bool crashesAt(int change, const std::function<void()>& work, const std::string& folder = "");

// Does the work while the disk is full from the n-th change on: nothing can be made or written any more. False when it
// ended before.
bool withFullDisk(int change, const std::function<void()>& work, const std::string& folder = "");

// From now on this file can't be opened, until it is removed or another takes its place.
void makeUnreadable(const std::string& file);

}  // namespace Ostra
