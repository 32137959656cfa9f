#!/bin/sh
# wine.sh win32|win64 start           sets Wine up, the first time, and starts its server
# wine.sh win32|win64 run PROGRAM...  runs a Windows program
# wine.sh win32|win64 stop            ends the server, and the programs that still run
# All that Wine writes stays below build/. Needs wine64; for win32, which is emulated, also qemu-user and g++-multilib.
set -e
here=$(cd "$(dirname "$0")" && pwd)
kind=$1 verb=$2
shift 2
dir=${here%/tests/windows}/build/wine-$kind
root=$dir/root

export HOME="$dir" TMPDIR="$dir" WINEPREFIX="$dir/prefix" WINEARCH="$kind" WINEDEBUG=-all
export WINESERVER=/usr/lib/wine/wineserver64
# No services or desktop, whose threads qemu can't run, and no debugger that waits after a crash.
export WINEDLLOVERRIDES=mscoree,mshtml,winemenubuilder.exe,services.exe,explorer.exe,winedbg.exe=

# Debian's 32-bit Wine, unpacked: installed, it would add an architecture to the machine.
unpack() {
    mkdir -p apt/lists/partial "$root/etc"
    : >apt/status
    cat >apt/conf <<END
#clear APT::Update;
#clear APT::Architectures;
APT { Architecture i386; Architectures { i386; }; Sandbox::User root; };
Dir { State "$dir/apt"; State::status "$dir/apt/status"; Cache "$dir/apt"; };
END
    apt-get -qq -c apt/conf update
    apt-get -qq -c apt/conf download wine32 libwine libc6 libgcc-s1 libz-mingw-w64
    for package in *.deb; do dpkg-deb -x "$package" "$root"; done
    rm -r apt ./*.deb

    # What the package's installation does: Wine's zlib is MinGW's, with a mark.
    zlib=$root/usr/i686-w64-mingw32/lib/zlib1.dll
    { head -c 64 "$zlib"; printf 'Wine builtin DLL'; head -c 16 /dev/zero; tail -c +97 "$zlib"; } \
        >"$root/usr/lib/i386-linux-gnu/wine/i386-windows/zlib1.dll"

    gcc -m32 -shared -fPIC -O2 -fno-stack-protector "$here/qemu_mends.c" -o "$root/qemu_mends.so"
    echo /qemu_mends.so >"$root/etc/ld.so.preload"

    # Wine starts each process through its preloader, where there is one.
    printf '#!/bin/sh\nWINELOADERNOEXEC=1 exec qemu-i386 "$@"\n' >"$root/usr/lib/wine/wine-preloader"
    chmod +x "$root/usr/lib/wine/wine-preloader"
}

case "$verb" in
start)
    "$here/wine.sh" "$kind" stop
    # The mark is set last, so a set-up that was interrupted begins anew. So does one made by other scripts.
    mark=$(cat "$here/wine.sh" "$here/qemu_mends.c" | cksum)
    if [ "$(cat "$dir/ready" 2>/dev/null)" != "$mark" ]; then
        echo "setting up Wine in $dir"
        rm -rf "$dir"
        mkdir -p "$WINEPREFIX"
        [ "$kind" = win64 ] || { cd "$dir"; unpack; }
    fi
    # A server that the first test started would keep that test's output open, and the test would seem to hang.
    { $WINESERVER -p60 && timeout 300 "$here/wine.sh" "$kind" run cmd /c exit; } </dev/null >"$dir/log" 2>&1 ||
        { cat "$dir/log"; echo "Wine doesn't start"; exit 1; }
    echo "$mark" >"$dir/ready"
    ;;
run)
    [ "$kind" = win32 ] || exec /usr/lib/wine/wine64 "$@"
    QEMU_LD_PREFIX=$root exec "$root/usr/lib/wine/wine-preloader" "$root/usr/lib/wine/wine" "$@"
    ;;
stop)
    $WINESERVER -k 2>/dev/null || true # none runs
    ;;
esac
