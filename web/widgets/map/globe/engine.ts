// The part of the 3D library that is bundled: see tooling/build/globe-library.ts. Pages import it only as a type.
export {
  BoundingSphere,
  Cartesian3,
  Cartographic,
  Cesium3DTileset,
  CesiumWidget,
  ClassificationType,
  Color,
  ConstantPositionProperty,
  Entity,
  HeadingPitchRange,
  PolygonHierarchy,
  Resource,
  ScreenSpaceEventType,
} from '@cesium/engine';
