/*
 * Turns the units from getUnits into options for a picker, each one keeping its own fields and
 * gaining a heading in the user's language that is looked up by unit code in a fixed table.
 */
import { lang } from '#core/language.ts';
import { getUnits } from '#features/accounting-lookups/units.ts';
import type { Option } from '#ui/form/options/options.ts';

const UNIT_GROUPS: [english: string, swahili: string, codes: string[]][] = [
  ['Count', 'Idadi', ['pcs', 'pair', 'set', 'dozen']],
  ['Weight and volume', 'Uzito na ujazo', ['kg', 'g', 'ltr', 'ml']],
  ['Packing', 'Ufungashaji', ['box', 'pack', 'carton', 'roll', 'bag', 'bottle', 'tin']],
  ['Length and area', 'Urefu na eneo', ['meter', 'sqm']],
  ['Time and work', 'Muda na kazi', ['hr', 'day', 'month', 'service']],
];

/** The units that documents offer, the company's own included, under headings. */
export function unitOptions(): Option[] {
  return getUnits().map((unit) => {
    // A code in no group falls back to the empty array, so both defaults apply: 'kg' lands under
    // 'Weight and volume', an unlisted code under 'Your own'.
    const [english = 'Your own', swahili = 'Vyako'] =
      UNIT_GROUPS.find(([, , codes]) => codes.includes(unit.value)) ?? [];
    return { ...unit, group: lang(english, swahili) };
  });
}
