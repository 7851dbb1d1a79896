/*
 * Shows features on 3D ground tiles with the Cesium library, which is loaded when a globe is
 * opened. `openGlobe` creates the widget, aims the camera with a guessed elevation, adds the
 * ground, draws the features and waits until both can be seen. Once the first tiles are in,
 * measured heights correct the camera and the points and labels. The abort signal destroys the
 * widget, so it is checked again after the library and the tileset have been awaited.
 */
import { GROUND_SERVICE_URL } from '#contract/app/deployment.ts';
import { centroid, type Point } from '#contract/farming/map/geometry.ts';
import { getHeaders } from '#core/session/fetch/request-headers.ts';
import type { MapFeature } from '../map-features.ts';
import type * as Engine from './engine.ts';

type Library = typeof Engine;

const LIBRARY_FOLDER = '/globe/';
/**
 * How far the guessed elevation may be from the measured one before the camera is aimed again.
 */
const TOLERATED_HEIGHT_ERROR_M = 50;

export interface GlobeContent {
  features: readonly MapFeature[];
  /** The address at which our server relays one of the tile service's. */
  relay: (address: string) => string;
  /** Stands for the ground's height until it has been measured. */
  elevationM: number;
  /**
   * Gets undefined when the click hits no feature, which lets the caller clear its choice.
   */
  onPick: (feature: MapFeature | undefined) => void;
}

/** The library needs WebGL 2, and its workers a newer browser than the pages do. Popovers came with Chromium 114. */
export function canShowGlobe(): boolean {
  const drawing = 'popover' in HTMLElement.prototype && document.createElement('canvas').getContext('webgl2');
  // Browsers limit how many WebGL contexts may live at once, so the one made for this test is
  // given up immediately.
  if (drawing) drawing.getExtension('WEBGL_lose_context')?.loseContext();
  return Boolean(drawing);
}

let failedLoads = 0;

async function loadLibrary(): Promise<Library> {
  // Set before the import, because the library finds its workers and assets through this global.
  Object.assign(window, { CESIUM_BASE_URL: LIBRARY_FOLDER });
  try {
    // A browser remembers a module that failed, so each new try has an address of its own.
    return await import(/* @vite-ignore */ `${LIBRARY_FOLDER}engine.js${failedLoads ? `?try=${failedLoads}` : ''}`);
  } catch {
    // After one failure the next address ends in `engine.js?try=1`. The count lives as long as the
    // page, so it also serves a globe opened later.
    failedLoads += 1;
    throw new Error('globe_library_load_failed');
  }
}

/**
 * A point becomes a single entity. Other kinds give one line per path, then a fill for an area and
 * a text for a label that is always shown.
 */
function entitiesOf(library: Library, feature: MapFeature, heightM: number): Engine.Entity[] {
  const { Cartesian3, ClassificationType, Color, Entity, PolygonHierarchy } = library;
  const { kind, geometry, style, label } = feature;
  const color = Color.fromCssColorString(feature.color) ?? Color.WHITE;
  const positionsOf = (path: Point[] = []) => path.map(({ lat, lng }) => Cartesian3.fromDegrees(lng, lat));
  // Lays lines and fills over the 3D tiles, the only ground here since the library's own globe is
  // turned off.
  const draped = { classificationType: ClassificationType.CESIUM_3D_TILE };
  // Keeps points and texts visible even where the terrain would cover them.
  const inFront = { disableDepthTestDistance: Infinity };
  const centre = kind === 'point' ? geometry[0]?.[0] : centroid(geometry[0] ?? []);
  const position = centre && Cartesian3.fromDegrees(centre.lng, centre.lat, heightM);
  if (kind === 'point') {
    return [
      new Entity({ position, point: { color, pixelSize: 8, outlineColor: Color.WHITE, outlineWidth: 1, ...inFront } }),
    ];
  }

  const line = {
    ...draped,
    clampToGround: true,
    width: style.weight + 1,
    material: color.withAlpha(style.opacity ?? 1),
  };
  const entities = geometry.map((path) => new Entity({ polyline: { ...line, positions: positionsOf(path) } }));
  if (kind === 'area' && style.fill !== false) {
    // The first path is the outer ring and the later ones are cut out of it.
    const holes = geometry.slice(1).map((hole) => new PolygonHierarchy(positionsOf(hole)));
    const hierarchy = new PolygonHierarchy(positionsOf(geometry[0]), holes);
    entities.push(new Entity({ polygon: { ...draped, hierarchy, material: color.withAlpha(0.4) } }));
  }
  if (label?.always) {
    const text = `${label.title}\n${label.detail ?? ''}`;
    entities.push(new Entity({ position, label: { text, font: '13px sans-serif', showBackground: true, ...inFront } }));
  }
  return entities;
}

/** Stands each point and label 1 m above the real surface. One whose height cannot be had stays where it is. */
async function snapToGround(
  { Cartesian3, Cartographic, ConstantPositionProperty }: Library,
  widget: Engine.CesiumWidget,
) {
  // Only points and labels have a position. Lines and fills are draped and need no height.
  const standing = widget.entities.values.flatMap((entity) => {
    const position = entity.position?.getValue();
    return position ? { entity, place: Cartographic.fromCartesian(position) } : [];
  });
  if (standing.length === 0) return;
  // The entities are left out of the measuring, or a point could be measured against itself
  // instead of the ground. The answers come in the order of `standing`, which the index below
  // relies on.
  const sampled = await widget.scene.sampleHeightMostDetailed(
    standing.map(({ place }) => place),
    widget.entities.values,
  );
  for (const [index, { entity }] of standing.entries()) {
    const ground = sampled[index];
    if (!ground || !Number.isFinite(ground.height)) continue;
    entity.position = new ConstantPositionProperty(
      Cartesian3.fromRadians(ground.longitude, ground.latitude, ground.height + 1),
    );
  }
}

