/*
 * Converts stored coffee settings into a complete set of form values, and an edited set back into
 * a patch. settingsValues fills the gaps, so both sides that changesOf compares have the same
 * keys. A patch holds whole top-level values: one changed rate sends the full record of rates.
 */
import { type CoffeeSettings, cropsOf, supplierClassesOf } from '#contract/manufacturing/coffee/settings.ts';
import { moistureBands } from '#contract/manufacturing/coffee/weight-chain.ts';
import { isSame } from '#contract/same-value.ts';

/** The keys that the settings form edits, with none missing. */
export function settingsValues(settings: CoffeeSettings) {
  const { min, max, accept } = moistureBands(settings);
  // A missing approval setting counts as required, since only an explicit false turns it off. A
  // missing outturn stays null, which keeps it apart from a real figure.
  return {
    cropTypes: cropsOf(settings),
    supplierClasses: supplierClassesOf(settings),
    bagTareStandards: (settings.bagTareStandards ?? []).map((sack) => ({ ...sack, tarePct: sack.tarePct || 0 })),
    bagStandards: settings.bagStandards ?? [],
    moistureTarget: { min, max },
    moistureAcceptThreshold: accept,
    deductionRatePerPoint: settings.deductionRatePerPoint ?? 0,
    deductionWaivedForSources: settings.deductionWaivedForSources ?? [],
    parchmentOutturnPct: settings.parchmentOutturnPct ?? null,
    stageValuationRates: settings.stageValuationRates ?? {},
    movementApprovalRequired: settings.movementApprovalRequired !== false,
  };
}

export type SettingsValues = ReturnType<typeof settingsValues>;

/** What the person changed, to be laid over the stored settings. */
export function changesOf(stored: SettingsValues, edited: SettingsValues): CoffeeSettings {
  const before = new Map(Object.entries(stored));
  // If only the deduction rate went from 1 to 2, the result is { deductionRatePerPoint: 2 }. With
  // no change it is an empty object.
  return Object.fromEntries(Object.entries(edited).filter(([key, value]) => !isSame(value, before.get(key))));
}

/** Blanks and zeros are never stored. */
export function withFigure(figures: Record<string, number>, key: string, value: number | null): Record<string, number> {
  // Builds a copy without the key, so the record passed in is not altered. From { cherry: 900 },
  // setting clean to 9,000 gives both, and setting cherry to null gives an empty record.
  const { [key]: _earlier, ...others } = figures;
  return value && value > 0 ? { ...others, [key]: value } : others;
}
