import { renderSeal } from './seal-bitmap.ts';
import { normalizeSpec, type RawSealSpec, type SealRow, type SealSpec } from './seal-spec.ts';

/** Pixels to the design unit. The seal travels inside the settings, with every read of them. */
export const STORED_SCALE = 3;

const UNDATED: Partial<Record<SealRow['kind'], SealRow['kind'] | false>> = { date: false, 'logo-date': 'logo' };

/** The company's seal stands on papers of every day, so its design loses the date and keeps the rest. */
export function withoutDate(raw: RawSealSpec | null | undefined): SealSpec {
  const spec = normalizeSpec(raw);
  const lines = spec.lines.flatMap((row) => {
    const kind = UNDATED[row.kind] ?? row.kind;
    return kind ? { ...row, kind } : [];
  });
  return { ...spec, lines, date: { ...spec.date, show: false } };
}

/** The four settings of the company's seal, drawn anew from its design. */
export async function drawUndated(design: RawSealSpec | null | undefined) {
  const sealSpec = withoutDate(design);
  const { dataUrl } = await renderSeal(sealSpec, { scale: STORED_SCALE });
  return { sealImageUrl: dataUrl, sealUrl: dataUrl, mfCompanySeal: dataUrl, sealSpec };
}
