import { BASE_CURRENCY, currencyCode, toAmount } from './money.ts';

/** The shilling, and the currencies for which the Bank of Tanzania publishes a rate. */
export const CURRENCIES = [
  ['TZS', 'Tanzanian Shilling', 'TSh'],
  ['USD', 'US Dollar', '$'],
  ['EUR', 'Euro', '€'],
  ['GBP', 'British Pound', '£'],
  ['KES', 'Kenyan Shilling', 'KSh'],
  ['UGX', 'Ugandan Shilling', 'USh'],
  ['RWF', 'Rwandan Franc', 'FRw'],
  ['BIF', 'Burundian Franc', 'FBu'],
  ['ZAR', 'South African Rand', 'R'],
  ['CNY', 'Chinese Yuan', '¥'],
  ['AED', 'UAE Dirham', 'Dh'],
  ['INR', 'Indian Rupee', '₹'],
  ['JPY', 'Japanese Yen', '¥'],
  ['AUD', 'Australian Dollar', 'A$'],
  ['BWP', 'Botswana Pula', 'P'],
  ['CAD', 'Canadian Dollar', 'C$'],
  ['CHF', 'Swiss Franc', 'Fr'],
  ['DKK', 'Danish Krone', 'kr'],
  ['HKD', 'Hong Kong Dollar', 'HK$'],
  ['IDR', 'Indonesian Rupiah', 'Rp'],
  ['KRW', 'South Korean Won', '₩'],
  ['KWD', 'Kuwaiti Dinar', 'KD'],
  ['MWK', 'Malawian Kwacha', 'MK'],
  ['MYR', 'Malaysian Ringgit', 'RM'],
  ['MZN', 'Mozambican Metical', 'MT'],
  ['NAD', 'Namibian Dollar', 'N$'],
  ['NGN', 'Nigerian Naira', '₦'],
  ['NOK', 'Norwegian Krone', 'kr'],
  ['NZD', 'New Zealand Dollar', 'NZ$'],
  ['OMR', 'Omani Rial', 'RO'],
  ['PKR', 'Pakistani Rupee', 'Rs'],
  ['QAR', 'Qatari Riyal', 'QR'],
  ['SAR', 'Saudi Riyal', 'SR'],
  ['SEK', 'Swedish Krona', 'kr'],
  ['SGD', 'Singapore Dollar', 'S$'],
  ['TRY', 'Turkish Lira', '₺'],
  ['ZMW', 'Zambian Kwacha', 'ZK'],
].map(([code = '', name = '', symbol = '']) => ({ code, name, symbol, label: `${code} — ${name}` }));

/** The central bank's rates, in shillings for one unit. */
export interface RatesReply {
  rates?: Record<string, { mean?: number; rateDate?: string } | undefined>;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /** Of today, or of the day `on`. */
    'GET /accounting/exchange-rates/current': { query: { on?: string }; reply: RatesReply };
  }
}

interface ForeignPayment {
  amount?: number | null;
  paidAmount?: number | null;
  exchangeRate?: number | null;
}

export interface SettledDocument {
  currencyCode?: string | null;
  exchangeRate?: number | null;
  exchangeSettlements?: readonly ForeignPayment[];
  payments?: readonly ForeignPayment[];
}

export interface Settlement {
  kind: 'cost' | 'saving';
  amountTzs: number;
  label: string;
}

const SAME_RATE = 0.000_000_1;

/**
 * What paying at other rates than the document's own has cost or saved. An invoice at 2,500 of which
 * 100 dollars came in at 2,600 is a saving of 10,000; paid out, the same would be a cost.
 */
export function fxSettlement(
  document: SettledDocument | null | undefined,
  side: 'in' | 'out',
  pending?: ForeignPayment,
): Settlement | null {
  const documentRate = toAmount(document?.exchangeRate);
  if (!document || currencyCode(document.currencyCode) === BASE_CURRENCY || documentRate <= 0) return null;

  const recorded = document.exchangeSettlements?.length ? document.exchangeSettlements : (document.payments ?? []);
  let delta = 0;
  for (const payment of pending ? [...recorded, pending] : recorded) {
    const amount = toAmount(payment.amount ?? payment.paidAmount);
    const rate = toAmount(payment.exchangeRate);
    if (amount > 0 && rate > 0 && Math.abs(rate - documentRate) > SAME_RATE) delta += amount * (rate - documentRate);
  }
  if (Math.abs(delta) < 0.5) return null;

  const isCost = side === 'out' ? delta > 0 : delta < 0;
  return {
    kind: isCost ? 'cost' : 'saving',
    amountTzs: Math.round(Math.abs(delta)),
    label: isCost ? 'Exchange rate cost' : 'Exchange rate saving',
  };
}
