/*
 * Draws an event card: the holder's name, the companion on a double card, the card number ahead of
 * the other facts, and the card's link as a QR code. The code is one SVG path made from the
 * encoder's grid. Apart from the card, `cardTypeLook` turns a roster entry into the label and tone
 * of a badge.
 */
import type { ComponentChildren } from 'preact';
import { encode } from 'uqr';
import type { RosterEntry } from '#contract/solvane/card.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import type { OptionalItems } from '#ui/present.ts';
import './card-face.css';

export function cardTypeLook({ kind, type, persons = 0 }: Pick<RosterEntry, 'kind' | 'type' | 'persons'>): BadgeLook {
  // Kind is tested before type, so a family entry shows its head count whatever its type says. A
  // missing count is taken as 0.
  if (kind === 'family')
    return {
      label: lang(`FAMILY · ${counted(persons, 'person', 'people')}`, `FAMILIA · watu ${persons}`),
      tone: 'highlight',
    };
  if (type === 'double') return { label: lang('DOUBLE · 2 people', 'DOUBLE · watu 2'), tone: 'success' };
  if (type === 'single') return { label: lang('SINGLE · 1 person', 'SINGLE · mtu 1'), tone: 'info' };
  return { label: lang('Not yet', 'Bado haijafikia'), tone: 'neutral' };
}

function QrCode({ text }: { text: string }) {
  // The margin of two modules is already part of `data` and `size`, so the view box needs no
  // offset.
  const { data, size } = encode(text, { border: 2 });
  // Each dark module becomes a closed unit square: row 3, column 5 gives `M5 3h1v1h-1z`. Light
  // modules give an empty string and leave the white background showing.
  const squares = data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')));
  return (
    <svg
      viewBox={`0 0 ${size} ${size}`}
      role="img"
      aria-label={lang('QR code', 'Msimbo wa QR')}
      shape-rendering="crispEdges"
    >
      <rect width={size} height={size} fill="#fff" />
      <path d={squares.join('')} />
    </svg>
  );
}

interface CardFaceProps {
  card: Pick<RosterEntry, 'displayName' | 'type' | 'companionName' | 'shortNo'> & {
    cardNumberDisplay: string;
    link: string;
  };
  facts: OptionalItems<Fact>;
  children?: ComponentChildren;
}

/** A card as its guest and the gate see it. */
export function CardFace({ card, facts, children }: CardFaceProps) {
  const number = (
    <>
      {card.shortNo ? `No ${card.shortNo} ` : ''}
      <strong class="card-face-number">{card.cardNumberDisplay}</strong>
    </>
  );
  return (
    <div class="card-face">
      <header>
        <h2>{card.displayName}</h2>
        {card.type === 'double' && card.companionName && (
          <p class="muted">{lang('With ', 'Pamoja na ') + card.companionName}</p>
        )}
      </header>
      <Facts layout="rows" facts={[{ label: lang('Number', 'Namba'), value: number }, ...facts]} />
      <QrCode text={card.link} />
      {children && <footer>{children}</footer>}
    </div>
  );
}
