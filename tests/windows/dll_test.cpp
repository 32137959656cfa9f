// The DLL as Windows and the programs of other compilers see it. No export is linked: each test loads it anew.
#include "tests/support/zt.h"

#include <windows.h>
#include <xmmintrin.h>

#include <set>
#include <string>
#include <thread>

using namespace zt;

// Loads the library for the life of the object, so that its loading code runs again in each test.
// Pointers obtained from it are invalid afterwards.
class Dll {
public:
    Dll()
    {
        EXPECT_EQ(GetModuleHandleA("zelsp.dll"), nullptr) << "loaded already";
        module = LoadLibraryA("zelsp.dll");
        // Google Test's fatal assertions can't be used in a constructor, and going on would pass a
        // null module to every lookup.
        if (!module) throw std::runtime_error("zelsp.dll doesn't load");
    }
    ~Dll() { FreeLibrary(module); }

    // A char pointer, so that tests can do arithmetic on the address. It is null when there is no
    // such export.
    char* find(const char* name) const { return reinterpret_cast<char*>(GetProcAddress(module, name)); }
    // A module handle is the address where the image is loaded, and the offsets in its headers
    // count from there.
    template <class T>
    const T* at(size_t offset) const
    {
        return reinterpret_cast<const T*>(reinterpret_cast<char*>(module) + offset);
    }
    // Goes from the DOS header to the PE headers and on to the directory entry. IMAGE_NT_HEADERS
    // has the layout of the test's own bitness, which a loaded DLL shares.
    template <class T>
    const T* directory(int entry) const
    {
        const auto* headers = at<IMAGE_NT_HEADERS>(at<IMAGE_DOS_HEADER>(0)->e_lfanew);
        return at<T>(headers->OptionalHeader.DataDirectory[entry].VirtualAddress);
    }

private:
    HMODULE module;
};

// decltype doesn't evaluate the name, so it supplies the type without creating an import.
#define FUNCTION(dll, name) reinterpret_cast<decltype(&name)>(dll.find(#name))

TEST(Dll, ExportsTheListByNameAndOrdinal)
{
    // Both kinds of entry expand to their name, in the order of the list, which is also the order
    // of the ordinals.
    const char* const names[] = {
#define EXPORT(name) #name,
#define EXPORT_V1(name) #name,
#include "frame/exports.def"
    };
    const Dll dll;
    const auto* exports = dll.directory<IMAGE_EXPORT_DIRECTORY>(IMAGE_DIRECTORY_ENTRY_EXPORT);
    // As many functions as names, so the ordinals have no gaps and no export is without a name.
    EXPECT_EQ(exports->NumberOfFunctions, std::size(names));
    EXPECT_EQ(exports->NumberOfNames, std::size(names));
    const size_t entrySize = sizeof(void*) == 4 ? 16 : 32;
    for (size_t i = 0; i < std::size(names); ++i) {
        // The entry points lie at equal distances in list order. In 64 bits the third one is 64
        // bytes after the first.
        const void* const entry = dll.find(names[0]) + i * entrySize;
        ASSERT_EQ(entry, dll.find(names[i])) << names[i];
        ASSERT_EQ(entry, dll.find(MAKEINTRESOURCEA(i + 1))) << names[i];
    }
}

TEST(Dll, NeedsOnlyTheCoreLibraryAndWindows)
{
    const Dll dll;
    std::set<std::string> needed;
    // A descriptor whose Name is 0 ends the import table.
    for (auto* import = dll.directory<IMAGE_IMPORT_DESCRIPTOR>(IMAGE_DIRECTORY_ENTRY_IMPORT); import->Name; ++import)
        needed.insert(dll.at<char>(import->Name));
    // Comparing whole sets catches a library that is missing as well as one too many.
    EXPECT_EQ(needed, (std::set<std::string>{"KERNEL32.dll", "msvcrt.dll", "zelcore.dll"}));
}

TEST(Dll, ResourceStatesTheVersion)
{
    const Dll dll;
    const ZelLibVersion* version = FUNCTION(dll, zelsGetLibVersion)();
    std::vector<char> resource(GetFileVersionInfoSizeA("zelsp.dll", nullptr));
    ASSERT_TRUE(GetFileVersionInfoA("zelsp.dll", 0, DWORD(resource.size()), resource.data()));
    // Returns a pointer into the resource buffer, or null if the path isn't there.
    const auto value = [&](const char* path) {
        void* found = nullptr;
        UINT size;
        VerQueryValueA(resource.data(), path, &found, &size);
        return found;
    };
    const auto* fixed = static_cast<VS_FIXEDFILEINFO*>(value("\\"));
    // Windows packs two 16-bit numbers into each half: version 2.3 would give 0x00020003.
    const DWORD high = version->major << 16 | version->minor, low = version->update << 16 | version->build;
    EXPECT_EQ(std::pair(fixed->dwFileVersionMS, fixed->dwFileVersionLS), std::pair(high, low));
    EXPECT_EQ(std::pair(fixed->dwProductVersionMS, fixed->dwProductVersionLS), std::pair(high, low));
    EXPECT_STREQ(static_cast<char*>(value("\\StringFileInfo\\040904B0\\FileVersion")), version->version);
}

