/*
 * Gives each report a one-line explanation in English and Swahili, shown on the tile that opens
 * it. The texts stand in a record keyed by `ReportKey`, so the type check refuses a report without
 * a description, and a description whose report is gone. Nothing is translated when the module
 * loads; the pair is kept whole until a tile asks for its words.
 */
import { lang } from '#core/language.ts';
import type { ReportKey, Words } from './catalogue.ts';

/** Apart from the catalogue, whose names every section of the page loads for the sidebar. */
const DESCRIPTIONS: Record<ReportKey, Words> = {
  pnl: ['What was earned and spent', 'Kilichopatikana na kutumika'],
  'pnl-detail': ['The documents behind each figure', 'Hati za kila takwimu'],
  'daily-pnl': ['Sales against expenses, day by day', 'Mauzo dhidi ya matumizi, kila siku'],
  bs: ['What is owned and owed', 'Mali na madeni'],
  cf: ['Where the money came from and went', 'Fedha zilikotoka na kwenda'],
  bpr: ['Margins, liquidity and debt', 'Faida, ukwasi na deni'],
  moe: ["How the owners' share changed", 'Mtaji wa wamiliki ulivyobadilika'],
  'sales-by-customer': ['Who buys the most', 'Nani hununua zaidi'],
  'sales-by-item': ['What sells the most', 'Nini huuzwa zaidi'],
  'sales-by-person': ['Who sells the most', 'Nani huuza zaidi'],
  'profit-by-item': ['What each item earns over its cost', 'Faida ya kila bidhaa juu ya gharama'],
  'ar-aging': ['Unpaid invoices by how late they are', 'Ankara zisizolipwa kwa uchelewaji'],
  'cust-balances': ['Invoiced, paid and still owed', 'Kilichodaiwa, kulipwa na kubaki'],
  'invoice-details': ['Every invoice of the period', 'Kila ankara ya kipindi'],
  'recv-payments': ['Money in from customers', 'Fedha kutoka kwa wateja'],
  'ap-aging': ['Unpaid bills by how late they are', 'Bili zisizolipwa kwa uchelewaji'],
  'vendor-balances': ['Billed, paid and still owed', 'Kilichodaiwa, kulipwa na kubaki'],
  'bill-details': ['Every bill of the period', 'Kila bili ya kipindi'],
  'payable-payments': ['Money out to suppliers', 'Fedha kwa wasambazaji'],
  expenses: ['Spending by category', 'Matumizi kwa aina'],
  'vat-summary': ['Charged less claimed, by month', 'Iliyotozwa na kudaiwa, kwa mwezi'],
  'tax-withheld': ['Held back from payments', 'Iliyozuiwa kwenye malipo'],
  tb: ['Debits and credits of each account', 'Debiti na krediti za kila akaunti'],
  'general-ledger': ['Every posting, account by account', 'Kila ingizo, kwa akaunti'],
  journal: ['Every entry with its lines', 'Kila ingizo na mistari yake'],
  'bank-book': ['Money in and out of each account', 'Fedha zilizoingia na kutoka'],
};

/**
 * Spreads the pair into `lang`, so the order within a pair matters, English first and Swahili
 * second: `pnl` gives 'What was earned and spent' or 'Kilichopatikana na kutumika'. Call it while
 * drawing, since a string kept from an earlier call would stay in the language of that moment.
 */
export const describeReport = (key: ReportKey): string => lang(...DESCRIPTIONS[key]);
