// GoogleTest's death tests need this class, which it declares only when it is built for threads.
namespace testing::internal {
struct AutoHandle {
    explicit AutoHandle(void* first = nullptr) : handle(first) {}
    void* Get() const { return handle; }
    void Reset(void* other = nullptr) { handle = other; }
    void* handle;
};
} // namespace testing::internal
