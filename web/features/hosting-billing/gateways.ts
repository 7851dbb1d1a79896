/*
 * Loads the billing system's payment gateways as one shared resource and shapes them into options
 * for a select field. Without loaded data the options are an empty list, which callers must
 * expect.
 */
import { lang } from '#core/language.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';

export const BANK_TRANSFER = 'banktransfer';

/** The payment gateways of the connected billing system. */
export const gateways = createResource(() => companyData.rows('GET /whmcs-connector/gateways', 'gateways?'));

export const gatewayOptions = () =>
  (gateways.data ?? []).map(({ slug, displayName }) => ({ value: slug, label: displayName }));

export const gatewayLabel = () => lang('Payment gateway', 'Njia ya malipo');
