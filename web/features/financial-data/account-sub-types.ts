/*
 * Names an account's sub-type in the page's language by finding the band that its code falls in.
 * Bands include both ends and do not overlap, so their order does not affect the result.
 */
import { lang } from '#core/language.ts';

/**
 * Gaps between bands come out as Other, as 2400 to 2499 do. Sales stands twice because Other
 * Income is cut out of its range: 4019 is Sales, 4020 is Other Income and 4100 is Sales again.
 */
const SUB_TYPES: [lowest: number, highest: number, english: string, swahili: string][] = [
  [1000, 1199, 'Cash & Bank', 'Fedha na Benki'],
  [1200, 1299, 'Receivables', 'Wadaiwa'],
  [1300, 1399, 'Inventory', 'Stoki'],
  [1400, 1499, 'Prepaid', 'Malipo ya Awali'],
  [1500, 1599, 'Fixed Assets', 'Mali za Kudumu'],
  [1600, 1699, 'Depreciation', 'Uchakavu'],
  [2000, 2099, 'Payables', 'Wadai'],
  [2100, 2199, 'Tax', 'Kodi'],
  [2200, 2299, 'Short-term Loans', 'Mikopo ya Muda Mfupi'],
  [2300, 2399, 'Customer Deposits', 'Amana za Wateja'],
  [2500, 2599, 'Long-term Loans', 'Mikopo ya Muda Mrefu'],
  [3000, 3099, 'Capital', 'Mtaji'],
  [3100, 3199, 'Retained Earnings', 'Faida Iliyobakizwa'],
  [4000, 4019, 'Sales', 'Mauzo'],
  [4020, 4099, 'Other Income', 'Mapato Mengine'],
  [4100, 4999, 'Sales', 'Mauzo'],
  [5000, 5999, 'Cost of Sales', 'Gharama za Mauzo'],
  [6000, 6099, 'Payroll', 'Mishahara'],
  [6100, 6199, 'Facilities', 'Majengo na Huduma'],
  [6200, 6299, 'Marketing', 'Masoko'],
  [6300, 6399, 'Professional', 'Huduma za Kitaalamu'],
  [6400, 6499, 'Insurance', 'Bima'],
  [6500, 6599, 'Depreciation', 'Uchakavu'],
  [6600, 6699, 'Financial', 'Gharama za Kifedha'],
  [6700, 6999, 'General', 'Gharama za Jumla'],
];

/** An account's sub-type follows from its code alone. */
export function getAccountSubType(accountCode: string | number): string {
  // Parsing stops at the first non-digit, so '1010-02' counts as 1010. Text without leading digits
  // gives NaN, which fails both comparisons and ends as Other.
  const code = Number.parseInt(String(accountCode), 10);
  const band = SUB_TYPES.find(([lowest, highest]) => code >= lowest && code <= highest);
  return band ? lang(band[2], band[3]) : lang('Other', 'Nyingine');
}
