/*
 * Shows one sale in a drawer: its lines, what was paid, later debt payments and the history of its
 * edits. The sale comes from the caller, while its payments and the names of members are looked up
 * in the shared dashboard. openSaleDrawer finds the sale there again by invoice id, so the drawer
 * shows the record as last loaded.
 */
import { inOrder } from '#contract/in-order.ts';
import type { PosSale, SaleEdit, SaleLine } from '#contract/pos/pos-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { DebtPaymentItems } from '../debts/debt-payments.tsx';
import { dashboard, memberName } from '../report/pos-data.ts';
import { customerOf, methodLabel, reasonOf, receiptOf, saleStatusLook, timeOf } from './sale-labels.ts';

function Line({ line: { description, quantity, unitPrice, lineTotal } }: { line: SaleLine }) {
  // A recorded line total goes before the product of quantity and price; without one, 2 at 5,900
  // reads as 11,800.
  const sum = `${formatQuantity(quantity)} × ${formatMoney(unitPrice)} = ${formatMoney(lineTotal ?? quantity * unitPrice)}`;
  return <Item title={description || WORDS.item()} detail={sum} />;
}

/**
 * An edit may carry the lines of one side only, and the missing side then reads as empty text. Two
 * of rice and one line with neither name nor product id read as "2× Rice, 1× item".
 */
function linesText(lines: SaleEdit['beforeLines'] = []): string {
  return lines
    .map(({ quantity, name, productId }) => `${quantity}× ${name || productId || lang('item', 'bidhaa')}`)
    .join(', ');
}

function Edit({ edit }: { edit: SaleEdit }) {
  const { beforeLines, afterLines, beforeTotalAmount: before, afterTotalAmount: after } = edit;
  const action =
    edit.action === 'pos_sale_correction'
      ? lang('Sale corrected', 'Mauzo yamerekebishwa')
      : lang('Edited', 'Imehaririwa');
  // A part that does not apply comes out as undefined, false or empty text, and the mapping below
  // passes it on without a wrapper, so it draws nothing.
  const details = [
    formatDateTime(edit.editedAt) +
      (edit.editedByUserId ? lang(' · By ', ' · Na ') + memberName(edit.editedByUserId) : ''),
    (beforeLines || afterLines) &&
      lang('Was: ', 'Ilikuwa: ') + linesText(beforeLines) + lang(' → Now: ', ' → Sasa: ') + linesText(afterLines),
    before != null && after != null && `${lang('Total: ', 'Jumla: ')}${formatMoney(before)} → ${formatMoney(after)}`,
    edit.notes,
  ];
  return <Item title={dotted(action, edit.reason)} detail={details.map((text) => text && <div>{text}</div>)} />;
}

function SaleDrawer({ sale }: { sale: PosSale }) {
  const summary = [receiptOf(sale), timeOf(sale), saleStatusLook(sale).label, memberName(sale.sellerUserId)];
  // The newest edit comes first, which is why the two are swapped in the comparison. toSorted
  // makes a new array and leaves the one in the shared dashboard data in its order.
  const edits = (sale.editHistory ?? []).toSorted((first, second) => inOrder(second.editedAt, first.editedAt));
  // Taken from debtActivity and not from debtPayments, because the paid amount is to date and so
  // includes payments made after the period. While the dashboard has no data the list is empty and
  // its card is left out.
  const payments = dashboard.value.data?.debtActivity.filter(({ invoiceId }) => invoiceId === sale.invoiceId) ?? [];
  const reason = reasonOf(sale);

  return (
    <Drawer id="debtDrawer" title={customerOf(sale)} description={summary.join(' · ')}>
      {reason && <Notice>{reason}</Notice>}
      <Card flush>
        <ItemList>
          {sale.lines.map((line) => (
            <Line line={line} />
          ))}
          {sale.lines.length === 0 && <Item title={lang('No line items.', 'Hakuna bidhaa.')} />}
        </ItemList>
      </Card>
      <Facts
        layout="rows"
        facts={[
          { label: lang('Payment', 'Malipo'), value: methodLabel(sale.paymentMethod) },
          {
            label: lang('Paid', 'Imelipwa'),
            value: formatMoney(sale.paidAmount ?? sale.totalAmount - sale.outstandingAmount),
          },
          { label: WORDS.total(), value: formatMoney(sale.totalAmount), strong: true },
        ]}
      />
      {payments.length > 0 && (
        <Card title={lang('Debt payments', 'Malipo ya madeni')} flush>
          <DebtPaymentItems payments={payments} />
        </Card>
      )}
      {edits.length > 0 && (
        <Card title={lang(`Edit history (${edits.length})`, `Historia ya marekebisho (${edits.length})`)} flush>
          <ItemList>
            {edits.map((edit) => (
              <Edit edit={edit} />
            ))}
          </ItemList>
        </Card>
      )}
    </Drawer>
  );
}

/** It follows the dashboard, so that a correction made from it shows at once. */
export function openSaleDrawer(opened: PosSale) {
  // The lookup stands inside the function so that it runs at each drawing. If the dashboard has no
  // data, or a new scope no longer holds the sale, the record the drawer was opened with is shown.
  return openDialog(() => (
    <SaleDrawer sale={dashboard.value.data?.sales.find(({ invoiceId }) => invoiceId === opened.invoiceId) ?? opened} />
  ));
}
