/*
 * Lists the orders with their quality result and opens the forms for a check or for faulty goods.
 * The rows are orders and not checks, so an order without a known result appears as well, shown as
 * pending through qualityOf.
 */
import { ORDER_KEY, type ProductionOrder } from '#contract/manufacturing/order.ts';
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { numberOfOrder, productOfOrder, useOrderRows } from './order-columns.ts';
import { isOpen, qualityOf, qualityResults } from './order-terms.ts';

export function View() {
  // The main action opens the check with no order, which must then be chosen in the form. The
  // action on a row fills in its number, and is false for a closed order because the form would
  // not list it.
  return (
    <Screen
      title={lang('Quality checks', 'Ukaguzi wa ubora')}
      mainAction={flowAction('qc-check', lang('QC check', 'Ukaguzi wa ubora'))}
      moreActions={[flowAction('scrap-rework', lang('Scrap / rework', 'Uharibifu / kurudia'))]}
    >
      <RecordList<ProductionOrder>
        {...useOrderRows()}
        id="tblQc"
        empty={lang(
          'No QC checks recorded. Quality checks appear when orders go through inspection.',
          'Hakuna ukaguzi uliorekodiwa. Ukaguzi huonekana oda zinapokaguliwa.',
        )}
        columns={[
          numberOfOrder(),
          productOfOrder(),
          badgeColumn(lang('Quality', 'Ubora'), (order) => qualityResults.look(qualityOf(order))),
          textColumn(lang('Line', 'Laini'), (order) => order.lineLabel),
          dateColumn(lang('Last change', 'Badiliko la mwisho'), (order) => order.updatedAt),
        ]}
        rowActions={(order) => [
          isOpen(order) && flowAction('qc-check', lang('Check', 'Kagua'), { [ORDER_KEY]: order.orderNumber }),
        ]}
      />
    </Screen>
  );
}
