import type { ModeSettings } from '../shared-mode/mode-settings.ts';

export interface SackType {
  name: string;
  /** Per cent of the gross weight. */
  tarePct: number;
}

export interface BagStandard {
  name: string;
  netKg: number;
  tareKg: number;
}

/** As stored: any key may be missing or null, and keys unknown here are carried along. */
export interface CoffeeSettings extends ModeSettings {
  moistureTarget?: { min?: number; max?: number } | null;
  moistureAcceptThreshold?: number | null;
  /** Per cent of the weighed weight for each point of moisture above the threshold. */
  deductionRatePerPoint?: number | null;
  deductionWaivedForSources?: string[] | null;
  bagTareStandards?: SackType[] | null;
  bagStandards?: BagStandard[] | null;
  cropTypes?: string[] | null;
  supplierClasses?: string[] | null;
  parchmentOutturnPct?: number | null;
  /** Shillings a kilogram, by commodity. */
  stageValuationRates?: Record<string, number> | null;
  movementApprovalLimitsKg?: Record<string, number> | null;
  movementApprovalRequired?: boolean | null;
  /** The older, coarser form of the scope. */
  enabledTabs?: string[] | null;
}

const DEFAULT_COFFEE_SETTINGS: CoffeeSettings = {
  moistureTarget: { min: 10, max: 12 },
  moistureAcceptThreshold: 13,
  bagStandards: [{ name: 'Export jute 60 kg', netKg: 60, tareKg: 0.8 }],
};

export const withDefaults = (stored?: CoffeeSettings | null): CoffeeSettings => ({
  ...DEFAULT_COFFEE_SETTINGS,
  ...stored,
});

export const cropsOf = ({ cropTypes }: CoffeeSettings) => (cropTypes?.length ? cropTypes : ['arabica', 'robusta']);

export const supplierClassesOf = ({ supplierClasses }: CoffeeSettings) =>
  supplierClasses?.length ? supplierClasses : ['private', 'amcos', 'auction', 'estate'];

export const rateOf = ({ stageValuationRates }: CoffeeSettings, stage: string) =>
  Number(stageValuationRates?.[stage]) || 0;
