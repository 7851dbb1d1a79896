/*
 * Draws the entrance card and the designed invitation as one-page PDFs. Each caller lists its
 * pieces in order, and `drawCard` paints the background, measures the pieces, shrinks them until
 * they fit, and only then draws them from top to bottom. Measuring and drawing share one PDF
 * object with its current font and colours, so each piece must set what it needs again at the
 * moment it is drawn.
 */
import { encode } from 'uqr';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import {
  CARD_CATEGORIES,
  CARD_SIZES,
  CARD_THEMES,
  type CardTheme,
  catalogueItem,
  type DesignInput,
  isAboutHonouree,
} from '#contract/solvane/card-catalogue.ts';
import type { Card } from '#contract/solvane/card.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import type { Locale } from '#contract/solvane/guest.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { newPdf } from '#server/platform/reports/libraries.ts';
import { directionOf, setFontFor } from '#server/platform/reports/pdf-letters.ts';
import { inLocale, shillingsText } from '../messages.ts';
import { arrivalOf, cardPhoto } from './card-settings.ts';

/**
 * Kept free at both sides of the texts, and above and below the pieces as long as they can be
 * shrunk enough.
 */
const MARGIN = 36;
const LINE_HEIGHT = 1.3;
const PORTRAIT_SIDE = 130;
/**
 * Not multiplied by the scale, so the code keeps its size when the texts around it shrink.
 */
const CODE_SIDE = 170;
/**
 * The loop in `drawCard` tests this before it shrinks, so the last step may go just below it:
 * eleven steps of 0.9 give about 0.31, and the twelfth, about 0.28, ends it.
 */
const SMALLEST_SCALE = 0.3;

type Pdf = ReturnType<typeof newPdf>;
type Photo = Pick<DesignInput, 'photoBase64' | 'photoStyle'>;

/** One piece of a card. The pieces stand under one another, in the middle of the page. */
interface Block {
  height: number;
  /**
   * Called after all pieces are measured, with the place that the piece was given.
   */
  draw: (top: number) => void;
}

/**
 * The library throws on data that it cannot read, and that counts as not drawable.
 */
function isDrawable(dataUrl: string): boolean {
  try {
    return newPdf().getImageProperties(dataUrl).width > 0;
  } catch {
    return false;
  }
}

const UNREADABLE = inBoth(['The photo must be a PNG or JPEG picture.', 'Picha lazima iwe PNG au JPEG.']);

/** Only a data address gets as far as the library, which would take any other text for a file to open. */
export const photoInput = v.pipe(
  v.string(),
  v.check((text) => /^data:image\/(png|jpeg);base64,/.test(text) && isDrawable(text), UNREADABLE),
);

/** Fills the box with the picture; the caller clips what hangs over. */
function cover(pdf: Pdf, picture: string, [left, top, width, height]: [number, number, number, number]): void {
  const size = pdf.getImageProperties(picture);
  // The larger ratio fills both directions. A picture of 200 by 100 in a box of 100 by 100 has the
  // ratios 0.5 and 1, so it is drawn at full size and 50 hangs over on the left and on the right.
  const scale = Math.max(width / size.width, height / size.height);
  const [drawnWidth, drawnHeight] = [size.width * scale, size.height * scale];
  pdf.addImage(picture, left + (width - drawnWidth) / 2, top + (height - drawnHeight) / 2, drawnWidth, drawnHeight);
}

