/*
 * Lets the user choose a letterhead by small drawn pages. Each thumbnail is an SVG laid out in
 * page millimetres, combining the design's own shapes, borders and colours with the company's
 * current name, logo and brand colour. The letter text below the header is a fixed sketch that
 * differs between designs only in its accent colour.
 */
import { designForType, type Letterhead, letterheadOf, TEMPLATES } from '#contract/filing-pro/letterhead-designs.ts';
import { lang } from '#core/language.ts';
import { PictureChoice, PictureChoices } from '#ui/display/picture-choice.tsx';
import { currentSettings } from './signatures.ts';
import './design-picker.css';

const ANCHORS = { left: 'start', center: 'middle', right: 'end' } as const;
/**
 * A bar is placed by its left edge while text can be anchored at its middle or end. Shifting by
 * none, half or all of the 90 mm strip lines it up with the name: a centred name at 105 gets a
 * strip from 60 to 150.
 */
const STRIP_SHIFTS = { left: 0, center: 45, right: 90 };
const INK = '#374151';
const GREY = '#9ca3af';

/**
 * Uses || so that an empty name falls through to the next choice as well. The thumbnail can
 * therefore count on a first letter to draw when there is no logo.
 */
export const companyTitle = () =>
  currentSettings().companyName || currentSettings().legalName || lang('Your Company', 'Kampuni Yako');

export function HeaderShapes({ letterhead }: { letterhead: Letterhead }) {
  return (
    <>
      {letterhead.shapes.map(({ points, fill }) => (
        <polygon points={points.join(' ')} fill={fill} />
      ))}
    </>
  );
}

function Bar({ x = 20, y, width, fill }: { x?: number; y: number; width: number; fill: string }) {
  return <rect x={x} y={y} width={width} height={2} rx={0.5} fill={fill} />;
}

/**
 * Twelve body lines run from y 110 in steps of 7 to y 187, with every third one cut to 120 so the
 * block reads as paragraphs. The signature bars start at 210 and the footer sits near 284, so more
 * lines would run into them.
 */
function LetterBody({ accent }: { accent: string }) {
  return (
    <>
      <Bar y={52} width={48} fill={accent} />
      <Bar x={162} y={52} width={28} fill={GREY} />
      {[46, 62, 38].map((width, line) => (
        <Bar y={64 + line * 6} width={width} fill={line ? GREY : INK} />
      ))}
      <text x={105} y={98} font-size={7} font-weight={800} text-anchor="middle" fill={accent}>
        RE: APPLICATION FOR …
      </text>
      {Array.from({ length: 12 }, (_, line) => (
        <Bar y={110 + line * 7} width={line % 3 === 2 ? 120 : 170} fill="#e5e7eb" />
      ))}
      <Bar y={210} width={34} fill={INK} />
      <Bar y={228} width={58} fill={INK} />
      {[22, 64, 106].map((x) => (
        <>
          <circle cx={x} cy={284} r={2.6} fill={accent} />
          <Bar x={x + 5} y={283} width={26} fill="#d1d5db" />
        </>
      ))}
      <Bar x={156} y={283} width={34} fill={GREY} />
    </>
  );
}

/** An A4 page in millimetres, drawn from the same shapes as the PDF. */
function Thumbnail({ design }: { design: string }) {
  const { brandColor, logoUrl } = currentSettings();
  const letterhead = letterheadOf(design, brandColor);
  // Each border inset is taken off both sides: an inset of 8 leaves a frame of 194 by 281 on the
  // 210 by 297 page. Several insets draw nested frames, and an empty list draws none.
  const { border, logoX, nameX, nameColour, align } = letterhead;
  return (
    <svg
      class="letter-thumbnail"
      viewBox="0 0 210 297"
      aria-hidden="true"
      font-family={letterhead.design.fontHint.toLowerCase()}
    >
      <HeaderShapes letterhead={letterhead} />
      {border.insets.map((inset) => (
        <rect
          x={inset}
          y={inset}
          width={210 - 2 * inset}
          height={297 - 2 * inset}
          fill="none"
          stroke={border.colour}
          stroke-width={0.6}
        />
      ))}
      {logoUrl ? (
        <image href={logoUrl} x={logoX} y={12} width={20} height={20} />
      ) : (
        <>
          <circle cx={logoX + 10} cy={22} r={9} fill={nameColour} opacity={0.16} />
          <text x={logoX + 10} y={26} font-size={11} font-weight={800} text-anchor="middle" fill={nameColour}>
            {companyTitle().trim().charAt(0).toUpperCase()}
          </text>
        </>
      )}
      <text x={nameX} y={21} font-size={8} font-weight={800} text-anchor={ANCHORS[align]} fill={nameColour}>
        {companyTitle().slice(0, 26)}
      </text>
      <Bar x={nameX - STRIP_SHIFTS[align]} y={26} width={90} fill={GREY} />
      <LetterBody accent={letterhead.accent} />
    </svg>
  );
}

interface DesignPickerProps {
  documentType: string;
  value: string;
  onChange: (design: string) => void;
  /** Smaller pictures, without their descriptions. */
  compact?: boolean;
}

/**
 * A design is offered only if designForType hands its key back unchanged for this document type.
 * One that would be swapped for another is left out, so what the user picks is what the type
 * accepts.
 */
export function DesignPicker({ documentType, value, onChange, compact }: DesignPickerProps) {
  return (
    <PictureChoices label={lang('Design', 'Muundo')} width={compact ? 80 : 130}>
      {TEMPLATES.filter(({ key }) => designForType(key, documentType) === key).map(({ key, name, desc, descSw }) => (
        <PictureChoice
          key={key}
          picture={<Thumbnail design={key} />}
          name={name}
          description={!compact && lang(desc, descSw)}
          selected={key === value}
          onClick={() => onChange(key)}
        />
      ))}
    </PictureChoices>
  );
}
