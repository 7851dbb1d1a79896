/*
 * Shows the production orders in a correctable table, with one next step offered on a row. The
 * rows come from useOrderRows and the step from stepsOf, while the words and filter values come
 * from order-terms.ts, so the table and the forms agree on what counts as open.
 */
import type { ProductionOrder } from '#contract/manufacturing/order.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { CorrectableList } from '../../corrections/correctable-list.tsx';
import { orders } from '../factory-data.ts';
import { closingOf, closings } from './closing.ts';
import { newOrderAction, productOfOrder, statusOfOrder, useOrderRows } from './order-columns.ts';
import { stepsOf } from './order-steps.ts';
import { isOpen, orderStatuses, quantityText, statusOf } from './order-terms.ts';

export const load = () => orders.load();

export function View() {
  // A closed order is corrected through its closing and not as an order, so the closings are kept
  // fresh beside the orders.
  useFresh(closings, 30_000);
  // Only the first of stepsOf is shown, so its order decides the button. The filter reads
  // statusOf, which puts an order with an unknown status under Planned.
  return (
    <Screen title={lang('Production orders', 'Oda za uzalishaji')} mainAction={newOrderAction()}>
      <CorrectableList<ProductionOrder>
        {...useOrderRows()}
        id="tblOrders"
        rowActions={(order) => stepsOf(order).slice(0, 1)}
        target={(order) => (isOpen(order) ? order : closingOf(order))}
        filters={[{ ...statusFilter<ProductionOrder>(orderStatuses.options()), value: statusOf }]}
        searchText={(order) => [order.orderNumber, order.productName]}
        empty={lang(
          'No production orders yet. Create one to get started.',
          'Bado hakuna oda za uzalishaji. Tengeneza moja kuanza.',
        )}
        columns={[
          { ...productOfOrder(), strong: true, detail: (order) => order.orderNumber },
          textColumn(WORDS.quantity(), quantityText, { align: 'end', nowrap: true }),
          statusOfOrder(),
          dateColumn(lang('Due', 'Mwisho'), (order) => order.dueAt),
          dateColumn(lang('Created', 'Imeundwa'), (order) => order.createdAt),
        ]}
      />
    </Screen>
  );
}
