// Arrays whose element type is a value, so that a test of many types is compiled once.
#pragma once

#include "tests/support/numbers.h"

namespace zt {

using Value = std::complex<double>;
using Signal = std::vector<Value>;

struct Element {
    size_t partSize, parts;
    bool floating;

    size_t size() const { return partSize * parts; }
    bool complex() const { return parts == 2; }
    bool single() const { return floating && partSize == 4; }
    bool operator==(Element b) const { return partSize == b.partSize && parts == b.parts && floating == b.floating; }
    template <class F>
    void withPart(F f) const
    {
        // The type of f's argument selects the part; its value is just zero. f is compiled for all
        // four types, and its calls must agree in their result, as void ones do.
        floating ? (partSize == 4 ? f(0.0f) : f(0.0)) : (partSize == 2 ? f(Zel16s()) : f(Zel32s()));
    }
    // Meaningful for integer types only: t32f would get 2147483647 too, so callers look at
    // `floating` first.
    double largest() const { return partSize == 2 ? 32767 : 2147483647; }

    // What an element makes of a value.
    Value rounded(Value v) const
    {
        const auto part = [&](double x) {
            if (floating) return single() ? double(float(x)) : x;
            // Rounding comes before limiting: in 2-byte parts 40000.4 gives 32767, and 2.5 gives 2
            // in the default rounding mode. fmax drops a NaN, which ends as the lowest value.
            return std::fmin(std::fmax(std::nearbyint(x), -largest() - 1), largest());
        };
        return {part(v.real()), complex() ? part(v.imag()) : 0};
    }
    Signal rounded(Signal values, double factor = 1) const
    {
        for (Value& v : values) v = rounded(v * factor);
        return values;
    }
};

constexpr Element t16s{2, 1, false}, t16sc{2, 2, false}, t32s{4, 1, false}, t32sc{4, 2, false};
constexpr Element t32f{4, 1, true}, t32fc{4, 2, true}, t64f{8, 1, true}, t64fc{8, 2, true};

// Elements that end `gap` bytes before an unreadable page.
class Array {
public:
    Array(Element type, Signal values, size_t gap = 0) : type(type), bytes(values.size() * type.size(), gap)
    {
        type.withPart([&](auto part) {
            for (size_t i = 0; i < values.size() * type.parts; ++i) {
                // The cast truncates, and is undefined beyond an integer type's range, so values
                // must already fit. Real types drop the imaginary parts, as i % 1 is 0; for
                // complex ones i = 5 is values[2].imag().
                part = decltype(part)(i % type.parts ? values[i / type.parts].imag() : values[i / type.parts].real());
                // Copied as bytes, since `gap` may leave the elements misaligned.
                std::memcpy(bytes + i * sizeof part, &part, sizeof part);
            }
        });
    }
    // An element that a call leaves unwritten reads back as 77.
    Array(Element type, size_t n, size_t gap = 0) : Array(type, Signal(n, {77, 77}), gap) {}

    Zel8u* data() const { return bytes; }
    Any at(size_t i) const { return {data() + i * type.size()}; }
    operator Any() const { return at(0); }
    Signal values() const
    {
        Signal v(bytes.size() / type.size());
        type.withPart([&](auto part) {
            for (size_t i = 0; i < v.size() * type.parts; ++i) {
                std::memcpy(&part, bytes + i * sizeof part, sizeof part);
                i % type.parts ? v[i / type.parts].imag(part) : v[i / type.parts].real(part);
            }
        });
        return v;
    }

private:
    Element type;
    Vector<Zel8u> bytes;
};

} // namespace zt
