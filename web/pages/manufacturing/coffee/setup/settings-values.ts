import {
  type CoffeeSettings,
  cropsOf,
  type SackType,
  supplierClassesOf,
} from '#contract/manufacturing/coffee/settings.ts';
import { moistureBands } from '#contract/manufacturing/coffee/weight-chain.ts';
import { isSameName } from '#contract/name-key.ts';

/** The keys that the settings form edits, with none missing. */
export function settingsValues(settings: CoffeeSettings) {
  const { min, max, accept } = moistureBands(settings);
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

/** What the form changed, to be laid over the stored settings. A sack type or rate set elsewhere meanwhile stays. */
export function changesOf(opened: SettingsValues, edited: SettingsValues, stored: CoffeeSettings): CoffeeSettings {
  const before = new Map(Object.entries(opened));
  const changed = Object.entries(edited).filter(
    ([key, value]) => JSON.stringify(value) !== JSON.stringify(before.get(key)),
  );
  const changes: CoffeeSettings = Object.fromEntries(changed);
  const isNew = ({ name }: SackType) =>
    ![...opened.bagTareStandards, ...edited.bagTareStandards].some((seen) => isSameName(seen.name, name));
  if (changes.bagTareStandards) {
    changes.bagTareStandards = [...edited.bagTareStandards, ...(stored.bagTareStandards?.filter(isNew) ?? [])];
  }
  if (changes.stageValuationRates) {
    const [before, after] = [opened.stageValuationRates, edited.stageValuationRates];
    changes.stageValuationRates = withChangedFigures(stored.stageValuationRates, before, after);
  }
  return changes;
}

/** Blanks and zeros are never stored. */
export function withFigure(figures: Record<string, number>, key: string, value: number | null): Record<string, number> {
  const { [key]: _earlier, ...others } = figures;
  return value && value > 0 ? { ...others, [key]: value } : others;
}

/** The figures that were changed, laid over those that are stored now. */
export function withChangedFigures(
  stored: Record<string, number> | null | undefined,
  opened: Record<string, number>,
  edited: Record<string, number>,
): Record<string, number> {
  const changed = Object.keys({ ...opened, ...edited }).filter((key) => opened[key] !== edited[key]);
  let figures = stored ?? {};
  for (const key of changed) figures = withFigure(figures, key, edited[key] ?? null);
  return figures;
}
