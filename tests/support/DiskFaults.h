#pragma once

#include <functional>

namespace Ostra {

// A change to the disk is a file that is made, written, renamed or removed, or a folder. They are counted from 1.

// Does the work in a process of its own, which is killed at its n-th change; a write still gets half through. False
// when the work ended before it came that far.
bool crashesAt(int change, const std::function<void()>& work);

// Does the work while the disk is full from the n-th change on: nothing can be made or written any more.
void withFullDisk(int change, const std::function<void()>& work);

// Whole programs meet the same faults. Here only changes in one folder count, so that those of drivers don't:
//
//   OSTRA_CRASH_AT=5 OSTRA_FAULTS_IN=/tmp/data LD_PRELOAD=build/debug/libdiskfaults.so build/debug/ostra --data
//   /tmp/data
//
// OSTRA_FULL_AT in place of OSTRA_CRASH_AT fills the disk.

}  // namespace Ostra
