/*
 * Reads the points that are down as a pinch, a drag or a tap and moves the stage to match. `down`
 * begins a pinch or a drag, `move` feeds it and `up` ends it, so at most one of the two is held at
 * a time. A double tap switches between normal size and a closer view, and a quick lift while
 * zoomed throws the letter.
 */
import type { ZoomStage } from './zoom-stage.ts';
import { distance, IDENTITY, type Point, settledAbout, stretched, type View, zoomTo } from './zoom-view.ts';

const TAP_SLOP = 10;
const DOUBLE_TAP_MS = 300;
const DOUBLE_TAP_SLOP = 30;
const DOUBLE_TAP_SCALE = 2.5;
/** A finger that has rested this long before it lifts throws nothing. */
const RESTED_MS = 80;

interface Pinch {
  start: View;
  startMid: Point;
  startSpan: number;
  lastMid: Point;
}

interface Drag {
  down: Point;
  last: Point;
  lastAt: number;
  velocity: Point;
  moved: boolean;
}

const midpoint = (one: Point, other: Point) => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 });
const travel = (from: Point, to: Point) => ({ x: to.x - from.x, y: to.y - from.y });

const dragFrom = (down: Point, moved: boolean): Drag => ({
  down,
  last: down,
  lastAt: performance.now(),
  velocity: { x: 0, y: 0 },
  moved,
});

/** Each step takes the points that are down, and answers whether the web view must keep out of it. */
export function createGestures(stage: ZoomStage) {
  let pinch: Pinch | undefined;
  let drag: Drag | undefined;
  let lastTap: { at: number; point: Point } | undefined;
  const isZoomed = () => stage.view().scale !== 1;

  function down([first, second]: Point[]): boolean {
    if (!first) return false;
    // Showing the current view halts any animation, so a touch catches a gliding letter.
    stage.show(stage.view());
    drag = second ? undefined : dragFrom(first, false);
    pinch = undefined;
    if (!second) return false;
    const mid = midpoint(first, second);
    lastTap = undefined;
    // Two points on the same spot would give a span of 0, and `growth` divides by it.
    pinch = { start: stage.view(), startMid: mid, lastMid: mid, startSpan: distance(first, second) || 1 };
    return true;
  }

  function pan(held: Drag, point: Point) {
    const [step, time] = [travel(held.last, point), Math.max(1, performance.now() - held.lastAt)];
    // Recent movement weighs most. From rest, 10 pixels in 16 ms give 0.5, and the same step again
    // gives 0.6.
    const smooth = (axis: keyof Point) => 0.2 * held.velocity[axis] + (0.8 * step[axis]) / time;
    Object.assign(held, { velocity: { x: smooth('x'), y: smooth('y') }, last: point, lastAt: performance.now() });
    stage.stop();
    stage.panBy(step);
  }

  function move(points: Point[]): boolean {
    const [first, second] = points;
    if (first && second) {
      if (!pinch) return down(points);
      const { start, startMid, startSpan } = pinch;
      pinch.lastMid = midpoint(first, second);
      const growth = distance(first, second) / startSpan;
      // Worked out from the start of the pinch and not from the last step, so errors do not add
      // up.
      stage.show(stretched(start, stage.withinHost(startMid), growth, travel(startMid, pinch.lastMid), stage.boxes()));
      return true;
    }
    if (!first || !drag) return false;
    // Once set it stays set: a finger that wanders off and comes back is no tap.
    drag.moved ||= distance(drag.down, first) > TAP_SLOP;
    if (isZoomed()) pan(drag, first);
    return isZoomed();
  }

  function tap(point: Point): boolean {
    const at = performance.now();
    const isDouble = !!lastTap && at - lastTap.at < DOUBLE_TAP_MS && distance(lastTap.point, point) < DOUBLE_TAP_SLOP;
    // A double tap is used up, so a third quick tap counts as a first one.
    lastTap = isDouble ? undefined : { at, point };
    if (isDouble) stage.settle(isZoomed() ? IDENTITY : zoomTo(IDENTITY, stage.withinHost(point), DOUBLE_TAP_SCALE));
    return isDouble;
  }

  function up(points: Point[]): boolean {
    const [remaining, second] = points;
    if (second) return down(points);
    if (pinch) {
      stage.settle(settledAbout(stage.view(), stage.withinHost(pinch.lastMid)));
      pinch = undefined;
      // The finger left over carries on as a drag marked as moved, so lifting it is not taken for
      // a tap.
      drag = remaining && dragFrom(remaining, true);
      return true;
    }
    if (remaining || !drag) return false;
    const ended = drag;
    drag = undefined;
    if (!ended.moved) return tap(ended.down);
    lastTap = undefined;
    if (isZoomed() && performance.now() - ended.lastAt <= RESTED_MS) stage.fling(ended.velocity);
    return false;
  }

  return { down, move, up, isActive: () => !!(pinch ?? drag) };
}
