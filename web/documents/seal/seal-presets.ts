/*
 * Holds the ready-made seal designs and fills them with a company's details. specFromPreset
 * reduces a profile to printable texts through profileBits, lets the chosen preset build a partial
 * design from them, and passes that to normalizeSpec, which supplies whatever the preset left out.
 * A field missing from a preset therefore means the default, not nothing.
 */
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { normalizeSpec, type RawSealRow, type RawSealSpec, type SealSpec } from './seal-spec.ts';

export const NAME_PLACEHOLDER = 'YOUR COMPANY NAME';

type ProfileField =
  | 'companyName'
  | 'legalName'
  | 'tin'
  | 'address'
  | 'poBox'
  | 'city'
  | 'email'
  | 'phone'
  | 'website'
  | 'logoUrl';
export type SealProfile = Partial<Record<ProfileField, string>>;

/**
 * An empty company name counts as missing and gives way to the legal name, then to the
 * placeholder. The street address is used just when there is neither a box nor a city.
 */
export function profileBits({ companyName, legalName, tin, address, poBox, city, email, logoUrl }: SealProfile) {
  // Removes a label typed along with the number, since the place text adds its own: 'P.O. Box 123'
  // is cut to '123' and prints as 'P. O. Box 123'.
  const box = poBox?.trim().replace(/^P\.?\s*O\.?\s*Box\s*/i, '');
  return {
    name: (companyName || legalName || NAME_PLACEHOLDER).toUpperCase(),
    tin: vxTaxIdLine('TIN', tin),
    place: [box && `P. O. Box ${box}`, city].filter(Boolean).join(', ') || address || '',
    email: email ? `Email: ${email}` : '',
    logo: logoUrl ?? '',
  };
}

export interface SealPreset {
  key: string;
  name: string;
  nameSw: string;
  /** An action stamp, which is not a company seal. */
  role?: 'mark';
  /**
   * Runs for the profile at hand, so a preset itself holds no company's details.
   */
  build: (texts: ReturnType<typeof profileBits>) => RawSealSpec;
}

/**
 * Sets weight and capitals outright, because the defaults for arcs differ from those for rows. An
 * email on a lower arc keeps its small letters only because caps is 'none' here.
 */
const typed = (text: string, size: number, spacing = 0) => ({ text, size, spacing, bold: false, caps: 'none' });
const capitals = (text: string, size: number, spacing: number) => ({ ...typed(text, size, spacing), caps: 'upper' });
const bold = (row: RawSealRow) => ({ ...row, bold: true });

