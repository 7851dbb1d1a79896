/*
 * Turns touch events on a list row into a long press or a sideways swipe. A touch starts a timer,
 * and the first move past the dead zone either cancels the gesture, leaving it to scrolling, or
 * makes it a swipe that drives `offset`. Lifting the finger puts the row back and then runs the
 * swipe's action if the drag went far enough. A long press also sets a deadline shared by all
 * rows, which `swallowsTap` uses up.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';

const LONG_PRESS_MS = 450;
const TAP_SWALLOWED_MS = 700;
const DEAD_ZONE = 8;
const HORIZONTAL_BIAS = 1.2;
const DRAG_LIMIT = 110;
const SWIPE_THRESHOLD = 72;

let swallowTapUntil = 0;

/** True once for the tap that ends a long press. */
export function swallowsTap(): boolean {
  const isSwallowed = Date.now() < swallowTapUntil;
  // Cleared on every call, so one long press swallows one tap at most.
  swallowTapUntil = 0;
  return isSwallowed;
}

const isTouchFirst = () => isPhoneLayout.peek() || matchMedia('(hover: none), (pointer: coarse)').matches;

interface RowGestures {
  onLongPress: () => void;
  /** A row follows the finger only in a direction that does something. */
  onSwipeLeft?: () => unknown;
  onSwipeRight?: () => unknown;
}

/** A long press and a sideways swipe. `offset` is how far the row is dragged; its style must have `touch-action: pan-y`. */
export function useRowGestures({ onLongPress, onSwipeLeft, onSwipeRight }: RowGestures) {
  const offset = useSignal(0);
  const touch = useRef<{ x: number; y: number; isSwipe: boolean } | undefined>(undefined);
  const timer = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);

  function select() {
    swallowTapUntil = Date.now() + TAP_SWALLOWED_MS;
    onLongPress();
  }

  function reset() {
    clearTimeout(timer.current);
    touch.current = undefined;
    offset.value = 0;
  }

  const handlers = {
    onTouchStart({ touches: [finger] }: TouchEvent) {
      reset();
      if (!finger) return;
      touch.current = { x: finger.clientX, y: finger.clientY, isSwipe: false };
      timer.current = window.setTimeout(() => {
        select();
        navigator.vibrate?.(12);
      }, LONG_PRESS_MS);
    },
    onTouchMove({ touches: [finger] }: TouchEvent) {
      const start = touch.current;
      if (!start || !finger) return;
      const [across, down] = [finger.clientX - start.x, Math.abs(finger.clientY - start.y)];
      if (!start.isSwipe) {
        if (Math.max(Math.abs(across), down) <= DEAD_ZONE) return;
        // A move of 12 across and 10 down is no swipe, as 12 <= 10 * 1.2, while 13 across is. The
        // reset drops the start point, so the rest of this touch is ignored.
        if (!isTouchFirst() || Math.abs(across) <= down * HORIZONTAL_BIAS) return reset();
        clearTimeout(timer.current);
        start.isSwipe = true;
      }
      offset.value = Math.max(onSwipeLeft ? -DRAG_LIMIT : 0, Math.min(onSwipeRight ? DRAG_LIMIT : 0, across));
    },
    onTouchEnd() {
      // Read before the reset, which sets it to 0.
      const dragged = offset.peek();
      reset();
      if (Math.abs(dragged) >= SWIPE_THRESHOLD) (dragged < 0 ? onSwipeLeft : onSwipeRight)?.();
    },
    onTouchCancel: reset,
    onContextMenu(event: Event) {
      if (!isTouchFirst()) return;
      event.preventDefault();
      select();
    },
  };
  return { offset, handlers };
}
