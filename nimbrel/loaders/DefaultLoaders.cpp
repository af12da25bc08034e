/*
 * Fills a loader library with the node types that scene files can name out of the box. Each entry
 * ties the name of a type to the loader class that creates such nodes and applies their
 * properties. Types that need no handling of their own get a loader from LoaderOf, which joins a
 * node class to an existing loader, so they have no loader file. The library comes from the
 * caller, and nothing is kept here between calls.
 */
#include "nimbrel/loaders/DefaultLoaders.h"

#include "engine/draw/LayerColor.h"
#include "nimbrel/loaders/CheckBoxLoader.h"
#include "nimbrel/loaders/ControlButtonLoader.h"
#include "nimbrel/loaders/DrulmFrameActionSpriteLoader.h"
#include "nimbrel/loaders/EditBoxLoader.h"
#include "nimbrel/loaders/KIVNodeButtonLoader.h"
#include "nimbrel/loaders/KivLabelLoader.h"
#include "nimbrel/loaders/LabelBitmapFontLoader.h"
#include "nimbrel/loaders/LabelTTFLoader.h"
#include "nimbrel/loaders/LayerGradientLoader.h"
#include "nimbrel/loaders/MatteNodeLoader.h"
#include "nimbrel/loaders/MenuItemImageLoader.h"
#include "nimbrel/loaders/MenuLoader.h"
#include "nimbrel/loaders/NineSliceSpriteLoader.h"
#include "nimbrel/loaders/ParticleSystemQuadLoader.h"
#include "nimbrel/loaders/PolygonClippingNodeLoader.h"
#include "nimbrel/loaders/ProgressTimerLoader.h"
#include "nimbrel/loaders/SkeletonLoader.h"
#include "nimbrel/loaders/SliderLoader.h"
#include "nimbrel/loaders/SpriteI18nLoader.h"
#include "nimbrel/loaders/TableViewLoader.h"
#include "nimbrel/loaders/TiledPolygonSpriteLoader.h"
#include "nimbrel/nodes/BlockTouchLayer.h"
#include "nimbrel/nodes/KivSafeAreaLayer.h"
#include "nimbrel/nodes/MatteRenderNode.h"
#include "nimbrel/reader/KIVFileLoader.h"
#include "nimbrel/reader/NodeLoaderLibrary.h"
#include "runtimes/skeleton/Spine.h"

namespace nimbrel {

using LayerColorLoader = LoaderOf<engine::LayerColor>;
using BlockTouchLayerLoader = LoaderOf<BlockTouchLayer>;
using KivSafeAreaLayerLoader = LoaderOf<KivSafeAreaLayer, NodeLoader>;
using MatteRenderNodeLoader = LoaderOf<MatteRenderNode, NodeLoader>;
using SkeletonAnimationLoader = LoaderOf<spine::SkeletonAnimation, SkeletonLoader>;
using SkeletonAnimation4Loader = LoaderOf<spine4::SkeletonAnimation, SkeletonLoader>;

void registerBuiltInLoaders(NodeLoaderLibrary& library) {
    // The strings are the names by which scenes refer to a type, so changing one cuts off the
    // scenes that use it, while a loader class can be renamed freely.
    library.registerNodeLoader<NodeLoader>("Node");
    library.registerNodeLoader<LayerLoader>("Layer");
    library.registerNodeLoader<LayerColorLoader>("LayerColor");
    library.registerNodeLoader<LayerGradientLoader>("LayerGradient");
    library.registerNodeLoader<SpriteLoader>("Sprite");
    library.registerNodeLoader<LabelBitmapFontLoader>("LabelBitmapFont");
    library.registerNodeLoader<LabelTTFLoader>("LabelTTF");
    library.registerNodeLoader<NineSliceSpriteLoader>("NineSliceSprite");
    library.registerNodeLoader<ScrollViewLoader>("ScrollView");
    library.registerNodeLoader<KIVFileLoader>("KIVFile");
    library.registerNodeLoader<MenuLoader>("Menu");
    library.registerNodeLoader<MenuItemImageLoader>("MenuItemImage");
    library.registerNodeLoader<ControlButtonLoader>("ControlButton");
    // The engine's own emitter. "QuorvParticleSystem" is a separate name that
    // material/Registration.cpp adds, so this layer need not include the material layer.
    library.registerNodeLoader<ParticleSystemQuadLoader>("ParticleSystemQuad");
    // The two names stand for classes of two different runtimes, `spine` and `spine4`. Both
    // loaders build on SkeletonLoader, so a change there affects both.
    library.registerNodeLoader<SkeletonAnimationLoader>("SkeletonAnimation");
    library.registerNodeLoader<SkeletonAnimation4Loader>("SkeletonAnimation4");
    library.registerNodeLoader<DrulmFrameActionSpriteLoader>("DrulmFrameActionSprite");
    library.registerNodeLoader<KIVNodeButtonLoader>("KIVNodeButton");
    library.registerNodeLoader<ProgressTimerLoader>("ProgressTimer");
    library.registerNodeLoader<CheckBoxLoader>("CheckBox");
    library.registerNodeLoader<SliderLoader>("Slider");
    library.registerNodeLoader<EditBoxLoader>("EditBox");
    library.registerNodeLoader<TableViewLoader>("TableView");
    library.registerNodeLoader<BlockTouchLayerLoader>("BlockTouchLayer");
    // Its alias names NodeLoader explicitly as the base, whereas the one for BlockTouchLayer takes
    // the default of LoaderOf.
    library.registerNodeLoader<KivSafeAreaLayerLoader>("KivSafeAreaLayer");
    library.registerNodeLoader<KivLabelLoader>("KivLabel");
    library.registerNodeLoader<SpriteI18nLoader>("SpriteI18n");
    library.registerNodeLoader<TiledPolygonSpriteLoader>("TiledPolygonSprite");
    // Both names lead to the same loader class, so nodes of either name are created and filled
    // alike.
    library.registerNodeLoader<PolygonClippingNodeLoader>("KIVPolygonClippingNode");
    library.registerNodeLoader<PolygonClippingNodeLoader>("KIVPolygonClippingNode2");
    library.registerNodeLoader<MatteNodeLoader>("MatteNode");
    // Unlike "MatteNode", which has a loader class of its own, this type gets by with what
    // NodeLoader handles.
    library.registerNodeLoader<MatteRenderNodeLoader>("MatteRenderNode");
}

} // namespace nimbrel
