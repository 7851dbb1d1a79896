/*
 * Lists an event's payment options in a table, with actions to add, edit and delete them. The rows
 * come from one per-event source, which is handed both to the table and to the view. Adding goes
 * through a named page action, while edit and delete act on the option of their own row.
 */
import type { PaymentOption } from '#contract/solvane/event.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { eventData, perEvent } from '../event-data.ts';
import { eventView, type InEvent } from '../frame/event-view.tsx';
import { EVENT_WORDS, methodLabel, TAB_NAMES } from '../words.ts';

/**
 * The edit dialog reads its rows by the same route and key, so a change to either belongs in both
 * places.
 */
const options = perEvent((params) =>
  eventData.rows('GET /solvane/events/:eventId/payment-options', 'paymentOptions', { params }),
);

function OptionList({ workspace: { params } }: InEvent) {
  // The account number serves only as the title of the question; the request finds the option by
  // event and id.
  const deleteOption = ({ id, accountNumber }: PaymentOption) =>
    runRequest({
      confirm: { message: `${WORDS.delete()}?`, title: accountNumber, danger: true },
      // A function, so that building these arguments sends nothing yet.
      request: () =>
        eventData.call('DELETE /solvane/events/:eventId/payment-options/:optionId', {
          params: { ...params, optionId: id },
        }),
      success: EVENT_WORDS.saved(),
    });
  return (
    <Screen
      title={TAB_NAMES.paymentOptions()}
      description={lang(
        'Shown in shared reports and on the pages for guests.',
        'Huonekana kwenye ripoti zinazotumwa na kurasa za waalikwa.',
      )}
      mainAction={{ label: lang('Add option', 'Ongeza njia'), run: () => runPageAction('new-payment-option') }}
    >
      <RecordList<PaymentOption>
        source={options}
        rowKey={(option) => option.id}
        search={false}
        empty={lang(
          'Add the numbers to which guests may send money.',
          'Ongeza namba ambazo waalikwa watatumia kutuma fedha.',
        )}
        columns={[
          textColumn(WORDS.method(), (option) => methodLabel(option.method), { strong: true }),
          textColumn(lang('Account name', 'Jina la akaunti'), (option) => option.accountName),
          textColumn(lang('Number', 'Namba'), (option) => option.accountNumber, { phone: 'double' }),
        ]}
        rowActions={(option) => [
          {
            label: WORDS.edit(),
            // The dialog's module is imported on the click, so the list does not need the form's
            // code to be drawn. If forDialog gives nothing, the ?. ends the action there.
            run: async () => (await forDialog(import('./option-dialog.tsx')))?.showPaymentOption(option),
          },
          { label: WORDS.delete(), danger: true, run: () => deleteOption(option) },
        ]}
      />
    </Screen>
  );
}

export const View = eventView(OptionList, [options]);
