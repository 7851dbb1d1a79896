import { normalisePaymentSource } from '#contract/accounting/payment-source.ts';
import type { Transaction } from '#contract/payments/collection.ts';
import { GATEWAY_KEYS, GATEWAYS } from '#contract/payments/gateways.ts';
import { lang } from '#core/language.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

export const knownGateway = (provider: string | undefined) => GATEWAY_KEYS.find((key) => key === provider);

/** A gateway that only the server knows goes by its key. */
export function gatewayName(provider: string | undefined): string | undefined {
  const key = knownGateway(provider);
  return key ? GATEWAYS[key].name : provider;
}

export const methodOptions = () => [
  { value: 'mobile_money', label: lang('Mobile money', 'Pesa kwa simu') },
  { value: 'bank_transfer', label: lang('Bank transfer', 'Uhamisho wa benki') },
  { value: 'cash', label: lang('Cash', 'Taslimu') },
  { value: 'card', label: lang('Card', 'Kadi') },
  { value: 'cheque', label: lang('Cheque', 'Hundi') },
];

/** A payment that names a ledger account in place of a method goes by that account. */
export function methodLabel({ method, accountName }: Transaction): string {
  const source = normalisePaymentSource(method);
  return (
    methodOptions().find(({ value }) => value === source)?.label ?? (shownAccountName(accountName ?? '') || method)
  );
}

export const channelLabel = ({ gateway }: Transaction) => gatewayName(gateway) ?? lang('Manual', 'Kwa mkono');

export function statusLook(status = 'pending'): BadgeLook {
  if (status === 'completed') return { label: lang('Completed', 'Imekamilika'), tone: 'success' };
  if (status === 'pending') return { label: lang('Pending', 'Inasubiri'), tone: 'warning' };
  return status === 'failed' ? { label: lang('Failed', 'Imeshindwa'), tone: 'danger' } : { label: status };
}
