/*
 * Shows the caller's sales as a searchable table of ten rows a page, where a click on a row opens
 * that sale's drawer. Cells and search text share the same label helpers, so a receipt, customer
 * or payment method is found by the words on screen. Item descriptions can be searched too,
 * although no column shows them. Voided and cancelled sales stay in the list but are muted.
 */
import type { PosSale } from '#contract/pos/pos-records.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { memberName } from '../report/pos-data.ts';
import { openSaleDrawer } from './sale-drawer.tsx';
import { customerOf, methodLabel, reasonOf, receiptOf, saleStatusLook } from './sale-labels.ts';

interface SaleListProps {
  sales: PosSale[];
  empty: string;
  emptyAction?: Action | false;
}

export function SaleList({ sales, empty, emptyAction = false }: SaleListProps) {
  // Only sellers who occur in these sales are offered, once each and in order of first appearance:
  // sales by a, b and a give a and b. A sale without a seller adds no option.
  const sellers = [...new Set(sales.map((sale) => sale.sellerUserId))].filter((id) => id !== undefined);

  return (
    <RecordList<PosSale>
      id="salesRows"
      source={sales}
      rowKey={(sale) => sale.invoiceId}
      pageSize={10}
      search={lang('Search receipt, customer or item…', 'Tafuta risiti, mteja au bidhaa…')}
      searchText={(sale) => [
        receiptOf(sale),
        customerOf(sale),
        methodLabel(sale.paymentMethod),
        ...sale.lines.map((line) => line.description),
      ]}
      filters={[
        {
          label: lang('Seller', 'Muuzaji'),
          all: lang('All sellers', 'Wauzaji wote'),
          options: sellers.map((id) => ({ value: id, label: memberName(id) })),
          // The id ties a row to its option, so two sellers with the same name stay apart.
          value: (sale) => sale.sellerUserId,
        },
      ]}
      empty={empty}
      emptyAction={emptyAction}
      rowKind={({ status }) => (status === 'voided' || status === 'cancelled') && 'muted'}
      onRowClick={openSaleDrawer}
      columns={[
        textColumn(WORDS.receipt(), receiptOf, { strong: true, nowrap: true }),
        dateColumn(lang('Time', 'Muda'), (sale) => sale.createdAt, { withTime: true }),
        textColumn(WORDS.customer(), customerOf),
        textColumn(lang('Seller', 'Muuzaji'), (sale) => memberName(sale.sellerUserId), { phone: 'hidden' }),
        textColumn(lang('Payment', 'Malipo'), (sale) => methodLabel(sale.paymentMethod), { phone: 'hidden' }),
        badgeColumn(WORDS.status(), saleStatusLook, { detail: reasonOf }),
        amountColumn(WORDS.total(), (sale) => sale.totalAmount),
      ]}
    />
  );
}
