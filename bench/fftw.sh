#!/bin/sh
# Builds FFTW for the same vectors of 16 bytes, from Debian's source package, into the given folder. The transforms
# are measured against it; the library never links it.
set -e
mkdir -p "$1"
to=$(cd "$1" && pwd)
[ ! -e "$to/lib/libfftw3f.a" ] || exit 0
echo "building FFTW, once, for the benchmarks"
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cd "$work"

# This machine's own package sources, but their source packages.
mkdir -p sources lists/partial cache/archives/partial
for list in /etc/apt/sources.list /etc/apt/sources.list.d/*.list; do
    [ ! -e "$list" ] || sed -n 's/^deb /deb-src /p' "$list" >"sources/$(basename "$list" .list).list"
done
for list in /etc/apt/sources.list.d/*.sources; do
    [ ! -e "$list" ] || sed 's/^Types:.*/Types: deb-src/' "$list" >"sources/$(basename "$list")"
done
apt() {
    apt-get -qq -o Dir::Etc::SourceList=/dev/null -o Dir::Etc::SourceParts="$work/sources" \
        -o Dir::State::Lists="$work/lists" -o Dir::Cache="$work/cache" -o APT::Sandbox::User=root "$@"
}
apt update
apt source --download-only fftw3
tar xf fftw3_*.orig.tar.gz

for precision in --disable-float --enable-float; do
    mkdir "build$precision"
    (
        cd "build$precision"
        ../fftw-*/configure --prefix="$to" $precision --enable-sse2 --disable-fortran --disable-doc >log 2>&1 &&
            make -j"$(nproc)" >>log 2>&1 && make install >>log 2>&1 || { tail log; exit 1; }
    )
done
