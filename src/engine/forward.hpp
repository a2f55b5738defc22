#pragma once

// The settled classes of the engine, for headers that only name them.

namespace ladle {
class Animator;
class Atlas;
class Bar;
class BootScene;
struct Bounds;
class Box;
class BundleSystem;
class Button;
class Camera;
class Canvas;
class CanvasGroup;
class Component;
class Content;
class Device;
class Fonts;
class Frame;
class Icons;
class ImageView;
class Input;
class Interface;
class Label;
class MeshView;
class Mixer;
class Object;
class Painter;
class ParticleView;
class PathWalker;
class Prefab;
class Prefabs;
class Preferences;
class Rectangle;
class RecyclingList;
class Scene;
class Screen;
class Slide;
class SoundEmitter;
class SoundSource;
struct Sprite;
class SpriteAtlas;
class Stage;
class StringTables;
class Texture;
struct Views;
class Window;
class WorldTouches;
}  // namespace ladle
