/*
 * Holds the letter's current view and draws it as a CSS transform, at once or over several frames.
 * `view` is where the letter belongs and `painted` is what was last drawn; they differ while
 * `settle` is running. All animations share one frame handle, so starting one ends the one before.
 */
import { between, type Boxes, clampZoom, IDENTITY, type Point, type View } from './zoom-view.ts';

const SETTLE_MS = 220;

function scrollParentOf(element: Element): Element {
  for (let parent = element.parentElement; parent && parent !== document.body; parent = parent.parentElement) {
    const scrolls = /auto|scroll/.test(getComputedStyle(parent).overflowY);
    // One pixel of difference is tolerated, as it may come from rounding.
    if (scrolls && parent.scrollHeight > parent.clientHeight + 1) return parent;
  }
  return document.scrollingElement ?? document.documentElement;
}

export type ZoomStage = ReturnType<typeof createZoomStage>;

/** Moves the letter within its host. It is only transformed, never laid out again. */
export function createZoomStage(host: HTMLElement, letter: HTMLElement, first = IDENTITY) {
  let view = first;
  let painted = first;
  let animation = 0;

  // These sizes ignore transforms, so they are the same at every scale.
  const boxes = (): Boxes => ({
    host: { width: host.clientWidth, height: host.clientHeight },
    letter: { width: letter.offsetWidth, height: letter.offsetHeight },
  });

  function paint(shown: View) {
    painted = shown;
    letter.style.transform = shown.scale === 1 ? '' : `translate(${shown.tx}px, ${shown.ty}px) scale(${shown.scale})`;
    host.classList.toggle('is-zoomed', shown.scale !== 1);
  }

  function stop() {
    cancelAnimationFrame(animation);
    letter.style.willChange = '';
  }

  /** Runs `step` at each frame, until it answers false or something else moves the letter. */
  function animate(step: (elapsed: number) => boolean) {
    stop();
    letter.style.willChange = 'transform';
    const started = performance.now();
    const frame = () => (step(performance.now() - started) ? (animation = requestAnimationFrame(frame)) : stop());
    animation = requestAnimationFrame(frame);
  }

  function show(next: View) {
    stop();
    paint((view = next));
  }

  function settle(target: View) {
    const from = painted;
    // The target becomes the view at once, so a gesture that interrupts builds on the end
    // position.
    view = clampZoom(target, boxes());
    animate((elapsed) => {
      const isUnderWay = elapsed < SETTLE_MS;
      // Fast first, then slowing: halfway, at 110 ms, 87.5% of the way is done.
      paint(isUnderWay ? between(from, view, 1 - (1 - elapsed / SETTLE_MS) ** 3) : view);
      return isUnderWay;
    });
  }

  /** What the letter cannot take of a vertical move scrolls the page. False once neither gives way. */
  function panBy({ x, y }: Point): boolean {
    const next = clampZoom({ ...view, tx: view.tx + x, ty: view.ty + y }, boxes());
    // If the letter wants to reach 20 but is held at 0, 20 is refused and the page scrolls up by
    // 20.
    const refused = view.ty + y - next.ty;
    // Painted without `stop`, because `fling` calls this in each of its frames.
    paint((view = next));
    if (Math.abs(refused) <= 0.5) return true;
    const scroller = scrollParentOf(host);
    const before = scroller.scrollTop;
    scroller.scrollTop -= refused;
    return Math.abs(scroller.scrollTop - before) >= Math.abs(refused) / 2;
  }

  /** The velocity is in pixels per millisecond. */
  function fling(velocity: Point) {
    let [{ x, y }, last] = [velocity, 0];
    if (Math.max(Math.abs(x), Math.abs(y)) < 0.05) return;
    animate((elapsed) => {
      // A late frame counts as 48 ms at most, so the letter does not leap after a stall.
      const time = Math.min(48, elapsed - last);
      // Speed falls by 5% for each 16 ms, whatever the frame rate: 32 ms leave 0.9025 of it.
      const friction = 0.95 ** (time / 16);
      [x, y, last] = [x * friction, y * friction, elapsed];
      // When neither letter nor page gives way vertically, the sideways glide may still go on.
      if (!panBy({ x: x * time, y: y * time })) y = 0;
      return Math.max(Math.abs(x), Math.abs(y)) >= 0.02;
    });
  }

  function withinHost({ x, y }: Point): Point {
    const { left, top } = host.getBoundingClientRect();
    return { x: x - left, y: y - top };
  }

  return { view: () => view, boxes, show, stop, settle, panBy, fling, withinHost };
}
