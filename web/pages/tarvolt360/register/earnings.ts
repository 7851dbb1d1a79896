import { earnedBy, namesCustomer, tripIncome } from '#contract/fleet/fleet-rules.ts';
import type { FieldsOf, FleetRecord, RecordOf } from '#contract/fleet/record-types.ts';
import { standardTaxRate } from '#contract/inventory/charged-tax.ts';
import { lang } from '#core/language.ts';
import { tenant } from '#core/session/session-store.ts';

/** Of a company with a VRN, whose prices include its VAT; else 0. */
export const vatRate = () => standardTaxRate(tenant.value);

/** What the company earns by a record of this price. */
export const earned = (record: FleetRecord, price: number | undefined) => earnedBy(record, price, vatRate());

export const tripEarned = (trip: RecordOf<'trip'>) => tripIncome(trip, vatRate());

export const incomeLabel = (trip: FieldsOf<'trip'>) =>
  vatRate() > 0 && namesCustomer(trip)
    ? lang('Income, VAT included', 'Mapato, pamoja na VAT')
    : lang('Income', 'Mapato');
