/*
 * Draws the star button that pins or unpins one app as the page that opens after login, with a
 * floating caption beside it. `defaultModule` is the shared state: the button reads it for its
 * pressed look and `chooseDefault` writes it, so a change redraws the stars that read it. Hover or
 * focus stores the button element in a signal, which mounts `StarTip`; the tip then measures
 * itself and places itself against that element.
 */
import { useSignal } from '@preact/signals';
import { Star } from 'lucide-preact';
import { createPortal } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { appLabel } from './app-catalogue.ts';
import type { MemberApp } from './app-rules.ts';
import { chooseDefault, defaultModule } from './member-apps.ts';
import './default-star.css';

const TIP_GAP = 10;
const WINDOW_MARGIN = 8;
const UNDO_MS = 7000;

function StarTip({ star, caption }: { star: Element; caption: string }) {
  const tip = useRef<HTMLDivElement>(null);

  // It has no dependency list, so the tip is placed again after each render, as a new caption can
  // change its size. A layout effect runs before the browser paints, so the tip is not seen
  // unplaced.
  useLayoutEffect(() => {
    if (!tip.current) return;
    const { offsetWidth: width, offsetHeight: height, style } = tip.current;
    const box = star.getBoundingClientRect();
    // In a window 1000 wide, a star from 880 to 900 and a tip 120 wide need 900 + 10 + 120 = 1030,
    // which exceeds 992, so the tip goes left, at 880 - 10 - 120 = 750.
    const fitsOnTheRight = box.right + TIP_GAP + width <= innerWidth - WINDOW_MARGIN;
    const centred = box.top + (box.height - height) / 2;
    style.left = `${fitsOnTheRight ? box.right + TIP_GAP : Math.max(WINDOW_MARGIN, box.left - TIP_GAP - width)}px`;
    // The upper margin is applied last, so a tip taller than the window keeps its top in sight and
    // overflows below.
    style.top = `${Math.max(WINDOW_MARGIN, Math.min(centred, innerHeight - WINDOW_MARGIN - height))}px`;
  });

  // The tip is hidden from screen readers because the button's own label already carries the same
  // caption.
  return createPortal(
    <div ref={tip} class="vexla-default-tip" aria-hidden="true">
      {caption}
    </div>,
    document.body,
  );
}

/** Pins the page that the member can really open, since signing in discards a pin to any other. */
export function DefaultStar({ app }: { app: MemberApp }) {
  // The element doubles as the open flag: null means no tip. This hook must stay above the early
  // return, so that it runs on each render.
  const tipAnchor = useSignal<Element | null>(null);
  if (app.appKey === 'dashboard' || app.external || app.projectsOnly) return null;

  const name = appLabel(app);
  const isDefault = defaultModule.value === app.effectiveHref;
  const caption = isDefault
    ? lang(
        'Default — opens automatically after you log in. Click to unset.',
        'Chaguo-msingi — hufunguka yenyewe ukiingia. Bofya kuondoa.',
      )
    : lang(
        `Make ${name} your default — it opens first when you log in.`,
        `Fanya ${name} kuwa chaguo-msingi — itafunguka kwanza ukiingia.`,
      );
  const showTip = (event: { currentTarget: Element }) => (tipAnchor.value = event.currentTarget);
  const hideTip = () => (tipAnchor.value = null);

  function toggle() {
    hideTip();
    // Read before the new choice is written, so Undo brings back an earlier pin to another app and
    // not merely an empty choice. `peek` reads it without subscribing.
    const before = defaultModule.peek();
    chooseDefault(isDefault ? '' : app.effectiveHref);
    // On a phone the star lies beside the tile, where a thumb may touch it by mistake.
    const change = isDefault
      ? lang(`${name} no longer opens first when you log in.`, `${name} haitafunguka tena kwanza ukiingia.`)
      : lang(`${name} now opens first when you log in.`, `${name} sasa itafunguka kwanza ukiingia.`);
    const undo = { label: lang('Undo', 'Tendua'), run: () => chooseDefault(before) };
    toast(change, 'success', { duration: UNDO_MS, action: undo });
  }

  return (
    <>
      <button
        type="button"
        class={classNames('nav-default-star', isDefault && 'is-default')}
        aria-label={caption}
        aria-pressed={isDefault}
        onClick={toggle}
        onPointerEnter={showTip}
        onFocus={showTip}
        onPointerLeave={hideTip}
        onBlur={hideTip}
      >
        <Star size={15} aria-hidden="true" />
      </button>
      {tipAnchor.value && <StarTip star={tipAnchor.value} caption={caption} />}
    </>
  );
}
