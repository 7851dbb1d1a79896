import { PAID_BY } from '#contract/payments/payment-methods.ts';

/** Who has the money now: a guest, an admin, or a committee leader who is neither. */
export interface Holder {
  collectorGuestId?: string;
  collectorUserId?: string;
  collectorName?: string;
}

export interface PaymentInput extends Holder {
  guestId: string;
  amountTzs: number;
  method: string;
  paidAt?: string;
  notes?: string;
}

export interface Payment extends PaymentInput {
  id: string;
  createdAt?: string;
  recordedByUserId?: string;
  recordedByName?: string;
}

/** In English and in Swahili. */
export const PAYMENT_METHODS = {
  mpesa: ['M-Pesa', 'M-Pesa'],
  tigopesa: ['Mixx by Yas', 'Mixx by Yas'],
  airtel: ['Airtel Money', 'Airtel Money'],
  halopesa: ['HaloPesa', 'HaloPesa'],
  azampesa: ['Azam Pesa', 'Azam Pesa'],
  cash: PAID_BY.cash,
  bank: PAID_BY.bank,
  other: ['Other', 'Nyingine'],
} as const;

const LABELS = new Map<string, readonly [string, string]>([
  ...Object.entries(PAYMENT_METHODS),
  ['airtelmoney', PAYMENT_METHODS.airtel],
  ['mixxbyyas', PAYMENT_METHODS.tigopesa],
  ['banktransfer', PAYMENT_METHODS.bank],
]);

const namesOf = (method = '') => LABELS.get(method.toLowerCase().replace(/[\s_-]/g, ''));

/** The listed key of a method that was stored in another spelling, such as "Airtel_Money". */
export function methodKey(method: string | undefined): string {
  const names = namesOf(method);
  return Object.entries(PAYMENT_METHODS).find(([, listed]) => listed === names)?.[0] ?? method ?? '';
}

export function methodName(method: string | undefined, locale: 'en' | 'sw'): string {
  const [english, swahili] = namesOf(method) ?? PAYMENT_METHODS.other;
  return locale === 'en' ? english : swahili;
}