TEST(Dll, ChoosesTheVariantOnceWhenItIsLoaded)
{
    const auto report = [](int variant) { _putenv(variant ? "ZELS_TEST_VARIANT=1" : "ZELS_TEST_VARIANT=0"); };
    // Tries both variants, that of the test program last.
    for (int chosen : {!variant(), !!variant()}) {
        report(chosen);
        const Dll dll;
        // The report changes while the DLL is loaded, so a choice made later than at loading would
        // give the wrong target code.
        report(!chosen);
        if (sizeof(void*) == 8) std::thread([] {}).join(); // the DLL is told of each thread; qemu can't run one
        EXPECT_STREQ(FUNCTION(dll, zelsGetLibVersion)()->targetCode, chosen ? "d4" : "q4");
        report(chosen);
    }
}

// MXCSR and the x87 control word.
using Settings = std::pair<uint32_t, uint16_t>;

// Installs the given settings and returns those found. The old control word is stored before the
// new one is loaded.
static Settings exchange(Settings next)
{
    Settings before = {_mm_getcsr(), 0};
    asm volatile("fnstcw %0\n fldcw %1" : "=m"(before.second) : "m"(next.second));
    _mm_setcsr(next.first);
    return before;
}

TEST(Dll, LoadingKeepsTheFloatingPointSettings)
{
    // Those of most Windows programs; and rounding upward, without denormals, at 24 bits.
    for (const Settings& callers : {Settings{0x1F80, 0x027F}, Settings{0xDFC0, 0x087F}}) {
        const Settings usual = exchange(callers);
        {
            const Dll dll;
            // Puts the caller's settings back while reading the current ones. MXCSR also holds the
            // sticky exception flags, which are clear in both cases, so loading mustn't leave one
            // raised either.
            EXPECT_EQ(exchange(callers), callers) << "loaded";
        }
        EXPECT_EQ(exchange(usual), callers) << "unloaded";
    }
}

#ifdef __i386__
// Calls with a stack that is `shift` bytes off a multiple of 16.
template <class... Args>
static ZelStatus callShifted(int shift, const char* function, Args... args)
{
    // Unused slots are 0. The callee ignores surplus arguments, as the caller clears the stack.
    const uintptr_t words[8] = {uintptr_t(args)...}, *from = words;
    ZelStatus status;
    // ESI keeps the old stack pointer across the call. The eight words are pushed last to first
    // and take 32 bytes, so the shift from a multiple of 16 survives. ECX and EDX are outputs too,
    // because a callee may change them.
    asm volatile("movl %%esp, %%esi\n andl $-16, %%esp\n subl %%ecx, %%esp\n"
                 ".irp i, 7, 6, 5, 4, 3, 2, 1, 0\n pushl 4 * \\i(%%edx)\n .endr\n"
                 "call *%%eax\n movl %%esi, %%esp"
                 : "=a"(status), "+c"(shift), "+d"(from)
                 : "a"(function)
                 : "esi", "memory", "cc", "xmm0", "xmm1", "xmm2", "xmm3", "xmm4", "xmm5", "xmm6", "xmm7");
    return status;
}

TEST(Dll, TakesAStackAlignedToFourBytes)
{
    const Dll dll;
    constexpr int n = 1024;
    const std::vector<Zel32f> x = random<Zel32f>(2 * n);
    // Each call works on the output of the one before, so a wrong result anywhere shows in the
    // end. The convolution writes 1024 + 30 - 1 values, which fit into z.
    const auto results = [&](int shift) {
        const auto call = [&](const char* name, auto... args) {
            EXPECT_EQ(callShifted(shift, dll.find(name), args...), zelOk) << name;
        };
        std::vector<Zel32f> y(2 * n), z(2 * n);
        void* spec;
        call("zelsFFTInitAlloc_C_32fc", &spec, 10, zelFftFlagDivFwd, zelHintNone);
        call("zelsFFTFwd_CToC_32fc", x.data(), y.data(), spec, nullptr);
        call("zelsFFTFree_C_32fc", spec);
        call("zelsExp_32f_I", y.data(), 2 * n);
        call("zelsFilterMedian_32f_I", y.data(), 2 * n, 9);
        call("zelsConv_32f", y.data(), n, x.data(), 30, z.data());
        return z;
    };
    // The run with an aligned stack is the reference.
    for (int shift : {4, 8, 12}) EXPECT_EQ(results(shift), results(0)) << shift;
}
#endif
