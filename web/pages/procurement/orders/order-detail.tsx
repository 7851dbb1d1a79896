/*
 * Shows one purchase order in a wide dialog: payment state, facts, ordered lines, totals and the
 * actions open to it. openOrderDetail reads the order by its id inside the dialog and hands the
 * loaded order to OrderBody and Footer, together with the dialog's close function. The parts keep
 * no state of their own; what they show follows from the order, the warehouse list and the layout
 * in use.
 */
import { documentTotals } from '#contract/accounting/document-totals.ts';
import { invoicedQty, isPlaced } from '#contract/procurement/order-progress.ts';
import type { OrderLine, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity, formatRate } from '#core/money.ts';
import { warehouses } from '#core/session/locations.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { splitLineDescription } from '#documents/text/line-description.ts';
import { SheetTotals } from '#features/line-sheet/sheet-totals.tsx';
import { poSupplierName } from '#features/purchase-orders/order-supplier.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { openOrderRequest } from '../frame/openers.ts';
import { useOrder } from '../frame/procurement-data.ts';
import { OrderStatus } from '../frame/statuses.tsx';
import { PaymentBox } from '../payments/payment-box.tsx';
import { orderActions } from './order-actions.ts';
import '#features/line-sheet/document-foot.css';

/**
 * One row, or card, for each order line, setting what was ordered beside what has been received
 * and invoiced. Money is shown in the order's own currency.
 */
function OrderLines({ order }: { order: PurchaseOrder }) {
  const currency = () => order.currencyCode;
  // The description can hold several lines of text. This splits it into a title for the cell and a
  // body for the smaller detail below, and falls back to the item's name when the description is
  // empty.
  const textOf = (line: OrderLine) => splitLineDescription(line.description || line.itemName);
  const figure = { align: 'end', nowrap: true } as const;
  return (
    <Table<OrderLine>
      cards
      label={lang('Ordered Items', 'Bidhaa Zilizoagizwa')}
      rows={order.lines}
      columns={[
        textColumn(WORDS.item(), (line) => textOf(line).title || WORDS.item(), {
          // The SKU comes first, then the rest of the description, then the line's note. The title
          // is not repeated here because the cell already shows it.
          detail: (line) => dotted(line.sku, ...textOf(line).body, line.note),
        }),
        textColumn(
          lang('Ordered', 'Imeagizwa'),
          (line) => `${formatQuantity(line.quantityOrdered)} ${line.unitOfMeasure ?? ''}`,
          figure,
        ),
        numberColumn(lang('Received', 'Imepokelewa'), (line) => line.quantityReceived),
        numberColumn(lang('Invoiced', 'Kwenye ankara'), invoicedQty),
        amountColumn(lang('Unit cost', 'Bei'), (line) => line.unitCost, { currency }),
        textColumn(WORDS.tax(), (line) => formatRate(line.taxRate), figure),
        amountColumn(WORDS.total(), (line) => line.lineTotal, { currency, strong: true }),
      ]}
    />
  );
}

/**
 * Lays out the loaded order. It needs close because following the link to the order request
 * replaces this dialog with another one.
 */
function OrderBody({ order, close }: { order: PurchaseOrder; close: () => void }) {
  const { orderRequestId, currencyCode, exchangeRate } = order;
  // Stays undefined while the warehouses are not loaded or when none has the order's id. The
  // "Deliver to" fact is then left out, and the rest of the body still shows.
  const destination = warehouses.data?.find(({ warehouseId }) => warehouseId === order.warehouseId);
  // documentTotals works on quantity, unitPrice and taxRate, so the order's fields are renamed for
  // it. The ordered quantity counts, not the received one: with 10 ordered and 4 received, the
  // totals are still for 10.
  const priced = order.lines.map((line) => ({
    quantity: line.quantityOrdered,
    unitPrice: line.unitCost,
    taxRate: line.taxRate,
  }));

  // Closes this dialog before opening the request, so that the two do not lie on top of each
  // other. The link that calls it is drawn only when the order has an orderRequestId.
  async function showRequest() {
    close();
    await openOrderRequest(orderRequestId);
  }

  // The payment box is hidden only for a cancelled order for which isPlaced is false. A cancelled
  // order that was placed keeps it, since payments may still matter there. The facts list takes
  // falsy entries for facts that do not apply, such as an order that was never marked as sent.
  return (
    <Stack>
      {orderRequestId && (
        <Row>
          {lang('From order request', 'Kutoka ombi la oda')}
          <Button variant="link" onClick={showRequest}>
            {order.orderRequestNumber || WORDS.open()}
          </Button>
        </Row>
      )}
      {(order.status !== 'cancelled' || isPlaced(order)) && <PaymentBox order={order} />}
      <Facts
        facts={[
          { label: lang('Order Date', 'Tarehe ya Oda'), value: formatCalendarDate(order.orderDate) },
          {
            label: lang('Expected Delivery', 'Tarehe ya Kuletwa'),
            value: formatCalendarDate(order.expectedDeliveryDate),
          },
          {
            label: lang('Payment Terms', 'Masharti ya Malipo'),
            value: order.paymentTerms || lang('As agreed', 'Kama ilivyokubaliwa'),
          },
          !!order.lastSentAt && {
            label: lang('Marked as sent', 'Iliwekwa kuwa imetumwa'),
            value: formatDateTime(order.lastSentAt),
          },
          destination && { label: lang('Deliver to', 'Peleka kwa'), value: destination.name },
        ]}
      />
      <OrderLines order={order} />
      <div class="document-foot">
        <Facts facts={[!!order.notes && { label: WORDS.notes(), value: order.notes, wide: true }]} />
        <div class="document-totals">
          <SheetTotals
            prefix="poDetail"
            totals={documentTotals(priced)}
            currencyCode={currencyCode}
            exchangeRate={exchangeRate}
          />
        </div>
      </div>
    </Stack>
  );
}

/**
 * Splits the order's actions between a primary button and the rest.
 */
function Footer({ order, close }: { order: PurchaseOrder; close: () => void }) {
  // Position decides the look: the first action orderActions returns becomes the primary button,
  // so reordering that list changes what is emphasised here. Passing close lets an action shut
  // this dialog.
  const [next, ...others] = orderActions(order, close);
  // Up to two of the other actions stand inline on a wide screen, and none on a phone.
  return (
    <>
      <ActionButtons actions={others} inline={isPhoneLayout.value ? 0 : 2} size="medium" />
      <ActionButtons actions={[next]} variant="primary" size="medium" />
    </>
  );
}

/**
 * Needs only the id, so it can be called from places that do not hold the order itself. It returns
 * at once and does not wait for the dialog to close.
 */
export function openOrderDetail(purchaseOrderId: string): void {
  void openDialog((close) => {
    // Read inside the dialog's render function, so the dialog can open before the order has
    // arrived and fill in afterwards.
    const source = useOrder(purchaseOrderId);
    // Undefined until there is data. Title, description, status and footer each allow for that, so
    // no action can be started on an order that is not there yet; Loaded handles waiting and
    // failure for the body.
    const order = dataOf(source);
    return (
      <Dialog
        size="wide"
        title={order?.purchaseOrderNumber ?? lang('Purchase Order', 'Oda ya Manunuzi')}
        description={order && poSupplierName(order)}
        actions={order && <OrderStatus order={order} />}
        footer={order && <Footer order={order} close={close} />}
      >
        <Loaded resource={source} failed={lang('Could not load purchase order', 'Imeshindwa kupakia oda')}>
          {(loaded) => <OrderBody order={loaded} close={close} />}
        </Loaded>
      </Dialog>
    );
  });
}
