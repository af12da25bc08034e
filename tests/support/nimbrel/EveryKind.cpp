/*
 * Prepares the files for one large scene and returns its XML without compiling or showing it.
 * Pictures, a frame, an embedded scene, a skeleton and a triangle mesh go through the given
 * SceneFiles first, because the nodes in the XML refer to them by name. The caller then hands the
 * text to read or show of the same object. A name changed on one side has to change on the other.
 */
#include "tests/support/nimbrel/EveryKind.h"

#include "nimbrel/schema/triangle_info.pb.h"
#include "tests/support/runtimes/SkeletonFiles.h"

namespace support {

std::string prepareEveryKind(SceneFiles& files) {
    // The same colour as #ffa000 in the XML, which is used where a node is tinted or filled
    // instead of showing the orange picture.
    constexpr engine::Color4B kOrange{255, 160, 0, 255};
    files.addPicture("orange.png", 48, 48, kOrange);
    // Serves as the contrast to orange: background of the check box, bar of the slider, second
    // matte layer and the German picture of SpriteI18n.
    files.addPicture("grey.png", 64, 64, {90, 90, 110, 255});
    // A white frame put straight into the frame cache. Cell 13 builds its name from the prefix
    // coin_ and the index 1, and tints it orange.
    files.addFrame("coin_1.png", 48, 48);
    // Embedded by cells 9, 16 and 17. The anchor 0 0 makes the picture grow up and right from the
    // origin of its container.
    files.addScene("Tile", R"(<Sprite frame="orange" anchor="0 0"/>)");
    // Cells 14 and 15 load robot.skel and robot.atlas, which no other line here writes.
    writeRobot(files.folder);
    PrototTriangle::TriangleInfo wedge;
    // Pairs of x and y: the corners (0, 0), (70, 0) and (0, 70). Cell 22 shifts the shape by -20
    // -20, so the centre of the cell falls on (20, 20), which is inside because 20 + 20 is less
    // than 70.
    for (const float coordinate : {0.0f, 0.0f, 70.0f, 0.0f, 0.0f, 70.0f})
        wedge.add_vertexcoords(coordinate);
    for (const int index : {0, 1, 2})
        wedge.add_vertexindex(index);
    files.addFile("wedge.tri", wedge.SerializeAsString());
    // Cells fill rows of four from the top left: i = 6 gives x = 80 + 2 * 160 = 400 and y = 1050 -
    // 150 = 900. Numbers run from 0 to 23, and a repeated one would put two nodes in the same
    // place. Nodes that start at their lower left corner are moved back by about half their size,
    // as the 80 by 60 LayerColor at -40 -30. Attributes ending in .idle are keyframes of the
    // looping timeline, whose 0.04 seconds let a few frames run through all of them.
    return R"(<scene>
      <timeline name="idle" length="0.04" autoplay="true" loop="true">
        <callback at="0.01" name="event:ping"/> <sound at="0.01" file="ding.ogg"/> <shake at="0.02" value="1 2"/>
      </timeline>
      <define tag="Cell" i="?"> <Node at="{80 + i % 4 * 160} {1050 - floor(i / 4) * 150}"> <slot/> </Node> </define>
      <Layer size="100% 100%">
        <BlockTouchLayer/>
        <Cell i="0"> <Sprite name="Sprite" frame="orange" flip="x" rotation.idle="0: 0 elasticOut(0.3); 0.04: 20"
                             at.idle="0: 0 0 arc(4 4); 0.04: 4 0" frame.idle="0: orange; 0.02: orange"/> </Cell>
        <Cell i="1"> <LayerColor name="LayerColor" at="-40 -30" size="80 60" color="#ffa000" opacity="255"/> </Cell>
        <Cell i="2"> <LayerGradient name="LayerGradient" at="-40 -30" size="80 60" startColor="#ff0" endColor="#f40" vector="1 0"/> </Cell>
        <Cell i="3"> <NineSliceSprite name="NineSliceSprite" frame="orange" size="120 40" insets="8" anchor="0.5 0.5"
                                      scale.idle="0: 1 bezier(0.3, 0, 0.7, 1); 0.04: 1.1"/> </Cell>
        <Cell i="4"> <LabelTTF name="LabelTTF" text="TTF" fontSize="48" color="#ffa000" text.idle="0: TTF; 0.02: TTF"/> </Cell>
        <Cell i="5"> <LabelBitmapFont name="LabelBitmapFont" text="Bitmap" scale="3" color="#ffa000"/> </Cell>
        <Cell i="6"> <KivLabel name="KivLabel" text="Two" scale="4" anchor="0.5 0.5" frontColor="#ffa000" backColor="#f00"/> </Cell>
        <Cell i="7"> <SpriteI18n name="SpriteI18n" spriteFrameI18n="en=orange, de=grey"/> </Cell>
        <Cell i="8"> <ControlButton name="ControlButton" frame="orange" size="120 60" text="OK" fontSize="24" onClick="onOk"/> </Cell>
        <Cell i="9"> <KIVNodeButton name="KIVNodeButton" size="48 48"> <KIVFile file="Tile"/> </KIVNodeButton> </Cell>
        <Cell i="10"> <Menu> <MenuItemImage name="MenuItemImage" normalSpriteFrame="orange"/> </Menu> </Cell>
        <Cell i="11"> <ProgressTimer name="ProgressTimer" frame="orange" type="radial" percentage="70"/> </Cell>
        <Cell i="12"> <ParticleSystemQuad name="ParticleSystemQuad" frame="orange" totalParticles="12" emissionRate="90" duration="-1"
                          life="1" startSize="14" endSize="14" posVar="16 16" startColor="#fff" endColor="#fff"
                          speed.idle="0: 0 0; 0.04: 20 5"/> </Cell>
        <Cell i="13"> <DrulmFrameActionSprite name="DrulmFrameActionSprite" frameNamePrefix="coin_" frameIndex="1" color="#ffa000"
                          frameIndex.idle="0: 1; 0.04: 3"/> </Cell>
        <Cell i="14"> <SkeletonAnimation name="SkeletonAnimation" dataFile="robot.skel" atlasFile="robot.atlas" at="-30 0"
                          frame.idle="0: wave loop"/> </Cell>
        <Cell i="15"> <SkeletonAnimation4 name="SkeletonAnimation4" dataFile="robot.skel" atlasFile="robot.atlas" skin="gold"/> </Cell>
        <Cell i="16"> <ScrollView name="ScrollView" at="-15 -15" size="30 30" container="Tile"/> </Cell>
        <Cell i="17"> <TableView name="TableView" at="-24 -60" size="50 120" tableviewKivFile="Tile" direction="vertical"/> </Cell>
        <Cell i="18"> <CheckBox name="CheckBox" backgrounds="grey, grey, grey" frontCross="orange, orange" isSelected="true"/> </Cell>
        <Cell i="19"> <Slider name="Slider" size="110 12" bar="grey, orange" ball="orange" percent="70"/> </Cell>
        <Cell i="20"> <EditBox name="EditBox" size="130 44" background="orange" text="edit" fontSize="24" fontColor="#000"/> </Cell>
        <Cell i="21"> <KIVPolygonClippingNode name="KIVPolygonClippingNode" polygonVerts="-24 -24, 24 -24, 0 24"
                          polygonVerts.idle="0: -24 -24, 24 -24, 0 24; 0.04: -24 -24, 24 -24, 9 24">
                        <Sprite frame="orange"/> </KIVPolygonClippingNode> </Cell>
        <Cell i="22"> <TiledPolygonSprite name="TiledPolygonSprite" frame="orange" pbVertsFile="wedge.tri" at="-20 -20"/> </Cell>
        <Cell i="23"> <MatteNode name="MatteNode" size="60 60" anchor="0.5 0.5">
                        <MatteRenderNode> <Sprite frame="orange" at="30 30"/> </MatteRenderNode>
                        <MatteRenderNode> <Sprite frame="grey" at="30 30" scale="0.5" rotation="45"/> </MatteRenderNode>
                      </MatteNode> </Cell>
        <KivSafeAreaLayer/>
      </Layer>
    </scene>)";
}

} // namespace support