function drawFeatures(
  library: Library,
  widget: Engine.CesiumWidget,
  { features, elevationM, onPick }: GlobeContent,
): void {
  // Several entities may belong to one feature. A pick names the entity as its `id`, and this map
  // leads back to the feature.
  const owners = new Map<unknown, MapFeature>();
  for (const feature of features) {
    for (const entity of entitiesOf(library, feature, elevationM)) owners.set(widget.entities.add(entity), feature);
  }
  widget.screenSpaceEventHandler.setInputAction(
    ({ position }: { position: Parameters<typeof widget.scene.pick>[0] }) => {
      const picked: { id?: unknown } | undefined = widget.scene.pick(position);
      onPick(owners.get(picked?.id));
    },
    library.ScreenSpaceEventType.LEFT_CLICK,
  );
}

/** Waits until the features stand on the ground: both come in pieces, long after the library on a slow phone. */
function whenDrawn({ scene, dataSourceDisplay, clock }: Engine.CesiumWidget, ground: Engine.Cesium3DTileset) {
  return new Promise<void>((resolve, reject) => {
    let isGroundVisible = false;
    let failure = '';
    ground.tileVisible.addEventListener(() => (isGroundVisible = true));
    ground.tileFailed.addEventListener(({ message }: { message: string }) => (failure = message));
    ground.allTilesLoaded.addEventListener(() => {
      // A failed tile matters only if no ground has appeared by the time loading ends; gaps in a
      // visible ground are accepted.
      if (failure && !isGroundVisible) reject(new Error(failure));
    });
    scene.renderError.addEventListener((_: unknown, error: Error) => reject(error));
    const stopLooking = scene.preRender.addEventListener(() => {
      // Asked before each frame, until a ground tile is visible and the entities report that they
      // are ready.
      if (!isGroundVisible || !dataSourceDisplay.update(clock.currentTime)) return;
      stopLooking();
      resolve();
    });
  });
}

/** Drapes the features over the real ground, until `closed` aborts. Answers the way back to the first view. */
export async function openGlobe(element: HTMLElement, content: GlobeContent, closed: AbortSignal): Promise<() => void> {
  const library = await loadLibrary();
  closed.throwIfAborted();
  const { BoundingSphere, Cartesian3, Cesium3DTileset, CesiumWidget, Color, HeadingPitchRange, Resource } = library;
  const bare = { globe: false, baseLayer: false, skyBox: false, skyAtmosphere: false } as const;
  const widget = new CesiumWidget(element, { ...bare, scene3DOnly: true, showRenderLoopErrors: false });
  closed.addEventListener('abort', () => widget.destroy());
  widget.scene.backgroundColor = Color.fromCssColorString('#0b1620');
  widget.scene.screenSpaceCameraController.minimumZoomDistance = 20;

  const corners = content.features.flatMap(({ geometry }) => geometry.flat());
  const whole = BoundingSphere.fromPoints(
    corners.map(({ lat, lng }) => Cartesian3.fromDegrees(lng, lat, content.elevationM)),
  );
  // Looks north and about 40° down (0.7 radians). The distance is three times the radius but at
  // least 250 m: a radius of 200 m gives 600, one of 40 m gives 250.
  const fromAbove = new HeadingPitchRange(0, -0.7, Math.max(250, whole.radius * 3));
  // Reads `whole` at each call, so the centre corrected in `settleOnGround` also holds for the
  // function handed to the caller.
  const resetView = () => widget.camera.flyToBoundingSphere(whole, { offset: fromAbove, duration: 0 });
  resetView();

  const url = `${GROUND_SERVICE_URL}/v1/3dtiles/root.json`;
  const root = new Resource({ url, headers: getHeaders(), proxy: { getURL: content.relay } });
  const ground = await Cesium3DTileset.fromUrl(root, { maximumScreenSpaceError: 8, showCreditsOnScreen: true });
  // Closing during the wait has already destroyed the widget, and the lines below would fail on
  // it.
  closed.throwIfAborted();
  widget.scene.primitives.add(ground);
  drawFeatures(library, widget, content);
  // The notes only guess the ground's height, and a first view that trusts them may lie under a highland farm.
  async function settleOnGround() {
    // Where the device cannot measure heights, the camera and the points keep the guessed
    // elevation.
    if (!widget.scene.sampleHeightSupported) return;
    const middle = library.Cartographic.fromCartesian(whole.center);
    const [found] = await widget.scene.sampleHeightMostDetailed([middle], widget.entities.values);
    // With a guess of 1200 m, a measured 1230 leaves the view alone, while 1900 moves it.
    if (found && Math.abs(found.height - content.elevationM) > TOLERATED_HEIGHT_ERROR_M) {
      whole.center = Cartesian3.fromRadians(found.longitude, found.latitude, found.height);
      resetView();
    }
    await snapToGround(library, widget);
  }

  // Heights can be measured once tiles are there. This runs beside `whenDrawn`, and a failure in
  // it leaves the guessed heights without failing the globe.
  ground.initialTilesLoaded.addEventListener(() => void settleOnGround().catch(() => undefined));
  await whenDrawn(widget, ground);
  return resetView;
}
