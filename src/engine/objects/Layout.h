#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Object trees that designers write as text in `assets/`.
///
///     <object name="Cup" tag="Hole" position="0 0.1 4">
///       <CupTrigger radius="0.3"/>                 a component, with fields
///       <text name="tfPar" key="menu_par"/>        an element: an object with components, see DefineElement
///       <flag turn="0 90 0" colour="#E33"/>        a template: the file flag.xml, with these fields changed
///     </object>
///
/// Attributes are name, tag, layer, active, position, rotation, scale, or fields: the first component of the object that has the field
/// takes it. Children of a template element go into the descendant named "content" if there is one, else below its root.
/// `type="UIQuitPopup"` adds that component; its empty references are filled with the descendants of the same name.
/// A mistake gives a log line with file and line, and the rest is built all the same.
class Layout {
public:
    /// The template tree of a file, by its name without folder and ending. Read once, then kept; null when there is none.
    /// Templates stand in no scene and never wake; their values may be changed before they are cloned.
    static SceneObject* Load(std::string_view name);
    /// Builds a template tree from a text; the caller owns it through TemplateHolder or gives it to Keep().
    static Ref<SceneObject> Parse(std::string_view text, std::string_view file);
    /// Clones a layout into the scene; null when there is none.
    static SceneObject* Create(std::string_view name, SceneObject* parent = nullptr);

    /// Where layouts are looked for, e.g. "assets/screens". Later folders win over earlier ones.
    static void AddFolder(const std::string& folder);
    /// One of the game's files (GameFiles) that came later, "courses/snow_slalom.xml"; known until `Forget` is called with its layout's
    /// name.
    static void AddFile(const std::string& file);
    static void Forget(std::string_view name);
    /// All names with a layout in the folders, sorted.
    static std::vector<std::string> Names();

    /// Makes <text .../> stand for an object with these components.
    static void DefineElement(std::string element, std::vector<const TypeInfo*> components);

    /// Makes <Button/> stand for a subclass of it everywhere: how a game gives the engine's widgets ways of its own.
    static void Refine(const TypeInfo& type, const TypeInfo& subclass);

    static void ForgetAll();
};
