import { isInForce, isPayable } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inShillings } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { initialPeriod } from '#ui/period/period-options.ts';
import type { ListPeriod } from '#ui/table/use-list-rows.ts';
import { activeRange, isInTimeframe, timeframe, timeframeName } from './timeframe.ts';

/**
 * Narrows a list to the page's timeframe, and says under it what that leaves out. A search looks at every date. With
 * `unpaid`, in shillings, it says too how much of it is still owed.
 */
export function listPeriod<Row>(
  dayOf: (row: Row) => string | undefined,
  unpaid?: (row: Row) => number,
): ListPeriod<Row> {
  return {
    name: timeframeName,
    days: () => activeRange.value,
    unpaid,
    holds: (row) => isInTimeframe(dayOf(row)),
    hidden({ count, unpaid: sum = 0 }) {
      const owed = sum > 0 ? lang(`, ${formatMoney(sum)} unpaid`, `, ${formatMoney(sum)} hazijalipwa`) : '';
      return (
        <>
          {lang(
            `${formatNumber(count)} more outside ${timeframeName()}`,
            `Nyingine ${formatNumber(count)} nje ya ${timeframeName()}`,
          )}
          {owed}.{' '}
          <Button variant="link" onClick={() => (timeframe.value = initialPeriod(''))}>
            {lang('Show all', 'Onyesha zote')}
          </Button>
        </>
      );
    },
  };
}

export const documentPeriod = listPeriod<AccountingDocument>(
  ({ issueDate }) => issueDate,
  (document) =>
    isPayable(document.documentType) && isInForce(document) ? inShillings(document.outstandingAmount, document) : 0,
);
