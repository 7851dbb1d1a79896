import { ORDER_STATUSES } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { storeData } from '../store-data.ts';
import { orderStatuses } from './order-data.ts';
import type { OrderRow } from './order-row.ts';

const offeredStatus = (status: string) => ORDER_STATUSES.find((offered) => offered === status);

/** A status that the page does not set is shown, and stays unless another is chosen. */
export function editOrder(order: OrderRow) {
  const current = order.status.toLowerCase();
  const options = [
    ...(offeredStatus(current) ? [] : [{ value: current, label: order.status }]),
    ...orderStatuses.options(),
  ];
  return openFormDialog({
    title: lang('Edit Order', 'Hariri Oda'),
    description: `${lang('Order', 'Oda')} ${order.orderNumber} · ${formatMoney(order.total)}`,
    size: 'small',
    initial: { status: current },
    submit(values) {
      const status = offeredStatus(values.status);
      if (!status) return succeed<unknown>(undefined);
      return storeData.call('PUT /ecommerce/orders/:orderId/status', {
        params: { orderId: order.id },
        body: { status },
      });
    },
    onSaved: (_saved, { status }) => offeredStatus(status) && toast(lang('Order updated', 'Oda imesasishwa')),
    failure: lang('Failed to update order', 'Imeshindwa kusasisha oda'),
    body: ({ fields }) => <SelectField field={fields.status} label={WORDS.status()} options={options} />,
  });
}
