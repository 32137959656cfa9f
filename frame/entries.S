/* One entry for each export: load the variant index, jump through the table. Registers and stack reach the body
   as the caller left them. */

        .text
        .set    index, 0

#if defined(__x86_64__)
        .macro  entry name
        .globl  \name
        .type   \name, @function
        .balign 32
\name:  endbr64
        movl    frameVariantIndex(%rip), %r11d
        leaq    frameDispatchTable + 16 * index(%rip), %r10
        jmp     *(%r10, %r11, 8)
        .size   \name, . - \name
        .set    index, index + 1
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
        .set    index, index + 1
        .endm

thunk:  movl    (%esp), %ecx
        ret
#endif

        .hidden frameVariantIndex
        .hidden frameDispatchTable

#define EXPORT(name) entry name
#define EXPORT_V1(name) entry name
#include "exports.def"

        .section .note.GNU-stack, "", @progbits
