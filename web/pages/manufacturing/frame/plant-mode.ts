import { computed, signal } from '@preact/signals';
import type { LucideIcon } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { activeMode } from '#shell/current-page.ts';
import type { Label, PageMode, Section } from '#shell/page-declaration.ts';
import type { FormTable } from '../forms/plain-form.ts';

export const MODE_ORDER = ['factory', 'restaurant', 'coffee', 'crushing-minerals'] as const;

export interface FormEntry {
  /** The form's key in the mode's table; for a plain form also the type of record that it writes. */
  flow: string;
  label: Label;
  icon: LucideIcon;
}

/** A kind of plant. A folder of this page exports its own as `modes`, from a `modes.ts`. */
export interface PlantMode extends PageMode {
  id: (typeof MODE_ORDER)[number];
  icon: LucideIcon;
  sections: Section[];
  /** The New menu. Each entry is also an action of the page, named by its flow. */
  newForms: { head: Label; items: FormEntry[] }[];
  forms: () => Promise<{ FORMS: FormTable }>;
  /** Why the member may not open a form now. Its buttons and its entry are then left out. It may read signals. */
  refusalOf?: (flow: string) => string | false | undefined;
  /** True for a member with a scoped role of this mode, who may not switch away. It may read signals. */
  holdsMember?: () => boolean;
  /** True when the page should open here whatever was remembered. It may read signals. */
  claimsStart?: () => boolean;
  /** The name of one of its own record types, where the usual words will not do. */
  typeLabel?: (actionType: string) => string | undefined;
  /** Beside the location button. */
  Tools?: ComponentType;
  /** Under the bar, on every section of the mode. */
  Banner?: ComponentType;
  /** Runs once the session is confirmed, whichever mode is on, and again when further modes have loaded. */
  onReady?: () => unknown;
}

/** Those that have loaded: `every-mode.ts` brings the others. */
export const plantModes = signal<PlantMode[]>([]);

export const plantMode = computed(() => plantModes.value.find(({ id }) => id === activeMode.value?.id));

export const isRestaurant = () => plantMode.value?.id === 'restaurant';
