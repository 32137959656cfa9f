/* One entry for each export: load the variant index, jump through the table. Registers and stack reach the body
   as the caller left them. */

        .text
        .set    index, 0

#if defined(_WIN64)
        .macro  entry name
        .globl  \name
        .balign 32
\name:  movl    frameVariantIndex(%rip), %r11d
        leaq    frameDispatchTable + 16 * index(%rip), %r10
        jmp     *(%r10, %r11, 8)
        .endm
#elif defined(_WIN32)
        .macro  entry name
        .globl  _\name
        .balign 16
_\name: movl    _frameVariantIndex, %eax
        jmp     *_frameDispatchTable + 8 * index(, %eax, 4)
        .endm
#elif defined(__x86_64__)
        .macro  entry name
        .globl  \name
        .type   \name, @function
        .balign 32
\name:  endbr64
        movl    frameVariantIndex(%rip), %r11d
        leaq    frameDispatchTable + 16 * index(%rip), %r10
        jmp     *(%r10, %r11, 8)
        .size   \name, . - \name
        .endm
#else
        .macro  entry name
        .globl  \name
        .type   \name, @function
        .balign 32
\name:  call    thunk
        addl    $_GLOBAL_OFFSET_TABLE_, %ecx
        movl    frameVariantIndex@GOTOFF(%ecx), %eax
        jmp     *frameDispatchTable@GOTOFF + 8 * index(%ecx, %eax, 4)
        .size   \name, . - \name
        .endm

thunk:  movl    (%esp), %ecx
        ret
#endif

#define EXPORT(name) entry name; .set index, index + 1
#define EXPORT_V1(name) EXPORT(name)
#include "exports.def"

#ifdef __ELF__
        .hidden frameVariantIndex
        .hidden frameDispatchTable
        .section .note.GNU-stack, "", @progbits
#endif
