import { createPortal, type ComponentChildren } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { clamp } from '#contract/numbers.ts';
import { classNames } from '../class-names.ts';
import { overlaysAbove, pushOverlay } from './overlay-stack.ts';
import { placePopover, type Alignment } from './popover-position.ts';
import './popover.css';

interface PopoverProps {
  anchor: { readonly current: HTMLElement | null };
  /** Called on Escape, on a press outside it and its anchor, and when a dialog opens. */
  onClose: () => void;
  align?: Alignment;
  /** At least as wide as the anchor, as the list of a select is. */
  matchWidth?: boolean;
  /** Leaves the buttons of the anchor's dialog free, for a list that need not be chosen from. */
  sparesFooter?: boolean | undefined;
  /** Stays inside the nearest element around the anchor that this selects, and closes when the window is resized. */
  inside?: string;
  class?: string;
  children: ComponentChildren;
}

function attachHost(): HTMLElement {
  const host = document.createElement('div');
  host.className = 'popover';
  return document.body.appendChild(host);
}

function position(host: HTMLElement, { anchor, align = 'start', matchWidth, sparesFooter, inside }: PopoverProps) {
  if (!anchor.current) return;
  const box = anchor.current.getBoundingClientRect();
  if (matchWidth) host.style.minWidth = `${box.width}px`;
  const footer = sparesFooter && anchor.current.closest('.dialog')?.querySelector('.dialog-footer');
  const viewHeight = visualViewport ? visualViewport.height + visualViewport.offsetTop : innerHeight;
  const view = {
    width: document.documentElement.clientWidth,
    height: footer ? Math.min(footer.getBoundingClientRect().top, viewHeight) : viewHeight,
  };
  const place = placePopover(box, { width: host.offsetWidth, height: host.scrollHeight + 2 }, view, align);
  const bounds = inside && anchor.current.closest(inside)?.getBoundingClientRect();
  if (bounds) {
    place.left = clamp(place.left, bounds.left, Math.max(bounds.left, bounds.right - host.offsetWidth));
    place.top = clamp(place.top, bounds.top, Math.max(bounds.top, bounds.bottom - host.offsetHeight));
  }
  host.style.left = `${place.left}px`;
  host.style.top = `${place.top}px`;
  host.style.maxHeight = `${place.maxHeight}px`;
}

/**
 * A floating panel beside its anchor, open for as long as it is rendered. It lives directly in the
 * body, so no scrolling table or dialog can clip it.
 */
export function Popover(props: PopoverProps) {
  const [host] = useState(attachHost);
  const latest = useRef(props);
  latest.current = props;

  useLayoutEffect(() => {
    host.className = classNames('popover', props.class);
    position(host, props);
  });

  useLayoutEffect(() => {
    const follow = () => position(host, latest.current);
    const dismiss = () => {
      if (host.contains(document.activeElement)) latest.current.anchor.current?.focus();
      latest.current.onClose();
    };
    const closeIfOutside = (event: Event) => {
      const above = overlaysAbove(host).map((overlay) => overlay.element);
      const path = event.composedPath();
      const own = [host, latest.current.anchor.current, ...above];
      if (!own.some((element) => element && path.includes(element))) latest.current.onClose();
    };

    const listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    addEventListener('scroll', follow, options);
    const resized = () => (latest.current.inside ? latest.current.onClose() : follow());
    addEventListener('resize', resized, options);
    visualViewport?.addEventListener('resize', follow, options);
    addEventListener('pointerdown', closeIfOutside, options);
    const sizeWatch = new ResizeObserver(() => requestAnimationFrame(follow));
    sizeWatch.observe(host);
    const removeFromStack = pushOverlay({ element: host, kind: 'popover', dismiss });

    return () => {
      listening.abort();
      sizeWatch.disconnect();
      removeFromStack();
      host.remove();
    };
  }, [host]);

  return createPortal(props.children, host);
}