/** The pieces of a card, with their texts and portrait at a share of their full size. */
function piecesAt(scale: number, pdf: Pdf, theme: CardTheme, { photoBase64, photoStyle = 'background' }: Photo) {
  const width = pdf.internal.pageSize.getWidth();
  const middle = width / 2;

  function text(words: string | false | undefined, fullSize: number, look: 'plain' | 'bold' | 'script' = 'plain') {
    // An empty text gives no piece at all, so it takes neither height nor a gap. Callers can
    // therefore pass optional texts without testing them.
    if (!words) return [];
    const size = fullSize * scale;
    // Sets size and font on the shared PDF and returns the text to print. It runs once to measure
    // the line breaks and once more before drawing, because other pieces have changed the font in
    // between.
    const prepared = () => {
      const text = setFontFor(pdf.setFontSize(size), words, look === 'bold' ? 'bold' : 'normal');
      // Comes after `setFontFor`, whose font it replaces.
      if (look === 'script') pdf.setFont('times', 'italic');
      return text;
    };
    const lines: string[] = pdf.splitTextToSize(prepared(), width - 2 * MARGIN);
    const draw = (top: number) => {
      prepared();
      pdf.setTextColor(look === 'script' ? theme.accent : theme.ink).text(lines, middle, top, {
        ...directionOf(words),
        align: 'center',
        baseline: 'top',
        lineHeightFactor: LINE_HEIGHT,
      });
    };
    // Two lines at size 20 take 2 × 20 × 1.3 = 52.
    return [{ height: lines.length * size * LINE_HEIGHT, draw }];
  }

  function portrait(): Block[] {
    // A background photo is painted by `drawCard` under the whole card, so it gives no piece here.
    if (!photoBase64 || photoStyle === 'background') return [];
    const side = PORTRAIT_SIDE * scale;
    const [left, radius] = [middle - side / 2, side / 2];
    const draw = (top: number) => {
      pdf.saveGraphicsState();
      // The null style leaves the shape unpainted, as a path for the clipping below.
      if (photoStyle === 'round') pdf.circle(middle, top + radius, radius, null);
      else pdf.roundedRect(left, top, side, side, 8, 8, null);
      // The clip holds until the graphics state is restored; without the save and restore, every
      // later piece would be cut to the portrait's shape.
      pdf.clip().discardPath();
      cover(pdf, photoBase64, [left, top, side, side]);
      pdf.restoreGraphicsState();
    };
    return [{ height: side, draw }];
  }

  function qrCode(payload: string): Block[] {
    // The border of three light cells is part of `size`, so the code and its quiet edge together
    // fill CODE_SIDE.
    const { data, size } = encode(payload, { border: 3, ecc: 'M' });
    const [left, cell] = [middle - CODE_SIDE / 2, CODE_SIDE / size];
    const draw = (top: number) => {
      // The white ground covers the theme colour and any background photo, so that only the dark
      // cells need drawing.
      pdf.setFillColor('#ffffff').rect(left, top, CODE_SIDE, CODE_SIDE, 'F').setFillColor('#000000');
      for (const [y, row] of data.entries()) {
        for (const [x, isDark] of row.entries()) if (isDark) pdf.rect(left + x * cell, top + y * cell, cell, cell, 'F');
      }
    };
    return [{ height: CODE_SIDE, draw }];
  }

  // Takes its colour and width from the frame that `drawCard` draws before the pieces.
  const rule = (): Block[] => [{ height: 4, draw: (top) => pdf.line(middle - 30, top, middle + 30, top) }];

  return { text, portrait, qrCode, rule };
}

function drawCard(
  [width, height]: [number, number],
  theme: CardTheme,
  photo: Photo,
  compose: (pieces: ReturnType<typeof piecesAt>) => Block[][],
): Uint8Array<ArrayBuffer> {
  // The new document brings a first page of its own, which is dropped once the page of the wanted
  // size stands. This must come before `piecesAt`, which reads the page width.
  const pdf = newPdf().addPage([width, height], 'portrait').deletePage(1);
  pdf.setFillColor(theme.pageBg).rect(0, 0, width, height, 'F');
  if (photo.photoBase64 && (photo.photoStyle ?? 'background') === 'background') {
    // The opacity is set inside a saved state, so the frames and texts that follow are drawn in
    // full strength.
    pdf.saveGraphicsState().setGState(pdf.GState({ opacity: 0.18 }));
    cover(pdf, photo.photoBase64, [0, 0, width, height]);
    pdf.restoreGraphicsState();
  }
  pdf
    .setDrawColor(theme.accent)
    .setLineWidth(1.5)
    .rect(14, 14, width - 28, height - 28);
  pdf.setLineWidth(0.5).rect(19, 19, width - 38, height - 38);

  // Composes all pieces anew at the given scale, since a smaller font also breaks lines elsewhere.
  // Nothing is printed here, and `room` is negative when the pieces are higher than the page.
  const laidOut = (scale: number) => {
    const blocks = compose(piecesAt(scale, pdf, theme, photo)).flat();
    return { blocks, room: height - sumBy(blocks, (block) => block.height) };
  };
  // A long invitation is set smaller, until all of it stands on the card.
  let [scale, card] = [1, laidOut(1)];
  while (card.room < 2 * MARGIN && scale > SMALLEST_SCALE) card = laidOut((scale *= 0.9));

  const { blocks, room } = card;
  // Spare room is shared out as gaps of at most 14. With 12 pieces and a room of 192, the gap is
  // (192 − 72) / 12 = 10, and the first piece starts at (192 − 110) / 2 = 41.
  const gap = Math.max(0, Math.min(14, (room - 2 * MARGIN) / blocks.length));
  let top = Math.max(MARGIN, (room - gap * (blocks.length - 1)) / 2);
  for (const block of blocks) {
    block.draw(top);
    top += block.height + gap;
  }
  return new Uint8Array(pdf.output('arraybuffer'));
}

