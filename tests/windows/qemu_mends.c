/* Preloaded into the 32-bit Wine, so that it runs under qemu-i386 7.2. */
#define _GNU_SOURCE
#include <errno.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

/* qemu takes MAP_FIXED_NOREPLACE as a mere hint, and each process would probe its addresses for most of a minute. */
void* mmap64(void* at, size_t size, int prot, int flags, int file, off64_t offset)
{
    if (offset % 4096) return errno = EINVAL, MAP_FAILED;
    void* p = (void*)syscall(SYS_mmap2, at, size, prot, flags, file, (long)(offset / 4096));
    if (p == MAP_FAILED || p == at || !(flags & MAP_FIXED_NOREPLACE)) return p;
    munmap(p, size);
    return errno = EEXIST, MAP_FAILED;
}

/* Wine's server kills a process half a second after it has hung up, and on a busy machine qemu takes longer to end.
   A copy of the socket holds the line until then. */
int connect(int socket, const void* address, unsigned size)
{
    if (syscall(SYS_connect, socket, address, size) != 0) return -1;
    fcntl(socket, F_DUPFD_CLOEXEC, 0);
    return 0;
}
