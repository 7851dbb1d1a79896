/*
 * Opens the two cash-count dialogs of a shift, one for its start and one for its end. Both go
 * through one shared form that asks for an amount and a note, and differ in their wording and in
 * the request they hand over as a callback. Closing needs the shift being closed, opening needs
 * nothing.
 */
import type { Shift } from '#contract/hotel/hotel-requests.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { hotelData } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';

interface CashCount {
  title: string;
  description?: string;
  cashLabel: string;
  success: string;
  record: (cash: number, note: string) => Promise<Result>;
}

/**
 * The words left after taking out cashLabel and record go to the dialog as they are, and the title
 * doubles as the label of the submit button.
 */
function countCash({ cashLabel, record, ...words }: CashCount) {
  return openFormDialog({
    ...words,
    size: 'small',
    submitLabel: words.title,
    initial: { cash: 0, note: '' },
    // The note is trimmed here, so both requests get it without outer spaces; a note of spaces
    // becomes an empty string.
    submit: ({ cash, note }) => record(cash, note.trim()),
    failure: HOTEL_WORDS.failed(),
    body: ({ fields }) => (
      <>
        <MoneyField label={cashLabel} field={fields.cash} />
        <TextAreaField label={WORDS.notes()} field={fields.note} rows={2} />
      </>
    ),
  });
}

export function openShift() {
  return countCash({
    title: lang('Open shift', 'Fungua zamu'),
    cashLabel: lang('Opening cash', 'Fedha za kuanzia'),
    success: lang('Shift opened', 'Zamu imefunguliwa'),
    record: (openingCash, note) => hotelData.call('POST /hotel/shifts', { body: { openingCash, note } }),
  });
}

/**
 * The opening cash is repeated in the description, so that whoever counts the drawer has the
 * starting amount in view. The shift itself serves as the path parameters, which is where shiftId
 * comes from.
 */
export function closeShift(shift: Shift) {
  return countCash({
    title: lang('Close shift', 'Funga zamu'),
    description: `${lang('Opening cash', 'Fedha za kuanzia')}: ${formatMoney(shift.openingCash)}`,
    cashLabel: lang('Closing cash', 'Fedha za kufunga'),
    success: lang('Shift closed', 'Zamu imefungwa'),
    record: (closingCash, note) =>
      hotelData.call('POST /hotel/shifts/:shiftId/close', { params: shift, body: { closingCash, note } }),
  });
}
