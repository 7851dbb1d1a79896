/*
 * Puts the English texts of lenders' reports into Swahili, in two ways. Fixed texts such as
 * headings and labels are looked up whole in a map, which also takes in the payment methods and
 * the report titles from their own modules. Notes that contain figures or dates are matched
 * against sentence patterns, and their variable parts are carried over. Both functions give
 * undefined for a text they do not know, so the caller decides what to show instead.
 */
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { REPORT_TITLES } from './generated-report.ts';

/** Lenders' reports are written in English. These are all their texts but names, days and plain figures. */
const SWAHILI = new Map(
  Object.entries({
    ...Object.fromEntries<string>([...Object.values(PAID_BY), ...Object.values(REPORT_TITLES)]),

    Chart: 'Chati',
    Table: 'Jedwali',
    Ageing: 'Umri wa madeni',
    'Borrowers by region': 'Wakopaji kwa mkoa',
    'By age': 'Kwa umri',
    'By gender': 'Kwa jinsia',
    'By method': 'Kwa njia',
    'By product': 'Kwa bidhaa',
    'By region': 'Kwa mkoa',
    'Collections over time': 'Makusanyo kwa muda',
    'Disbursed and collected': 'Iliyotolewa na iliyokusanywa',
    'Disbursements over time': 'Utoaji kwa muda',
    'Income and expenses': 'Mapato na matumizi',
    Institution: 'Taasisi',
    'Loans by days late': 'Mikopo kwa siku za kuchelewa',
    'Loans by class': 'Mikopo kwa daraja',
    'Loans disbursed': 'Mikopo iliyotolewa',
    'Loans in arrears': 'Mikopo iliyochelewa',
    'Month ends': 'Mwisho wa kila mwezi',
    Performance: 'Utendaji',
    Portfolio: 'Portfolio',
    'Portfolio at risk': 'Portfolio iliyo hatarini',
    'Portfolio by age': 'Portfolio kwa umri wa deni',

    'Active loans': 'Mikopo hai',
    Age: 'Umri',
    Amount: 'Kiasi',
    Arrears: 'Malimbikizo',
    Borrowers: 'Wakopaji',
    Bucket: 'Kundi',
    Class: 'Daraja',
    Client: 'Mteja',
    Collected: 'Iliyokusanywa',
    Date: 'Tarehe',
    'Days late': 'Siku za kuchelewa',
    Disbursed: 'Iliyotolewa',
    'Fees and penalties': 'Ada na faini',
    Interest: 'Riba',
    Item: 'Kipengele',
    Loan: 'Mkopo',
    Loans: 'Mikopo',
    Method: 'Njia',
    Officer: 'Afisa',
    Outstanding: 'Deni',
    Payments: 'Malipo',
    Period: 'Kipindi',
    Principal: 'Mtaji',
    Product: 'Bidhaa',
    Provision: 'Tengo',
    Rate: 'Kiwango',
    Region: 'Mkoa',
    Share: 'Sehemu',
    Value: 'Thamani',

    Current: 'Kwa wakati',
    '1-30 days': 'Siku 1-30',
    '31-90 days': 'Siku 31-90',
    '91-180 days': 'Siku 91-180',
    '181-360 days': 'Siku 181-360',
    '360+ days': 'Zaidi ya siku 360',
    'Especially mentioned': 'Ya kuangaliwa',
    Substandard: 'Chini ya kiwango',
    Doubtful: 'Yenye shaka',
    Loss: 'Hasara',
    Women: 'Wanawake',
    Men: 'Wanaume',
    'Not recorded': 'Haijarekodiwa',
    Unassigned: 'Hajapangiwa',

    Name: 'Jina',
    'Licence number': 'Namba ya leseni',
    Address: 'Anwani',
    'Head office': 'Makao makuu',
    Branches: 'Matawi',
    Staff: 'Wafanyakazi',
    'Loan officers': 'Maafisa mikopo',
    'Opening portfolio': 'Portfolio ya mwanzo',
    'Principal repaid': 'Mtaji uliorejeshwa',
    'Written off': 'Iliyofutwa',
    'Closing portfolio': 'Portfolio ya mwisho',
    Fees: 'Ada',
    Penalties: 'Faini',
    'Recoveries of loans written off': 'Makusanyo ya mikopo iliyofutwa',
    'Total income': 'Jumla ya mapato',
    'Personnel costs': 'Gharama za wafanyakazi',
    'Other operating expenses': 'Gharama nyingine za uendeshaji',
    'Loan loss provision expense': 'Gharama ya tengo la mikopo',
    'Net income': 'Faida halisi',
  }),
);

