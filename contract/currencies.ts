/*
 * Lists the currencies with their names and symbols, types the request for exchange rates, and
 * works out what a change of rate did to a document in foreign currency. `fxSettlement` compares
 * the rate of each payment with the document's own, adds up the differences in shillings, and lets
 * the direction of the money decide whether the sum is a cost or a saving. It reads nothing but
 * its arguments, so the rates must already be on the document and its payments.
 */
import { BASE_CURRENCY, currencyCode, toAmount } from './money.ts';

/** The shilling, and the currencies for which the Bank of Tanzania publishes a rate. */
export const CURRENCIES = [
  ['TZS', 'Tanzanian Shilling', 'Shilingi ya Tanzania', 'TSh'],
  ['USD', 'US Dollar', 'Dola ya Marekani', '$'],
  ['EUR', 'Euro', 'Yuro', '€'],
  ['GBP', 'British Pound', 'Pauni ya Uingereza', '£'],
  ['KES', 'Kenyan Shilling', 'Shilingi ya Kenya', 'KSh'],
  ['UGX', 'Ugandan Shilling', 'Shilingi ya Uganda', 'USh'],
  ['RWF', 'Rwandan Franc', 'Faranga ya Rwanda', 'FRw'],
  ['BIF', 'Burundian Franc', 'Faranga ya Burundi', 'FBu'],
  ['ZAR', 'South African Rand', 'Randi ya Afrika Kusini', 'R'],
  ['CNY', 'Chinese Yuan', 'Yuan ya China', '¥'],
  ['AED', 'UAE Dirham', 'Dirham ya Falme za Kiarabu', 'Dh'],
  ['INR', 'Indian Rupee', 'Rupia ya India', '₹'],
  ['JPY', 'Japanese Yen', 'Yeni ya Japani', '¥'],
  ['AUD', 'Australian Dollar', 'Dola ya Australia', 'A$'],
  ['BWP', 'Botswana Pula', 'Pula ya Botswana', 'P'],
  ['CAD', 'Canadian Dollar', 'Dola ya Kanada', 'C$'],
  ['CHF', 'Swiss Franc', 'Faranga ya Uswisi', 'Fr'],
  ['DKK', 'Danish Krone', 'Krone ya Denmark', 'kr'],
  ['HKD', 'Hong Kong Dollar', 'Dola ya Hong Kong', 'HK$'],
  ['IDR', 'Indonesian Rupiah', 'Rupia ya Indonesia', 'Rp'],
  ['KRW', 'South Korean Won', 'Won ya Korea Kusini', '₩'],
  ['KWD', 'Kuwaiti Dinar', 'Dinari ya Kuwait', 'KD'],
  ['MWK', 'Malawian Kwacha', 'Kwacha ya Malawi', 'MK'],
  ['MYR', 'Malaysian Ringgit', 'Ringgit ya Malaysia', 'RM'],
  ['MZN', 'Mozambican Metical', 'Metikali ya Msumbiji', 'MT'],
  ['NAD', 'Namibian Dollar', 'Dola ya Namibia', 'N$'],
  ['NGN', 'Nigerian Naira', 'Naira ya Nigeria', '₦'],
  ['NOK', 'Norwegian Krone', 'Krone ya Norwe', 'kr'],
  ['NZD', 'New Zealand Dollar', 'Dola ya New Zealand', 'NZ$'],
  ['OMR', 'Omani Rial', 'Riali ya Oman', 'RO'],
  ['PKR', 'Pakistani Rupee', 'Rupia ya Pakistani', 'Rs'],
  ['QAR', 'Qatari Riyal', 'Riali ya Qatar', 'QR'],
  ['SAR', 'Saudi Riyal', 'Riali ya Saudia', 'SR'],
  ['SEK', 'Swedish Krona', 'Krona ya Uswidi', 'kr'],
  ['SGD', 'Singapore Dollar', 'Dola ya Singapore', 'S$'],
  ['TRY', 'Turkish Lira', 'Lira ya Uturuki', '₺'],
  ['ZMW', 'Zambian Kwacha', 'Kwacha ya Zambia', 'ZK'],
].map(([code = '', english = '', swahili = '', symbol = '']) => ({ code, english, swahili, symbol }));

/** The central bank's rates, in shillings for one unit. */
export interface RatesReply {
  /**
   * A currency may be missing altogether or be there without a `mean`, so check for both.
   */
  rates?: Record<string, { mean?: number; rateDate?: string } | undefined>;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /** Of today, or of the day `on`. */
    'GET /accounting/exchange-rates/current': { query: { on?: string }; reply: RatesReply };
  }
}

/**
 * The sum may stand under either name; `amount` wins when both are set.
 */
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

/**
 * `amountTzs` is a whole number above zero. The direction is told by `kind` alone, so don't look
 * for a minus sign.
 */
export interface Settlement {
  kind: 'cost' | 'saving';
  amountTzs: number;
  label: string;
}

/**
 * Rates closer than this count as equal, which keeps floating-point noise out of the sum.
 */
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
  // Read before the check for a missing document, hence the `?.`; the line below then rules that
  // case out for the rest of the method.
  const documentRate = toAmount(document?.exchangeRate);
  if (!document || currencyCode(document.currencyCode) === BASE_CURRENCY || documentRate <= 0) return null;

  // Settlements replace the payments and are never added to them, so money listed in both is
  // counted once. An empty list counts as none.
  const recorded = document.exchangeSettlements?.length ? document.exchangeSettlements : (document.payments ?? []);
  let delta = 0;
  // The pending payment joins a new array, so the document's own list stays as it was.
  for (const payment of pending ? [...recorded, pending] : recorded) {
    const amount = toAmount(payment.amount ?? payment.paidAmount);
    const rate = toAmount(payment.exchangeRate);
    // A payment without a usable sum or rate is skipped; a rate of 0 would otherwise count as a
    // loss of the whole document rate. Differences keep their sign and can cancel out: 100 at
    // 2,600 and 100 at 2,400 against 2,500 give 0.
    if (amount > 0 && rate > 0 && Math.abs(rate - documentRate) > SAME_RATE) delta += amount * (rate - documentRate);
  }
  // Anything smaller would round to a line of 0 shillings.
  if (Math.abs(delta) < 0.5) return null;

  // A dearer currency costs more when paying out and brings in more when receiving, so the same
  // sign means opposite things on the two sides. A delta of −1,000 is a cost for `in` and a saving
  // for `out`.
  const isCost = side === 'out' ? delta > 0 : delta < 0;
  return {
    kind: isCost ? 'cost' : 'saving',
    amountTzs: Math.round(Math.abs(delta)),
    label: isCost ? 'Exchange rate cost' : 'Exchange rate saving',
  };
}
