/*
 * Opens the dialog with the purchase invoices recorded against one order, together with the
 * order's payments and a button to pay what is left. It starts from an order id alone: the order
 * is loaded first, then its invoices, then the accounting bill of each invoice. Each layer is
 * drawn by its own component, so an invoice card can appear before its bill has arrived. Invoice
 * balances come from the shared settlement rules, while the pay button goes by the order as a
 * whole.
 */
import { Banknote } from 'lucide-preact';
import { poPayable } from '#contract/procurement/order-progress.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { poSupplierName } from '#features/purchase-orders/order-supplier.ts';
import { ProofList } from '#features/purchase-orders/proof-list.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { payPO } from '../frame/openers.ts';
import { useBill, useOrder, useOrderInvoices } from '../frame/procurement-data.ts';
import { Status } from '../frame/statuses.tsx';
import { OrderPayments } from '../payments/order-payments.tsx';
import { LandedCostCell } from './landed-cost-cell.tsx';
import { invoiceSettlement } from './settlement.ts';

/**
 * A component of its own because it calls a hook for each invoice. Inside the loop over invoices,
 * the number of hooks would change with the number of invoices.
 */
function InvoiceCard({ invoice }: { invoice: PurchaseInvoice }) {
  // A supplier's credit stands on the invoice's bill in accounting.
  const bill = dataOf(useBill(invoice));
  // Until the bill is there the credit counts as 0, so the balance may drop once it arrives. An
  // invoice of 500 with a credit of 200 first shows 500 owed, then 300.
  const { total, paid, balance, status } = invoiceSettlement(invoice, bill?.creditedAmount);
  const money = (amount: number) => formatMoney(amount, invoice.currencyCode);
  const [issued, due] = [formatCalendarDate(invoice.supplierInvoiceDate), formatCalendarDate(invoice.dueDate)];
  return (
    <Card
      title={invoice.supplierInvoiceNumber}
      description={lang(`${issued} · due ${due}`, `${issued} · kulipwa ${due}`)}
      actions={<Status of={status} />}
    >
      <Facts
        facts={[
          { label: lang('Invoice total', 'Jumla ya ankara'), value: money(total) },
          { label: lang('Paid', 'Imelipwa'), value: money(paid) },
          { label: WORDS.balance(), value: money(balance) },
          invoice.withholdingTaxAmount > 0 && {
            label: lang('Withholding tax', 'Kodi ya zuio'),
            value: money(invoice.withholdingTaxAmount),
          },
          {
            label: lang('Landed cost', 'Gharama za kufikisha'),
            value: <LandedCostCell invoice={invoice} />,
          },
          !!invoice.notes && { label: WORDS.notes(), value: invoice.notes, wide: true },
        ]}
      />
      <ProofList proofId={invoice.accountingBillId} />
    </Card>
  );
}

/**
 * The payments stand outside the loading wrapper, so they show even while the invoices are loading
 * or if they fail to load. The double negation there keeps an amount of 0 from being drawn as
 * text.
 */
function OrderInvoices({ order }: { order: PurchaseOrder }) {
  const invoices = useOrderInvoices(order);
  return (
    <Stack id="piModalBody">
      <Loaded resource={invoices}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState compact>{lang('Purchase invoice not found', 'Ankara ya manunuzi haikupatikana')}</EmptyState>
          ) : (
            all.map((invoice) => <InvoiceCard key={invoice.purchaseInvoiceId} invoice={invoice} />)
          )
        }
      </Loaded>
      {!!order.amountPaid && <OrderPayments order={order} />}
    </Stack>
  );
}

/**
 * The amount is the balance of the whole order and can differ from that of a single invoice card
 * above it.
 */
function PayButton({ order }: { order: PurchaseOrder }) {
  const { balance } = poPayable(order);
  // Nothing left to pay means no button at all, rather than one that offers to pay 0.
  if (balance === 0) return null;
  return (
    <Button variant="primary" icon={Banknote} onClick={() => payPO(order)}>
      {lang('Pay', 'Lipa')} {formatMoney(balance, order.currencyCode)}
    </Button>
  );
}

/**
 * Takes an id and not an order, so a caller needs no loaded order at hand.
 */
export function openOrderInvoices(purchaseOrderId: string): void {
  // The page moves to the invoices section first, so that list is what the user finds on closing
  // the dialog.
  showSection('invoices');
  void openDialog(() => {
    // The hook runs inside the callback, which is drawn as part of the dialog, so the title,
    // footer and body follow the order as it loads.
    const source = useOrder(purchaseOrderId);
    // The description and the pay button need the order and are left out while there is none. The
    // close button does not, so the dialog can be left even if loading fails.
    const order = dataOf(source);
    const footer = (
      <>
        <CancelButton>{WORDS.close()}</CancelButton>
        {order && <PayButton order={order} />}
      </>
    );
    return (
      <Dialog
        id="piOverlay"
        size="large"
        title={lang('Purchase invoice', 'Ankara ya manunuzi')}
        description={order && `${order.purchaseOrderNumber} · ${poSupplierName(order)}`}
        footer={footer}
      >
        <Loaded resource={source} failed={lang('Could not load purchase order', 'Imeshindwa kupakia oda')}>
          {(loaded) => <OrderInvoices order={loaded} />}
        </Loaded>
      </Dialog>
    );
  });
}