/**
 * The match is exact, including capitals and spaces: "Active loans" is found, "active loans" is
 * not. Changing the wording of a heading where a report is built therefore loses its translation
 * without an error, unless the key changes too. Where a key of the list equals an imported text,
 * the list wins, because it is spread in after the imports.
 */
export const reportTextInSwahili = (text: string) => SWAHILI.get(text);

/**
 * Each pattern is anchored at both ends, so it has to cover the whole note; otherwise a
 * half-translated sentence could come out. `$1` to `$3` stand for the groups in the order of the
 * English sentence, and a changed group means checking the Swahili beside it. Amounts and counts
 * are often caught by `(.+)`, which accepts currency signs and separators, while dates must look
 * like 2026-03-31. The tuple type is needed as well: `noteInSwahili` spreads a pair into two
 * arguments.
 */
const NOTES: [english: RegExp, swahili: string][] = [
  [
    /^Portfolio quality remains within the healthy PAR30 target\.$/,
    'Ubora wa portfolio uko ndani ya lengo zuri la PAR30.',
  ],
  [
    /^Portfolio quality remains outside the healthy PAR30 target\.$/,
    'Ubora wa portfolio uko nje ya lengo zuri la PAR30.',
  ],
  [/^([\d.]+)% of the portfolio is current as of (\d{4}-\d\d-\d\d)\.$/, '$1% ya portfolio ni hai kufikia $2.'],
  [
    /^Collections in the selected period totaled (.+) across (.+) confirmed transactions\.$/,
    'Makusanyo katika kipindi kilichochaguliwa yalifikia $1 kupitia miamala $2 iliyothibitishwa.',
  ],
  [
    /^Average ticket size over the selected period was (.+)\.$/,
    'Wastani wa tiketi katika kipindi kilichochaguliwa ulikuwa $1.',
  ],
  [
    /^(\d+) officers are included in this performance cut for (\d{4}-\d\d-\d\d) to (\d{4}-\d\d-\d\d)\.$/,
    'Maafisa $1 wamejumuishwa katika tathmini hii ya utendaji ya kipindi cha $2 hadi $3.',
  ],
  [
    /^The portfolio is diversified across (\d+) active product lines\.$/,
    'Portfolio imegawanyika katika mistari $1 ya bidhaa hai.',
  ],
  [
    /^(.+) of active borrowers are women in the selected period\.$/,
    '$1 ya wakopaji hai ni wanawake katika kipindi kilichochaguliwa.',
  ],
  [/^Latest month-end PAR30 is (.+)\.$/, 'PAR30 ya mwisho wa mwezi ni $1.'],
];

/** Undefined for a note of an unknown form. */
export function noteInSwahili(note: string): string | undefined {
  // The first pattern that fits wins, so a broader one that is added above a narrower one would
  // hide it.
  const form = NOTES.find(([english]) => english.test(note));
  // The pair becomes the pattern and the replacement of `replace`. "92.5% of the portfolio is
  // current as of 2026-03-31." fits the third form, with 92.5 as `$1` and the date as `$2`, and
  // gives "92.5% ya portfolio ni hai kufikia 2026-03-31." What a group caught is copied as it
  // stands, so any English words within it stay English. Without a matching form, `form` is
  // undefined and is itself the result.
  return form && note.replace(...form);
}
