import type { RefObject } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { isPhoneLayout } from '../theme/phone-layout.ts';

const BREAK = /,? (?:(?:or|and|au|na|—|·|\/) |\()|, /g;
const SEARCH = /^(?:Search|Tafuta)\b/;

let pen: CanvasRenderingContext2D | null | undefined;

function fittingText(input: HTMLInputElement, text: string): string {
  pen ??= document.createElement('canvas').getContext('2d');
  const { font, paddingLeft, paddingRight } = getComputedStyle(input);
  const room = input.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
  if (!pen || room <= 0) return text;
  pen.font = font;
  const shorter = [...text.matchAll(BREAK)].map(({ index }) => `${text.slice(0, index)}…`).toReversed();
  const search = SEARCH.exec(text)?.[0];
  if (search) shorter.push(`${search}…`);
  return [text, ...shorter].find((one) => (pen?.measureText(one).width ?? 0) <= room) ?? shorter.at(-1) ?? text;
}

/** A phone's field shows "Search payer…" where "Search payer or reference…" would be cut off. */
export function useFittingPlaceholder(holder: RefObject<HTMLElement | null>, text: string | undefined): void {
  const isPhone = isPhoneLayout.value;
  useLayoutEffect(() => {
    const input = holder.current?.querySelector('input');
    if (!input || !text) return;
    // Its room changes as the buttons beside it, or what was picked within it, come and go.
    const observer = new ResizeObserver(() => (input.placeholder = isPhone ? fittingText(input, text) : text));
    observer.observe(input);
    return () => observer.disconnect();
  }, [text, isPhone]);
}
