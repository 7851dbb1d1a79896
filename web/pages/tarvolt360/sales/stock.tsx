/*
 * Shows the vehicles held for sale: summary cards on top and the searchable register below. The
 * cards count units by status from the sales_vehicle list, and the register draws the same record
 * type in detail. The buyer is not taken from the unit itself but looked up through its current
 * agreement, which is why the register also names sales_agreement as a list it needs.
 */
import { salesVehicleTitle } from '#contract/fleet/sales/sales-rules.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { label, optionsOf } from '../register/display.ts';
import { newAction } from '../register/openers.ts';
import { Kpis } from '../register/panels.tsx';
import { findRecord, listOf } from '../register/records.ts';
import { RegisterList, statusColumn } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';

/**
 * The choices offered by the status filter. A status missing here can still appear on a row but
 * cannot be picked in the filter.
 */
const STATUSES = [
  'in_stock',
  'reserved',
  'sold_contract',
  'sold_cash',
  'settled',
  'transferred',
  'repossessed',
  'withdrawn',
];

/**
 * Reserved units are counted with those on contract, so they are in neither the in-stock count nor
 * the stock value. Sold, settled, transferred and withdrawn units have no card and are found
 * through the register's filter.
 */
export function View() {
  // Gives the units whose status is one of those named. While the list has no data the result is
  // undefined and not an empty list, so a card gets no value instead of a false 0. A unit without
  // a status is treated as '' and matches none of the cards.
  const having = (...statuses: string[]) =>
    listOf('sales_vehicle').data?.filter(({ status = '' }) => statuses.includes(status));
  // Kept in a variable because both the count and the cash value use it. An empty list still
  // passes the check before the sum, so only a list without data leaves the value out.
  const inStock = having('in_stock');
  return (
    <Screen
      title={lang('Sales stock', 'Stoki ya kuuza')}
      mainAction={newAction('salesVehicle', lang('Stock unit', 'Chombo cha kuuza'))}
    >
      <Kpis
        cards={[
          { label: lang('In stock', 'Vilivyopo'), value: inStock?.length },
          {
            label: lang('Stock value (cash)', 'Thamani ya stoki (taslimu)'),
            value: inStock && formatMoney(sumBy(inStock, (unit) => unit.cashPrice)),
            tone: 'success',
          },
          { label: lang('On contract', 'Kwenye mkataba'), value: having('sold_contract', 'reserved')?.length },
          { label: lang('Repossessed', 'Vilivyorejeshwa'), value: having('repossessed')?.length, tone: 'warning' },
        ]}
      />
      <RegisterList<'sales_vehicle'>
        type="sales_vehicle"
        needs={['sales_agreement']}
        search={lang('Search make, chassis, plate, stock no…', 'Tafuta mtengenezaji, chasisi, namba…')}
        searchText={(unit) => [unit.stockNumber, unit.chassisNumber, unit.engineNumber, unit.color]}
        filters={[statusFilter(optionsOf(STATUSES))]}
        columns={[
          textColumn(lang('Unit', 'Chombo'), salesVehicleTitle, { strong: true, detail: (unit) => unit.chassisNumber }),
          textColumn(WORDS.type(), (unit) => label(unit.category), { phone: 'hidden' }),
          textColumn(TRADE.buyer(), (unit) => findRecord('sales_agreement', unit.currentAgreementId)?.customerName),
          textColumn(lang('Logbook', 'Kadi'), (unit) => label(unit.logbookStatus), { phone: 'hidden' }),
          amountColumn(TRADE.cashPrice(), (unit) => unit.cashPrice ?? 0),
          amountColumn(TRADE.contractPrice(), (unit) => unit.contractPrice),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
