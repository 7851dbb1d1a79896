/*
 * Shows the farm's sales in a table, newest first, with a button that opens the sale form. The
 * rows are the `revenues` of the farm blob, and the order, place column and accounting badge are
 * shared with the expenses table. A row can be posted or moved to the trash, but has no edit
 * action and opens nothing when clicked.
 */
import type { Sale } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { farmBlob, farmStore } from '../../store/farm-store.ts';
import { addAction, postAction, trashAction } from '../actions.ts';
import { openSaleForm } from '../open.ts';
import { FARM_WORDS } from '../terms.ts';
import { latestFirst, placeColumn, postingLook } from './money-columns.ts';

const sales = joined([farmStore], () => latestFirst(farmBlob().revenues));

/**
 * The sale form stores an empty quantity as 0, and the quantity column shows that as a blank cell
 * instead of a zero with a unit. A sale without a unit gets an empty one, so the word "undefined"
 * never appears after the number.
 */
export function View() {
  return (
    <Screen
      title={FARM_WORDS.sales()}
      mainAction={addAction(lang('Record Sale', 'Rekodi Mauzo'), () => openSaleForm())}
    >
      <RecordList<Sale>
        source={sales}
        rowKey={(sale) => sale.id}
        empty={lang('No sales recorded yet.', 'Bado hakuna mauzo yaliyorekodiwa.')}
        columns={[
          textColumn(lang('Buyer', 'Mnunuzi'), (sale) => sale.buyer, { strong: true }),
          placeColumn(),
          dateColumn(WORDS.date(), (sale) => sale.date),
          textColumn(WORDS.quantity(), ({ qtySold, unit = '' }) =>
            qtySold ? `${formatQuantity(qtySold)} ${unit}` : '',
          ),
          amountColumn(WORDS.amount(), (sale) => sale.totalAmount, { total: true }),
          badgeColumn(FARM_WORDS.accounting(), postingLook),
        ]}
        rowActions={(sale) => [postAction('revenues', sale), trashAction('revenues', sale.id)]}
      />
    </Screen>
  );
}
