import { FORM_KINDS, type FormKind, RECORD_TYPES } from '#contract/fleet/record-types.ts';
import type { Forms } from './form-spec.ts';

const folders = import.meta.glob<{ forms: Forms }>('../*/forms.tsx');

/** The row of the form table for a kind, from the folder of the mode that keeps its records. */
export async function loadForm(kind: FormKind): Promise<Forms[FormKind]> {
  const folder = await folders[`../${RECORD_TYPES[FORM_KINDS[kind]].mode}/forms.tsx`]?.();
  return folder?.forms[kind];
}
