/*
 * Connects fingers, wheel and keys to the zoom stage of one mounted letter. Fingers are gathered
 * into one list of page points and handed to the gestures, while wheel and keys work out a view
 * and give it to the stage directly. `mounted` holds the current stage, and outlives its listeners
 * so that the next mount can begin with the same view.
 */
import { fieldsOf } from '#contract/fields.ts';
import { createGestures } from './zoom-gestures.ts';
import { createZoomStage, type ZoomStage } from './zoom-stage.ts';
import { clampZoom, IDENTITY, type Point, toPagePoint, zoomTo } from './zoom-view.ts';

/**
 * One key press is a third of a doubling, 80 / 240, so it scales by about 1.26 and three presses
 * double the size.
 */
const WHEEL_STEP = 80;
const WHEEL_PER_DOUBLING = 240;

type Gestures = ReturnType<typeof createGestures>;
type Phase = 'down' | 'move' | 'up';

const TOUCH_PHASES = [
  ['touchstart', 'down'],
  ['touchmove', 'move'],
  ['touchend', 'up'],
  ['touchcancel', 'up'],
] as const;
const POINTER_PHASES = [
  ['pointerdown', 'down'],
  ['pointermove', 'move'],
  ['pointerup', 'up'],
  ['pointercancel', 'up'],
] as const;

/**
 * A negative movement enlarges: -240 doubles the scale and 240 halves it. The point under `origin`
 * is the one zoomed about.
 */
const wheelTo = (stage: ZoomStage, origin: Point, movement: number) =>
  zoomTo(stage.view(), stage.withinHost(origin), stage.view().scale * 2 ** (-movement / WHEEL_PER_DOUBLING));

/** Fingers may be down on the page and in the letter's frame at once. */
function followFingers(areas: HTMLElement[], gestures: Gestures, options: AddEventListenerOptions): void {
  // Touch lists are kept under their area and pointers under their id. The gestures get all of
  // them as one flat list.
  const fingers = new Map<unknown, Point[]>();
  function hear(phase: Phase, event: Event) {
    // A touch event can no longer be cancelled once the browser has begun to scroll with it.
    if (gestures[phase]([...fingers.values()].flat()) && event.cancelable) event.preventDefault();
  }

  function hearTouch(area: HTMLElement, phase: Phase, event: TouchEvent) {
    // Rebuilt from the whole list, so that a finger whose end was lost does not linger.
    const own = Array.from(event.touches).filter(({ target }) => fieldsOf(target).ownerDocument === area.ownerDocument);
    fingers.set(
      area,
      own.map((touch) => toPagePoint(touch, area.ownerDocument)),
    );
    hear(phase, event);
  }

  function hearPointer(area: HTMLElement, phase: Phase, event: PointerEvent) {
    // The mouse is left out, and so is a pen that hovers: a move counts only for a pointer that
    // went down first.
    if (event.pointerType === 'mouse' || (phase !== 'down' && !fingers.has(event.pointerId))) return;
    // Removed before the gestures hear of it, because `up` expects the fingers that remain.
    if (phase === 'up') fingers.delete(event.pointerId);
    else fingers.set(event.pointerId, [toPagePoint(event, area.ownerDocument)]);
    hear(phase, event);
  }

  // One family of events is bound, never both, or the same finger would be counted twice.
  const hasTouchEvents = 'ontouchstart' in globalThis;
  for (const area of areas) {
    area.addEventListener('gesturestart', (event) => event.preventDefault(), options);
    if (hasTouchEvents) {
      for (const [type, phase] of TOUCH_PHASES)
        area.addEventListener(type, (event) => hearTouch(area, phase, event), options);
    } else {
      for (const [type, phase] of POINTER_PHASES)
        area.addEventListener(type, (event) => hearPointer(area, phase, event), options);
    }
  }
}

function hearWheel(stage: ZoomStage, event: WheelEvent, source: Document): void {
  const zooms = event.ctrlKey || event.metaKey;
  // At normal size a plain wheel is left to the browser, which scrolls the page.
  if (!zooms && stage.view().scale === 1) return;
  event.preventDefault();
  if (zooms) stage.show(clampZoom(wheelTo(stage, toPagePoint(event, source), event.deltaY), stage.boxes()));
  else stage.panBy({ x: -event.deltaX, y: -event.deltaY });
}

/** Zooms the first child of a `.zoom-host` by fingers, wheel and keys. The view survives from one mount to the next. */
export function createZoom() {
  let mounted: { stage: ZoomStage; host: HTMLElement } | undefined;

  /** About the middle of what is on screen. */
  function step(movement: number) {
    if (!mounted) return;
    const { left, right, top, bottom } = mounted.host.getBoundingClientRect();
    // The height is cut to the window. A host from -200 to 1000 in a window 800 high gives 400.
    const centre = { x: (left + right) / 2, y: (Math.max(0, top) + Math.min(innerHeight, bottom)) / 2 };
    mounted.stage.settle(wheelTo(mounted.stage, centre, movement));
  }

  const zoomIn = () => step(-WHEEL_STEP);
  const zoomOut = () => step(WHEEL_STEP);
  const reset = () => mounted?.stage.settle(IDENTITY);
  // `=` and `_` share keys with `+` and `-` on many keyboards, so Shift makes no difference there.
  const keys = new Map(Object.entries({ '+': zoomIn, '=': zoomIn, '-': zoomOut, _: zoomOut, 0: reset }));

  function hearKey(event: KeyboardEvent) {
    // Behind a dialog that makes the page inert, the shortcuts stay with the browser.
    const act = (event.ctrlKey || event.metaKey) && !mounted?.host.closest('[inert]') && keys.get(event.key);
    if (!act) return;
    event.preventDefault();
    act();
  }

  /** Answers the function that unbinds. */
  function mount(host: HTMLElement, framed?: Document): () => void {
    const letter = host.firstElementChild;
    if (!(letter instanceof HTMLElement)) return () => {};
    const stage = createZoomStage(host, letter, mounted?.stage.view());
    const gestures = createGestures(stage);
    mounted = { stage, host };

    const listening = new AbortController();
    // Listeners must not be passive, or `preventDefault` would have no effect on touch and wheel.
    // The signal removes them all in one call.
    const options = { passive: false, signal: listening.signal };
    // Events inside a frame do not bubble out to the host, so the framed document needs listeners
    // of its own.
    const areas = framed ? [host, framed.documentElement] : [host];
    followFingers(areas, gestures, options);
    for (const area of areas) {
      area.addEventListener('wheel', (event) => hearWheel(stage, event, area.ownerDocument), options);
      area.ownerDocument.addEventListener('keydown', hearKey, options);
    }
    // A letter that changes size, say when its pictures arrive, may leave the view out of bounds.
    // A gesture under way is not disturbed.
    const sizes = new ResizeObserver(() => gestures.isActive() || stage.show(clampZoom(stage.view(), stage.boxes())));
    sizes.observe(letter);
    return () => {
      listening.abort();
      sizes.disconnect();
      stage.stop();
    };
  }

  return { mount, zoomIn, zoomOut };
}