export const PRESETS: SealPreset[] = [
  {
    key: 'office',
    name: 'Office stamp',
    nameSw: 'Muhuri wa ofisi',
    // The date is given a size but not switched on, so it stays hidden until show is set.
    build: ({ name, tin, place, email, logo }) => ({
      shape: 'rect',
      w: 350,
      h: 205,
      ink: '#1F3A93',
      font: 'condensed',
      border: { style: 'double', width: 3, gap: 4, radius: 6 },
      lines: [
        bold(capitals(name, 17, 0)),
        typed(tin, 14, 0.5),
        { kind: 'logo' },
        { kind: 'rule', ruleWidth: 0.94 },
        typed(place, 13.5),
        typed(email, 13),
      ],
      logo: { url: logo, size: 34, slot: 'inline' },
      date: { size: 16 },
      fx: { rotate: -1.5, distress: 0.28, opacity: 0.94, seed: 4821 },
    }),
  },
  {
    key: 'plain',
    name: 'Plain box',
    nameSw: 'Kisanduku sahili',
    // With no slot the logo defaults to 'none', and prepareSeal then loads no picture; the size
    // waits for a slot to be chosen.
    build: ({ name, tin, place }) => ({
      shape: 'rect',
      w: 330,
      h: 150,
      ink: '#14204A',
      font: 'sans',
      border: { style: 'single', width: 2.5, gap: 4, radius: 0 },
      lines: [bold(capitals(name, 16, 0.8)), typed(tin, 13), typed(place, 12.5)],
      logo: { size: 34 },
      fx: { rotate: 0, distress: 0.18, opacity: 0.95, seed: 9911 },
    }),
  },
  {
    key: 'received',
    name: 'Received',
    nameSw: 'Imepokelewa',
    role: 'mark',
    // The name is smaller than the word above it, and the date has a row of its own as well as
    // being switched on.
    build: ({ name }) => ({
      shape: 'rounded',
      w: 320,
      h: 175,
      ink: '#B3222A',
      font: 'condensed',
      border: { style: 'thickThin', width: 4, gap: 5, radius: 14 },
      lines: [bold(capitals('RECEIVED', 26, 3)), capitals(name, 12, 0.4), { kind: 'date' }],
      logo: { size: 30 },
      date: { show: true, size: 17, spacing: 2, box: true },
      fx: { rotate: -4, distress: 0.42, opacity: 0.9, seed: 3307 },
    }),
  },
  {
    key: 'round',
    name: 'Round seal',
    nameSw: 'Muhuri wa duara',
    // No height is given because normalizeSpec makes a circle as high as it is wide, here 260 by
    // 260.
    build: ({ name, tin, place, logo }) => ({
      shape: 'circle',
      w: 260,
      ink: '#1F3A93',
      font: 'sans',
      border: { style: 'double', width: 3, gap: 5, inner: true, innerGap: 8 },
      arcTop: bold(capitals(name, 17, 1.4)),
      arcBottom: capitals(place, 12, 1),
      stars: true,
      lines: [{ kind: 'logo' }, bold(typed(tin, 13, 0.4))],
      logo: { url: logo, size: 44, slot: 'center' },
      date: { size: 12, spacing: 1 },
      fx: { rotate: -3, distress: 0.32, opacity: 0.93, seed: 7742 },
    }),
  },
  {
    key: 'dater',
    name: 'Round dater',
    nameSw: 'Duara la tarehe',
    role: 'mark',
    // The tax line goes on the lower arc, which leaves the middle to the date.
    build: ({ name, tin }) => ({
      shape: 'circle',
      w: 210,
      ink: '#1A1A1A',
      font: 'condensed',
      border: { style: 'single', width: 3, gap: 4 },
      arcTop: bold(capitals(name, 15, 1.1)),
      arcBottom: capitals(tin, 11, 0.9),
      lines: [{ kind: 'date' }],
      logo: { size: 34 },
      date: { show: true, size: 13, spacing: 1 },
      fx: { rotate: 2, distress: 0.3, opacity: 0.92, seed: 5150 },
    }),
  },
  {
    key: 'oval',
    name: 'Oval seal',
    nameSw: 'Muhuri wa yai',
    // The lower arc prefers the email and takes the place when there is none.
    build: ({ name, tin, place, email }) => ({
      shape: 'oval',
      w: 330,
      h: 200,
      ink: '#0F6B4F',
      font: 'serif',
      border: { style: 'double', width: 3, gap: 5 },
      arcTop: bold(capitals(name, 16, 1.2)),
      arcBottom: typed(email || place, 11.5, 0.8),
      stars: true,
      lines: [bold(typed(tin, 13, 0.4)), typed(place, 11.5)],
      logo: { size: 32 },
      date: { size: 12, spacing: 1 },
      fx: { rotate: -2, distress: 0.26, opacity: 0.93, seed: 6688 },
    }),
  },
  {
    key: 'paid',
    name: 'Paid',
    nameSw: 'Imelipwa',
    role: 'mark',
    // Here bold has to be false explicitly, as a date is bold by default.
    build: ({ name }) => ({
      shape: 'rect',
      w: 300,
      h: 130,
      ink: '#B3222A',
      font: 'sans',
      border: { style: 'thinThick', width: 5, gap: 4 },
      lines: [bold(capitals('PAID', 42, 6)), capitals(name, 11, 0.6), { kind: 'date' }],
      logo: { size: 28 },
      date: { show: true, format: 'DD/MM/YYYY', size: 13, bold: false, spacing: 1 },
      fx: { rotate: -7, distress: 0.5, opacity: 0.88, seed: 2024 },
    }),
  },
];

export function specFromPreset(preset: SealPreset | undefined, profile: SealProfile): SealSpec {
  // Without a preset, build is not called and normalizeSpec receives undefined, which yields the
  // complete default design.
  return normalizeSpec(preset?.build(profileBits(profile)));
}
