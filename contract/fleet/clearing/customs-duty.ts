/*
 * Estimates the import taxes on a consignment from its HS code and customs value. `computeDuty` is
 * the way in: it asks `tariffFor` for the rates, which come from the longest matching row of
 * `EAC_CET` or, failing that, from a rough band for the code's chapter. It then works out duty,
 * excise and VAT in that order, since each one enters the base of the next. The result carries
 * `matched` and `exact` along with the sums, so a caller can tell a listed rate from an estimate.
 */
import { toAmount } from '../../money.ts';
import type { Words } from '../../wording.ts';

/**
 * The goods' names come last as a rest element, so that destructuring a row with `...label` yields
 * a `Words` pair directly.
 */
type TariffRow = readonly [prefix: string, dutyRate: number, exciseRate: number, ...goods: Words];

/** The East African Community's Common External Tariff, for the goods that agents clear most. Rates are per cent. */
export const EAC_CET: readonly TariffRow[] = [
  ['1001', 35, 0, 'Wheat', 'Ngano'],
  ['1006', 75, 0, 'Rice', 'Mchele'],
  ['1511', 35, 0, 'Palm oil', 'Mafuta ya mawese'],
  ['1701', 100, 0, 'Sugar', 'Sukari'],
  ['2202', 35, 10, 'Soft drinks', 'Vinywaji baridi'],
  ['2523', 35, 0, 'Cement', 'Saruji'],
  ['30', 0, 0, 'Medicines', 'Dawa'],
  ['31', 0, 0, 'Fertilisers', 'Mbolea'],
  ['3304', 35, 10, 'Cosmetics', 'Vipodozi'],
  ['3901', 0, 0, 'Raw polyethylene', 'Malighafi ya plastiki'],
  ['4011', 25, 0, 'New tyres', 'Matairi mapya'],
  ['5208', 25, 0, 'Cotton fabric', 'Vitambaa vya pamba'],
  ['6309', 35, 0, 'Second-hand clothes', 'Mitumba'],
  ['6907', 35, 0, 'Ceramic tiles', 'Vigae'],
  ['7214', 35, 0, 'Steel bars', 'Nondo'],
  ['8418', 25, 0, 'Refrigerators and freezers', 'Majokofu'],
  ['8429', 0, 0, 'Earth-moving machines', 'Mitambo ya ujenzi'],
  ['8471', 0, 0, 'Computers', 'Kompyuta'],
  ['8517', 0, 0, 'Phones and network equipment', 'Simu na vifaa vya mtandao'],
  ['8528', 25, 0, 'Televisions', 'Televisheni'],
  ['8541', 0, 0, 'Solar panels', 'Paneli za sola'],
  ['8701', 0, 0, 'Tractors', 'Matrekta'],
  ['8703', 25, 10, 'Passenger cars', 'Magari ya abiria'],
  ['870321', 25, 0, 'Cars up to 1,000 cc', 'Magari hadi cc 1,000'],
  ['870322', 25, 5, 'Cars of 1,000 to 1,500 cc', 'Magari ya cc 1,000 hadi 1,500'],
  ['8704', 25, 0, 'Goods vehicles', 'Magari ya mizigo'],
  ['8708', 10, 0, 'Vehicle parts', 'Vipuri vya magari'],
  ['8711', 25, 0, 'Motorcycles', 'Pikipiki'],
  ['9403', 35, 20, 'Furniture', 'Samani'],
];

/**
 * Chapters are the first two digits of an HS code. These sets count only for codes without a row
 * in `EAC_CET`, and a chapter in both would be taken as finished goods, which are tested first.
 */
const FINISHED_GOODS = new Set(['61', '62', '63', '64', '94', '95', '96', '87', '85', '83']);
const INTERMEDIATE_GOODS = new Set(['39', '48', '70', '72', '73', '76', '40', '32']);
const STANDARD_VAT = 18;

