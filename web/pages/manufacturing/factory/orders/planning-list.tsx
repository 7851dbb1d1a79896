/*
 * Lists the open orders by due time, so that the work ahead can be read from top to bottom. The
 * upcoming resource is derived from the shared orders and feeds the table, and dueTime serves both
 * the sorting and the marking of late dates.
 */
import type { ProductionOrder } from '#contract/manufacturing/order.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { orders } from '../factory-data.ts';
import { newOrderAction, numberOfOrder, productOfOrder, statusOfOrder, useOrderRows } from './order-columns.ts';
import { isOpen } from './order-terms.ts';

/**
 * A missing or unreadable date becomes 0, because NaN would upset the sort. Such orders come
 * before the dated ones.
 */
const dueTime = ({ dueAt = '' }: ProductionOrder) => Date.parse(dueAt) || 0;

/**
 * Filtering and toSorted both make new arrays, so the shared list keeps its own order.
 */
const upcoming = joined([orders], () =>
  (orders.data ?? []).filter(isOpen).toSorted((one, other) => dueTime(one) - dueTime(other)),
);

function dueCell(order: ProductionOrder) {
  if (!dueTime(order)) return '—';
  const day = formatCalendarDate(order.dueAt);
  // Compared by the moment and not by the day: an order due earlier today is already marked.
  return dueTime(order) < Date.now() ? <Badge tone="danger">{day}</Badge> : day;
}

export function View() {
  // The source stands after the spread, so it wins over any that useOrderRows gives. The due cell
  // likewise replaces the one made by dateColumn.
  return (
    <Screen title={lang('Planning', 'Mipango')} mainAction={newOrderAction()}>
      <RecordList<ProductionOrder>
        {...useOrderRows()}
        id="tblPlanning"
        source={upcoming}
        empty={lang(
          'No active or upcoming orders. Create one to see it here.',
          'Hakuna oda inayoendelea au inayokuja. Tengeneza moja kuiona hapa.',
        )}
        columns={[
          numberOfOrder(),
          productOfOrder(),
          statusOfOrder(),
          textColumn(
            lang('Planned', 'Imepangwa'),
            (order) => `${formatQuantity(order.plannedQuantity)} ${order.unitLabel ?? ''}`,
            { align: 'end' },
          ),
          textColumn(
            lang('Line / Shift', 'Laini / Zamu'),
            (order) => `${order.lineLabel || '—'} / ${order.shiftLabel || '—'}`,
          ),
          { ...dateColumn<ProductionOrder>(lang('Due', 'Mwisho'), (order) => order.dueAt), cell: dueCell },
        ]}
      />
    </Screen>
  );
}
