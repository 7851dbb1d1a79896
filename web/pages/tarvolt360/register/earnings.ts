import { earnedBy } from '#contract/fleet/fleet-rules.ts';
import type { FleetRecord } from '#contract/fleet/record-types.ts';
import { standardTaxRate } from '#contract/inventory/charged-tax.ts';
import { lang } from '#core/language.ts';
import { tenant } from '#core/session/session-store.ts';

/** Of a company with a VRN, whose prices include its VAT; else 0. */
export const vatRate = () => standardTaxRate(tenant.value);

/** What the company earns by a record of this price. */
export const earned = (record: FleetRecord, price: number | undefined) => earnedBy(record, price, vatRate());

export const incomeLabel = () =>
  vatRate() > 0 ? lang('Income, VAT included', 'Mapato, pamoja na VAT') : lang('Income', 'Mapato');
