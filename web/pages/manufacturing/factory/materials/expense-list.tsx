/*
 * Shows the recorded expenses as a table, newest first, with an action to record another. The rows
 * are raw action records, so each column picks its value out of the record's details by the
 * field's name. Those names, such as "Amount" and "Paid to", must match what the expense form
 * stores.
 */
import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { currencyOf, moneyText, restated } from '#features/manufacturing-records/record-money.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { ActionList } from '../../corrections/correctable-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { paymentMethods } from '../../forms/payment-methods.ts';
import { costName } from '../../forms/usual-costs.ts';
import { belowTitle } from '../../frame/trade-place.tsx';
import { newestFirst, recordDateColumn } from '../../history/detail-columns.ts';

const expenses = newestFirst('expense-record');

/**
 * Gives the amount restated by way of the record's own details, so that expenses in different
 * currencies can be compared and added up.
 */
const shillingsOf = ({ details }: ManufacturingAction) => restated(detailNumber(details, 'Amount'), details);

export function View() {
  useFresh(expenses);
  return (
    <Screen
      title={lang('Expenses', 'Matumizi')}
      description={belowTitle()}
      mainAction={flowAction('expense-record', lang('Record expense', 'Rekodi matumizi'))}
    >
      <ActionList
        id="tblExpenses"
        source={expenses}
        empty={lang('No other expenses recorded yet.', 'Bado hakuna matumizi mengine yaliyorekodiwa.')}
        columns={[
          textColumn(
            lang('Expense type', 'Aina ya matumizi'),
            ({ details }) => costName(detailText(details, 'Expense type')),
            {
              strong: true,
              detail: ({ details }) => detailText(details, 'Paid to'),
            },
          ),
          {
            ...numberColumn(WORDS.amount(), shillingsOf, { format: moneyText, total: true, phone: 'status' }),
            // Replaces only what the cell shows: the amount as it was entered, in its own
            // currency. The column's value, and with it the total, still comes from shillingsOf,
            // so a total need not equal the sum of the figures on screen.
            cell: ({ details }) => moneyText(detailNumber(details, 'Amount'), currencyOf(details)),
          },
          textColumn(lang('Payment method', 'Njia ya kulipa'), ({ details }) =>
            paymentMethods.label(detailText(details, 'Payment method')),
          ),
          recordDateColumn(),
        ]}
      />
    </Screen>
  );
}
