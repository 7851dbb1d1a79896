import { lang } from '#core/language.ts';
import type { Option } from '#ui/form/options.ts';

type Unit = [code: string, english: string, swahili: string];

const UNITS: [english: string, swahili: string, units: Unit[]][] = [
  [
    'Count',
    'Idadi',
    [
      ['pcs', 'Pieces', 'Vipande'],
      ['pair', 'Pair', 'Jozi'],
      ['set', 'Set', 'Seti'],
      ['dozen', 'Dozen', 'Dazeni'],
    ],
  ],
  [
    'Packing',
    'Ufungaji',
    [
      ['box', 'Box', 'Boksi'],
      ['carton', 'Carton', 'Katoni'],
      ['pack', 'Pack', 'Pakiti'],
      ['bag', 'Bag', 'Mfuko'],
      ['crate', 'Crate', 'Kreti'],
      ['bottle', 'Bottle', 'Chupa'],
      ['tin', 'Tin', 'Kopo'],
      ['bucket', 'Bucket', 'Ndoo'],
      ['roll', 'Roll', 'Rola'],
    ],
  ],
  [
    'Weight',
    'Uzito',
    [
      ['g', 'Gram', 'Gramu'],
      ['kg', 'Kilogram', 'Kilo'],
      ['t', 'Tonne', 'Tani'],
    ],
  ],
  [
    'Volume',
    'Ujazo',
    [
      ['ml', 'Millilitre', 'Mililita'],
      ['ltr', 'Litre', 'Lita'],
      ['m3', 'Cubic metre', 'Mita ya ujazo'],
    ],
  ],
  [
    'Length and area',
    'Urefu na eneo',
    [
      ['m', 'Metre', 'Mita'],
      ['ft', 'Foot', 'Futi'],
      ['m2', 'Square metre', 'Mita ya mraba'],
    ],
  ],
  [
    'Time and work',
    'Muda na kazi',
    [
      ['hr', 'Hour', 'Saa'],
      ['day', 'Day', 'Siku'],
      ['month', 'Month', 'Mwezi'],
      ['trip', 'Trip', 'Safari'],
    ],
  ],
];

export function unitOptions(): Option[] {
  return UNITS.flatMap(([english, swahili, units]) =>
    units.map(([value, ...names]) => ({ value, label: lang(...names), aside: value, group: lang(english, swahili) })),
  );
}
