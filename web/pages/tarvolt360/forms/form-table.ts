import { FORM_KINDS, type FormKind, RECORD_TYPES } from '#contract/fleet/record-types.ts';
import { modeSettings } from '../register/records.ts';
import type { Forms } from './form-spec.ts';

const folders = import.meta.glob<{ forms: Forms }>('../*/forms.tsx');

/** The row of the form table for a kind, from the folder of the mode that keeps its records. */
export async function loadForm(kind: FormKind): Promise<Forms[FormKind]> {
  const { mode } = RECORD_TYPES[FORM_KINDS[kind]];
  // A form takes its first values from the settings.
  const [folder] = await Promise.all([folders[`../${mode}/forms.tsx`]?.(), modeSettings[mode].load()]);
  return folder?.forms[kind];
}
