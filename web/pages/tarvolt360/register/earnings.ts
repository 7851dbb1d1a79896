import { withoutVat } from '#contract/fleet/fleet-rules.ts';
import { standardTaxRate } from '#contract/inventory/charged-tax.ts';
import { lang } from '#core/language.ts';
import { tenant } from '#core/session/session-store.ts';

/** Of a company with a VRN, whose prices include its VAT; else 0. */
export const vatRate = () => standardTaxRate(tenant.value);

/** What the company earns of a price. */
export const earned = (price: number | undefined) => withoutVat(price, vatRate());

export const incomeLabel = () =>
  vatRate() > 0 ? lang('Income, VAT included', 'Mapato, pamoja na VAT') : lang('Income', 'Mapato');
