import type { TenantSettings } from '#contract/tenants/settings.ts';

/** Markup without any text prints nothing, so it tells no customer where to pay. */
export function hasPaymentDetails({ paymentDetails, invoicePaymentDetails }: TenantSettings): boolean {
  return [paymentDetails, invoicePaymentDetails].some(
    (html) => typeof html === 'string' && html.replaceAll(/<[^>]*>|&nbsp;|\s/g, '') !== '',
  );
}
