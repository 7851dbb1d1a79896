/*
 * Opens the dialog that shows an order's customer and goods and lets the member change its status.
 * Only the status is editable: it is lowered when the form opens, checked against the contract's
 * list on submit, and sent if it is on that list. After saving, a message tells the member whether
 * money still has to be refunded.
 */
import { ORDER_STATUSES } from '#contract/ecommerce/records.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { customers } from '../customers/customer-data.ts';
import { storeData } from '../store-data.ts';
import { orders, orderStatuses } from './order-data.ts';
import type { OrderRow } from './order-row.ts';

/**
 * Narrows plain text to a status of the contract, or gives undefined. Submitting, the options and
 * the saved message all rely on this one test.
 */
const offeredStatus = (status: string) => ORDER_STATUSES.find((offered) => offered === status);

/**
 * While the customers load, or if that failed, the phone row shows that state as its text, so a
 * missing number is not mistaken for a customer without a phone.
 */
function phoneOf({ customerId }: OrderRow): string {
  const known = customers.state.value;
  if (known.status === 'loading') return WORDS.loading();
  if (known.status === 'failed') return failureText(known.failure);
  return formatPhone(known.data.find(({ id }) => id === customerId)?.phone);
}

/** Whom the goods are for, what to pack and how it leaves. */
function OrderFacts({ order }: { order: OrderRow }) {
  return (
    <>
      <Facts
        facts={[
          { label: WORDS.customer(), value: order.customerName },
          { label: WORDS.phone(), value: phoneOf(order) },
          order.services.length > 0 && {
            label: lang('Services', 'Huduma'),
            value: order.services.join(', '),
            wide: true,
          },
        ]}
      />
      <Facts layout="rows" facts={order.goods.map(({ name, quantity }) => ({ label: name || '—', value: quantity }))} />
    </>
  );
}

function tellSaved(status: string, paid: number): void {
  const updated = lang('Order updated', 'Oda imesasishwa');
  // The refund warning is for a cancelled order that had money paid; every other change gets the
  // short message.
  if (status !== 'cancelled' || paid <= 0) return toast(updated);
  const amount = formatMoney(paid);
  const rest = lang(
    `${amount} that was paid for it has not gone back. Refund the money and take back the goods in Accounting.`,
    `${amount} zilizolipwa bado hazijarudishwa. Rudisha pesa na upokee bidhaa tena kwenye Uhasibu.`,
  );
  return toast(`${updated}. ${rest}`, 'warning');
}

/**
 * Used for the initial values and for the edited record, so both hold the same form. 'Shipped'
 * becomes 'shipped' and matches its option.
 */
const statusOf = ({ status }: OrderRow) => ({ status: status.toLowerCase() });

/** A status that the page does not set is shown, and stays unless another is chosen. */
export function editOrder(order: OrderRow) {
  const { status: current } = statusOf(order);
  // A status outside the contract is added as the first option under its original spelling;
  // otherwise the select would have no entry for the current value.
  const options = [
    ...(offeredStatus(current) ? [] : [{ value: current, label: order.status }]),
    ...orderStatuses.options(),
  ];
  return openFormDialog({
    title: lang('Edit Order', 'Hariri Oda'),
    description: `${lang('Order', 'Oda')} ${order.orderNumber} · ${formatMoney(order.total)}`,
    size: 'small',
    initial: statusOf(order),
    record: editedRecord(orders, 'id', order, statusOf),
    submit(values) {
      const status = offeredStatus(values.status);
      // An unlisted status can only be the one the order came with, so nothing is sent and the
      // submit counts as a success.
      if (!status) return succeed<{ paid_amount?: number }>({});
      return storeData.call('PUT /ecommerce/orders/:orderId/status', {
        params: { orderId: order.id },
        body: { status },
      });
    },
    // When the reply has no `paid_amount`, the row's `earned` stands in: a paid order of 7000 with
    // nothing returned warns about 7000. The check on the status keeps the message back when
    // nothing was sent.
    onSaved({ paid_amount: paid = order.earned }, { status }) {
      if (offeredStatus(status)) tellSaved(status, paid);
    },
    failure: lang('Failed to update order', 'Imeshindwa kusasisha oda'),
    body: ({ fields }) => (
      <>
        <OrderFacts order={order} />
        <SelectField field={fields.status} label={WORDS.status()} options={options} />
      </>
    ),
  });
}
