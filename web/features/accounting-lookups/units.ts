/*
 * Supplies the units of measure to choose from: a built-in list named in two languages, then the
 * company's own codes out of the local lookups. A new code is added through the shared lookups.
 */
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import type { Option } from '#ui/form/options/options.ts';
import { changeLookups, localLookups } from './lookups.ts';

const DEFAULT_UNITS: [code: string, english: string, swahili: string][] = [
  ['pcs', 'Pieces', 'Vipande'],
  ['kg', 'Kilograms', 'Kilo'],
  ['g', 'Grams', 'Gramu'],
  ['ltr', 'Litres', 'Lita'],
  ['ml', 'Millilitres', 'Mililita'],
  ['box', 'Box', 'Boksi'],
  ['pack', 'Pack', 'Pakiti'],
  ['carton', 'Carton', 'Katoni'],
  ['dozen', 'Dozen', 'Dazani'],
  ['pair', 'Pair', 'Jozi'],
  ['set', 'Set', 'Seti'],
  ['roll', 'Roll', 'Rola'],
  ['meter', 'Metres', 'Mita'],
  ['sqm', 'Sq. Metres', 'Mita za mraba'],
  ['hr', 'Hours', 'Saa'],
  ['day', 'Days', 'Siku'],
  ['month', 'Months', 'Miezi'],
  ['service', 'Service', 'Huduma'],
  ['bag', 'Bag', 'Mfuko'],
  ['bottle', 'Bottle', 'Chupa'],
  ['tin', 'Tin', 'Kopo'],
];

export function getUnits(): Option[] {
  return [
    ...DEFAULT_UNITS.map(([code, english, swahili]) => ({ value: code, label: code, sub: lang(english, swahili) })),
    ...localLookups().customUnits.map((code) => ({ value: code, label: code })),
  ];
}

export function addCustomUnit(code: string): Promise<Result> {
  const isBuiltIn = DEFAULT_UNITS.some(([builtIn]) => builtIn === code);
  // For a built-in code such as "kg" the change is empty, so the stored lookups keep their content
  // and no second "kg" is listed. The Set does the same for a custom code added twice. Both checks
  // are case-sensitive, so "KG" would count as new.
  return changeLookups(({ customUnits = [] }) =>
    isBuiltIn ? {} : { customUnits: [...new Set([...customUnits, code])] },
  );
}
