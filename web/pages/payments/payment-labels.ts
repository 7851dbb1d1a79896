/*
 * Gives the words and tones under which payments appear: names of gateways, methods and channels,
 * and the look of a status. Where a value is not known here, the raw value is shown in most cases,
 * so a new one from the server still appears.
 */
import { normalisePaymentSource } from '#contract/accounting/payment-source.ts';
import type { Transaction } from '#contract/payments/collection.ts';
import { GATEWAY_KEYS, GATEWAYS } from '#contract/payments/gateways.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Also narrows a plain string to a gateway key. Anything else gives undefined.
 */
export const knownGateway = (provider: string | undefined) => GATEWAY_KEYS.find((key) => key === provider);

/** A gateway that only the server knows goes by its key. */
export function gatewayName(provider: string | undefined): string | undefined {
  // A missing provider stays undefined, on which channelLabel relies to say "Manual".
  const key = knownGateway(provider);
  return key ? GATEWAYS[key].name : provider;
}

/**
 * The keys must be those that normalisePaymentSource returns, or methodLabel won't find them.
 */
const methods = vocabulary({
  mobile_money: PAID_BY.mobileMoney,
  bank_transfer: PAID_BY.bankTransfer,
  cash: PAID_BY.cash,
  card: PAID_BY.card,
  cheque: PAID_BY.cheque,
});
export const methodOptions = methods.options;

/** A payment that names a ledger account in place of a method goes by that account. */
export function methodLabel({ method, accountName }: Transaction): string {
  // The known method comes first, then the account's name, and last the method as it was recorded.
  const source = normalisePaymentSource(method);
  return (
    methodOptions().find(({ value }) => value === source)?.label ?? (shownAccountName(accountName ?? '') || method)
  );
}

export const channelLabel = ({ gateway }: Transaction) => gatewayName(gateway) ?? lang('Manual', 'Kwa mkono');

/**
 * A missing status counts as pending. An unknown one, say "expired", becomes its own label without
 * a tone.
 */
export function statusLook(status = 'pending'): BadgeLook {
  if (status === 'completed') return { label: lang('Completed', 'Imekamilika'), tone: 'success' };
  if (status === 'pending') return { label: lang('Pending', 'Inasubiri'), tone: 'warning' };
  return status === 'failed' ? { label: lang('Failed', 'Imeshindwa'), tone: 'danger' } : { label: status };
}
