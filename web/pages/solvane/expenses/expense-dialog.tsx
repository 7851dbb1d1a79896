/*
 * Opens one form for adding an expense or editing one, depending on whether an expense is passed
 * in. valuesOf turns an expense into form values, both for the opening state and for the record,
 * which reads the event's expenses and finds this one by id. On submit a new expense is posted and
 * an existing one is patched. The date field appears in an edit and not for a new expense.
 */
import type { Expense } from '#contract/solvane/event.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { eventData, signed, withWorkspace } from '../event-data.ts';
import { EVENT_WORDS, TAB_NAMES } from '../words.ts';
import { expenseCategories } from './categories.ts';

/**
 * An amount of null means an empty field, which validation tells apart from a typed 0. The date
 * keeps its first ten characters, the day part of an ISO timestamp, and drops the time.
 */
const valuesOf = (expense?: Expense) => ({
  title: expense?.title ?? '',
  amount: expense?.amountTzs ?? null,
  category: expense?.category ?? '',
  paidAt: expense?.paidAt?.slice(0, 10) ?? '',
  notes: expense?.notes ?? '',
});

export const showExpense = withWorkspace(({ params }, expense?: Expense) =>
  openFormDialog({
    title: expense ? dotted(WORDS.edit(), TAB_NAMES.expenses()) : lang('Add expense', 'Ongeza matumizi'),
    busyLabel: WORDS.saving(),
    initial: valuesOf(expense),
    // An edit may set a typed 0, but a new expense costs something.
    validate: ({ amount }) => ({ amount: (expense ? amount === null : !amount) && EVENT_WORDS.enterAmount() }),
    record: editedRecord(
      () => eventData.rows('GET /solvane/events/:eventId/expenses', 'expenses', { params }),
      'id',
      expense,
      valuesOf,
    ),
    submit(values) {
      // A new expense has its title trimmed, and empty notes are left out of the body. No paid
      // date is sent, since the form does not ask for one here.
      if (!expense) {
        const { title, amount, category, notes } = values;
        return eventData.call('POST /solvane/events/:eventId/expenses', {
          params,
          body: signed({ title: title.trim(), amountTzs: amount ?? 0, category, notes: notes || undefined }),
        });
      }
      // Notes are sent even when empty, so that clearing them in an edit reaches the server.
      // Validation has already refused a null amount, so a 0 sent from here is one that was typed
      // or was there before.
      const { title, amount, category, paidAt, notes } = values;
      return eventData.call('PATCH /solvane/events/:eventId/expenses/:expenseId', {
        params: { ...params, expenseId: expense.id },
        body: signed({ title, amountTzs: amount ?? 0, category, paidAt: paidAt || undefined, notes }),
      });
    },
    success: EVENT_WORDS.saved(),
    body: ({ fields }) => (
      <>
        <TextField
          id="exTitle"
          field={fields.title}
          label={lang('Item', 'Matumizi')}
          placeholder={lang('e.g. Catering', 'mf. Chakula cha siku')}
          required={lang('Enter expense title', 'Andika jina la matumizi')}
          wide
        />
        <MoneyField id="exAmt" field={fields.amount} nullable label={WORDS.amount()} placeholder="0" />
        <SelectField
          id="exCat"
          field={fields.category}
          label={WORDS.category()}
          options={expenseCategories.options()}
        />
        {expense && <DateField id="exDate" field={fields.paidAt} label={WORDS.date()} />}
        <TextAreaField
          id="exNotes"
          field={fields.notes}
          label={`${WORDS.notes()} ${lang('(optional)', '(hiari)')}`}
          rows={2}
          wide
        />
      </>
    ),
  }),
);
