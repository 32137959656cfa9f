/* A program with an allocator of its own, and results that careless compiler options spoil. */
#include <stdio.h>

#include <zelcore.h>
#include <zelsp.h>

static char block[64] __attribute__((aligned(64)));
void* zelMalloc(int32_t size) { return size <= 64 ? block : NULL; }
void zelFree(void* ptr) { (void)ptr; }

int main(void)
{
    Zel64f* x = zelsMalloc_64f(1);
    if ((void*)x != block) return puts("the library didn't call this program's allocator"), 1;
    for (int i = 1; i <= 32; ++i) /* this one is still the core library's */
        if (zelAlignPtr(block + i, 16) != block + (i <= 16 ? 16 : 32)) return printf("%d is aligned wrongly\n", i), 1;
    *x = 1;
    if (zelsExp_64f_I(x, 1) != zelOk || *x < 2.71828182845 || *x > 2.71828182846) return printf("e is %g\n", *x), 1;

    /* Each of the four products loses its last term when it is rounded. Fused with the sum, one would keep it. */
    const Zel64fc z = {1 + 0x1p-30, 1 + 0x1p-30};
    const Zel64fc factors[5] = {z, z, z, z, z};
    Zel64fc squares[5];
    if (zelsMul_64fc(factors, factors, squares, 5) != zelOk) return 1;
    for (int i = 0; i < 5; ++i)
        if (squares[i].re != 0) return printf("a product is off by %a\n", squares[i].re), 1;
    return 0;
}