interface Tariff {
  dutyRate: number;
  exciseRate: number;
  label: Words;
  matched: string;
  /** False for an estimate by chapter. */
  exact: boolean;
}

const NO_TARIFF: Tariff = { dutyRate: 0, exciseRate: 0, label: ['', ''], matched: '', exact: false };

/**
 * Gives no excise rate, so an estimate keeps the 0 of `NO_TARIFF`. Code 8702 has no row and falls
 * in chapter 87: 25% duty. Code 3926 falls in chapter 39: 10%.
 */
function chapterBand(chapter: string): Pick<Tariff, 'dutyRate' | 'label'> {
  if (FINISHED_GOODS.has(chapter)) {
    return { dutyRate: 25, label: [`Finished goods (chapter ${chapter})`, `Bidhaa kamili (sura ${chapter})`] };
  }
  if (INTERMEDIATE_GOODS.has(chapter)) {
    return { dutyRate: 10, label: [`Intermediate goods (chapter ${chapter})`, `Bidhaa za kati (sura ${chapter})`] };
  }
  return { dutyRate: 0, label: ['Raw material / capital good — verify', 'Malighafi / mtambo — thibitisha'] };
}

/**
 * Punctuation is dropped first, so `8703.21` and `870321` are the same code. Without a single
 * digit there is nothing to look up, and the answer is undefined rather than an estimate.
 */
function tariffFor(hsCode: string): Tariff | undefined {
  const digits = hsCode.replaceAll(/\D/g, '');
  if (!digits) return undefined;
  // The longest prefix wins, whatever the order of the table. 87032190 matches both `8703` and
  // `870321`; the second is more specific, so excise is 0% and not 10%.
  const [row] = EAC_CET.filter(([prefix]) => digits.startsWith(prefix)).toSorted(
    ([one], [other]) => other.length - one.length,
  );
  if (!row) return { ...NO_TARIFF, ...chapterBand(digits.slice(0, 2)), matched: digits.slice(0, 2) };
  const [matched, dutyRate, exciseRate, ...label] = row;
  return { dutyRate, exciseRate, label, matched, exact: true };
}

export interface VatSettings {
  vatRatePercent?: number;
  vatCalculationEnabled?: boolean;
}

/** A rate of 0 is taken for one that was never set: only the switch takes VAT away. */
export const vatRateOf = (settings: VatSettings) => toAmount(settings.vatRatePercent) || STANDARD_VAT;

/** Each tax is charged on those before it: 10,000,000 at 25% and 10% bears 2,500,000, 1,250,000 and VAT of 2,475,000. */
export function computeDuty(hsCode: string, value: number | null | undefined, settings: VatSettings) {
  // Without a usable code duty and excise are 0, but VAT is still worked out on the bare value.
  const tariff = tariffFor(hsCode) ?? NO_TARIFF;
  const cif = toAmount(value);
  const vatRate = vatRateOf(settings);
  // Each tax is rounded to a whole number before the next one uses it, so the total is exactly the
  // sum of the amounts shown. For 1,000,000 under 2202: duty 350,000, excise 135,000, VAT 267,300,
  // landed 1,752,300.
  const dutyAmount = Math.round((cif * tariff.dutyRate) / 100);
  const exciseAmount = Math.round(((cif + dutyAmount) * tariff.exciseRate) / 100);
  // Only an explicit false turns VAT off; a setting left undefined keeps it on. `vatRate` is still
  // returned when it is off, so read `vatAmount` to see what was charged.
  const taxable = settings.vatCalculationEnabled === false ? 0 : cif + dutyAmount + exciseAmount;
  const vatAmount = Math.round((taxable * vatRate) / 100);
  const totalTax = dutyAmount + exciseAmount + vatAmount;
  return { ...tariff, hsCode, cif, vatRate, dutyAmount, exciseAmount, vatAmount, totalTax, landed: cif + totalTax };
}
