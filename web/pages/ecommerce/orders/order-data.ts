/*
 * Holds the shared list of orders, with the words and columns that display it. A read fetches the
 * raw orders, turns them into rows and, where needed, fills in customer names from the customers
 * resource. The dashboard, the order list and the edit dialog all work from this one `orders`
 * resource.
 */
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, type Column, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { customers } from '../customers/customer-data.ts';
import { storeData } from '../store-data.ts';
import { type OrderRow, toOrderRow } from './order-row.ts';

/**
 * The keys are lower case, so a status has to be lowered before it is looked up, as the status
 * column does.
 */
export const orderStatuses = vocabulary({
  pending: ['Pending', 'Inasubiri', 'warning'],
  processing: ['Processing', 'Inaandaliwa', 'info'],
  shipped: ['Shipped', 'Imesafirishwa', 'info'],
  delivered: ['Delivered', 'Imefikishwa', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'danger'],
});

const paymentStatuses = vocabulary({
  pending: ['Pending', 'Inasubiri'],
  partially_paid: ['Part paid', 'Imelipwa sehemu'],
  paid: ['Paid', 'Imelipwa'],
  credited: ['Credited', 'Imerejeshwa'],
  voided: ['Voided', 'Imebatilishwa'],
});

/**
 * A dash counts as unnamed too. Without a customer id there is nothing to look up, so such a row
 * is left alone.
 */
const lacksName = ({ customerId, customerName }: OrderRow) => customerId !== '' && ['', '—'].includes(customerName);

/** The customers are read only when an order leaves its customer unnamed. */
async function readOrders() {
  const listed = await storeData.rows('GET /ecommerce/orders', 'orders?');
  const result = mapResult(listed, (rows) => rows.map(toOrderRow));
  // A failed read is passed on as it is, and a list with every name present skips the second
  // request.
  if (!result.ok || !result.data.some(lacksName)) return result;
  const known = await customers.load();
  // If the customers fail to load, the map is empty and the orders still appear, with blank names.
  // A missing name should not hide the orders.
  const names = new Map(known.ok ? known.data.map(({ id, name }) => [id, name]) : []);
  return succeed(
    result.data.map((row) => (lacksName(row) ? { ...row, customerName: names.get(row.customerId) ?? '' } : row)),
  );
}

export const orders = follow(createResource(readOrders), '/ecommerce/orders');

export const noOrders = () => lang('No orders yet.', 'Bado hakuna oda.');

/**
 * An item count of 0 is passed as undefined, so it is treated as absent and not as a number.
 */
export function orderColumns(): Column<OrderRow>[] {
  return [
    textColumn(lang('Order', 'Oda'), (order) => order.orderNumber, { strong: true, nowrap: true }),
    textColumn(WORDS.customer(), (order) => order.customerName, { phone: 'double' }),
    numberColumn(lang('Items', 'Bidhaa'), (order) => order.itemCount || undefined),
    amountColumn(WORDS.total(), (order) => order.total),
    textColumn(lang('Payment', 'Malipo'), (order) => paymentStatuses.label(order.paymentStatus), {
      tone: (order) => order.paymentStatus === 'paid' && 'success',
    }),
    badgeColumn(WORDS.status(), (order) => orderStatuses.look(order.status.toLowerCase())),
    dateColumn(WORDS.date(), (order) => order.createdAt),
  ];
}
