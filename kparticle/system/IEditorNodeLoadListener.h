#pragma once

/// A node that wants to hear when an editor has given it all its properties. The scene reader does not tell.
class IEditorNodeLoadListener {
public:
    virtual ~IEditorNodeLoadListener() = default;

    virtual void onEditorNodeLoaded() = 0;
};
