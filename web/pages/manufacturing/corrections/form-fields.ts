import { type Details, type ManufacturingAction, plainText } from '#contract/manufacturing/action.ts';
import { present } from '#ui/present.ts';
import { COMMON_FORMS } from '../forms/common-forms.ts';
import type { FormField, FormTable } from '../forms/plain-form.ts';
import { plantMode, plantModes } from '../frame/plant-mode.ts';

/** The form of a type, from the mode that is on, or else from whichever mode has it. */
async function formOf(actionType: string): Promise<FormTable[string] | undefined> {
  for (const mode of new Set([plantMode.peek(), ...plantModes.peek()])) {
    const { FORMS = {} } = (await mode?.forms()) ?? {};
    const form = new Map(Object.entries(FORMS)).get(actionType);
    if (form) return form;
  }
  return undefined;
}

/** What the record's form asks of given details, or nothing where that is a dialog of its own, which stores every field. */
export async function formFieldsOf({ actionType }: ManufacturingAction): Promise<(details: Details) => FormField[]> {
  const form = new Map(Object.entries(COMMON_FORMS)).get(actionType) ?? (await formOf(actionType));
  if (!form || typeof form === 'function') return () => [];
  // A list that fails to load leaves its field without suggestions.
  await form.needs?.load();
  return (details) =>
    present(form.fields(Object.fromEntries(Object.entries(details).map(([key, value]) => [key, plainText(value)]))));
}
