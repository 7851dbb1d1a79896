/*
 * Opens two form dialogs for recurring invoices: one puts an invoice on a schedule, the other
 * edits who gets copies of the emails a schedule sends. Values enter each form through
 * scheduleValues and leave through createSchedule or changeSchedule. The result of that request
 * comes back to the dialog, which holds the wording for it.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, messageOr } from '#core/requests/request.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { copyAddresses, copyAddressProblem } from './copy-addresses.ts';
import { schedules } from './running-schedules.ts';
import { CopyFields, ScheduleFields } from './schedule-fields.tsx';
import { changeSchedule, createSchedule } from './schedule-requests.ts';
import { scheduleValues, type ScheduleValues } from './schedule-values.ts';

/** As `createSchedule`, with a refusal worded for the user. */
export async function scheduleInvoice(invoice: AccountingDocument, values: ScheduleValues) {
  const result = await createSchedule(invoice, values);
  // A success and a lost connection pass through untouched, so a caller can still tell a network
  // failure from a refusal.
  if (result.ok || isNetworkFailure(result)) return result;
  const reason = failureText(result, lang('Unknown error', 'Hitilafu isiyojulikana'));
  // Only `data` is replaced; the other properties of the refusal, such as `ok`, stay as they were.
  return {
    ...result,
    data: {
      message: lang(
        `Failed to create recurring invoice: ${reason}`,
        `Imeshindwa kuunda ankara ya kujirudia: ${reason}`,
      ),
    },
  };
}

export function openRecurringModal(invoice: AccountingDocument) {
  return openFormDialog({
    id: 'recurringModal',
    title: lang('Make Recurring', 'Ifanye Ijirudie'),
    description: lang(
      `A copy of ${invoice.referenceNumber} is issued on every billing day.`,
      `Nakala ya ${invoice.referenceNumber} itatolewa kila siku ya kutoa ankara.`,
    ),
    submitLabel: lang('Create Schedule', 'Unda Ratiba'),
    initial: { schedule: scheduleValues() },
    submit: ({ schedule }) => scheduleInvoice(invoice, schedule),
    // `alreadyRecurs` is true when the server answered 200. The settings just entered were then
    // not applied, which the user has to be told.
    success: ({ alreadyRecurs }) =>
      alreadyRecurs
        ? lang(
            'This invoice already recurs — kept the existing schedule.',
            'Ankara hii tayari inajirudia — ratiba iliyopo imebaki.',
          )
        : lang('Recurring invoice created!', 'Ankara ya kujirudia imeundwa!'),
    body: ({ fields }) => <ScheduleFields field={fields.schedule} />,
  });
}

export function editRecurringCopies(schedule: RecurringSchedule) {
  return openFormDialog({
    id: 'recurringCopiesModal',
    title: lang('Email copies', 'Nakala za barua pepe'),
    description: lang(
      'Every invoice this schedule emails to the customer is also sent to these addresses.',
      'Kila ankara ambayo ratiba hii humtumia mteja hutumwa pia kwa anwani hizi.',
    ),
    columns: 1,
    initial: scheduleValues(schedule),
    record: editedRecord(schedules, 'recurringId', schedule, scheduleValues),
    // Each list is checked on its own, so that a problem is reported at the field it belongs to.
    validate: ({ cc, bcc }) => ({ cc: copyAddressProblem(cc), bcc: copyAddressProblem(bcc) }),
    // The form holds all values of the schedule, but only the two address lists are sent. Saving
    // here therefore can't write back a cycle or billing date that changed while the dialog was
    // open.
    submit: ({ cc, bcc }) => changeSchedule(schedule, { ccEmails: copyAddresses(cc), bccEmails: copyAddresses(bcc) }),
    success: lang('Email copies saved', 'Nakala za barua pepe zimehifadhiwa'),
    failure: messageOr(lang('Failed to update.', 'Imeshindwa kusasisha.')),
    body: ({ fields }) => <CopyFields fields={fields} />,
  });
}