/**
 * Gives for instance 'DOUBLE · 2 people', or 'FAMILIA · watu 5' for a family card in Swahili.
 */
function admitsText({ kind, type, persons }: Card, locale: Locale): string {
  const say = inLocale(locale);
  if (persons === 0) return say('Admits nobody yet', 'Bado haimruhusu mtu');
  const people = persons === 1 ? say('1 person', 'mtu 1') : say(`${persons} people`, `watu ${persons}`);
  return `${kind ? say('FAMILY', 'FAMILIA') : type?.toUpperCase()} · ${people}`;
}

export function cardPdf(context: TenantContext, event: FamilyEvent, card: Card, locale: Locale) {
  const say = inLocale(locale);
  const arrival = arrivalOf(context, event);
  const photo = cardPhoto.read(context, event);
  // Entrance cards use the first size and the first theme of the catalogue, with the photo stored
  // for the event.
  return drawCard(CARD_SIZES[0].points, CARD_THEMES[0], photo, ({ text, portrait, qrCode, rule }) => [
    portrait(),
    text(say('Entrance card', 'Kadi ya kuingia'), 26, 'script'),
    text(event.title.toUpperCase(), 14, 'bold'),
    rule(),
    text(card.displayName, 21, 'bold'),
    text(card.type === 'double' && card.companionName && say('With ', 'Pamoja na ') + card.companionName, 12),
    text([card.shortNo && `No ${card.shortNo}`, admitsText(card, locale)].filter(Boolean).join(' · '), 13, 'bold'),
    qrCode(card.link),
    text(card.cardNumberDisplay, 28, 'bold'),
    text(arrival ? say('ARRIVE: ', 'KUWASILI: ') + arrival : formatDayFirst(event.eventDate), 12),
    text(event.venue, 12),
  ]);
}

export function designPdf(event: FamilyEvent, design: DesignInput, locale: Locale) {
  const say = inLocale(locale);
  const { scriptEn, scriptSw } = catalogueItem(CARD_CATEGORIES, design.category);
  const { points } = catalogueItem(CARD_SIZES, design.size);
  // The honouree's name counts only in categories about an honouree; otherwise, or when it is
  // empty, the couple's names come next and the event's title last.
  const names = (isAboutHonouree(design.category) && design.honoreeName) || event.coupleNames || event.title;
  const amount = (shillings: number | undefined) => shillings && shillingsText(shillings);
  // A missing value or an amount of 0 drops the whole line, label included, because `text` makes
  // no piece of undefined.
  const labelled = (label: string, value: string | 0 | undefined) => (value ? `${label}: ${value}` : undefined);
  return drawCard(points, catalogueItem(CARD_THEMES, design.theme), design, ({ text, portrait, rule }) => [
    portrait(),
    text(design.hostFamily, 13),
    text(say(scriptEn, scriptSw), 30, 'script'),
    rule(),
    text(names.toUpperCase(), 22, 'bold'),
    text(
      say(design.headlineEn, design.headlineSw) ?? say('You are warmly invited', 'Unakaribishwa kwa furaha'),
      15,
      'bold',
    ),
    text(say(design.bodyEn, design.bodySw), 12),
    text(say(design.purposeEn, design.purposeSw), 12),
    text([formatDayFirst(event.eventDate), event.venue].filter(Boolean).join('\n'), 14, 'bold'),
    text(labelled(say('Dress code', 'Mavazi'), design.dressCode), 12),
    text(labelled('Single', amount(design.pledgeSingleTzs)), 12),
    text(labelled('Double', amount(design.pledgeDoubleTzs)), 12),
    text(labelled(say('Deadline', 'Mwisho'), formatDayFirst(design.pledgeDeadline)), 12),
    text(labelled(say('Contacts', 'Mawasiliano'), design.contactPhones), 12),
  ]);
}
