#pragma once

/// An effect whose pictures come from other threads. In the show it goes on with the last one until the next is there.
/// Whoever wants exact frames lets it play ahead and fetches the picture before he paints.
class CAwaitedEffect {
public:
    virtual ~CAwaitedEffect() = default;

    /// Does the work of the next Play, which then does nothing. Without it Play orders no pictures.
    virtual void PlayAhead(int /*elapsedMs*/) {}
    /// Takes the picture that was ordered last. False while it is being made.
    virtual bool FetchPicture() = 0;
    /// In the show, which can't wait for it: whether there has been one since Init. Takes the first.
    virtual bool HasPicture() { return FetchPicture(); }

protected:
    /// In FetchPicture: most pictures are there by then, and no window notices.
    static constexpr int kShortWaitMs = 2;
};
