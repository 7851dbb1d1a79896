import type { ComponentChildren } from 'preact';
import type { FormField } from '../forms/form-spec.ts';

export interface SettingsGroup {
  name: string;
  /** A field's `initial` is the setting's default. */
  fields: FormField[];
}

/** A mode's settings categories, by id: a form of groups, and whatever stands under it. */
export type SettingsScreens = Record<string, () => { groups?: SettingsGroup[]; extra?: ComponentChildren }>;
