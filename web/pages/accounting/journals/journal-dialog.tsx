/*
 * Opens the form in which a journal entry is written or edited. The initial values come from a
 * stored entry, from a prepared start or from blanks, and the lines are edited as rows whose
 * totals are worked out anew on each render. On submit, an entry that would close a year by hand
 * first needs a confirmation, then the lines without an amount are dropped and the rest is saved.
 * The rules about lines and statuses come from the journal rules, which the form only applies.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { EntryStatus, JournalEntry } from '#contract/ledger/journal-entry.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { ProjectField } from '#features/projects/project-field.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { chartAccounts } from '../cash-accounts/cash-accounts.ts';
import { AccountField } from '../chart/account-field.tsx';
import { readJournalEntry, saveJournalEntry } from './journal-requests.ts';
import { closesYear, entryStatuses, hasAmount, linesProblem, lineTotals, type TypedLine } from './journal-rules.ts';

/**
 * A function rather than a constant, so that rows never share one object.
 */
const blankLine = (): TypedLine => ({ accountId: '', description: '', debitAmount: 0, creditAmount: 0 });

function Totals({ lines }: { lines: TypedLine[] }) {
  // Any difference other than zero is shown in the danger tone, so an unbalanced entry stands out
  // while it is being typed.
  const { debits, credits, difference } = lineTotals(lines);
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('Debits', 'Debiti'), value: formatNumber(debits, 2) },
        { label: lang('Credits', 'Krediti'), value: formatNumber(credits, 2) },
        {
          label: lang('Difference', 'Tofauti'),
          value: formatNumber(difference, 2),
          tone: difference ? 'danger' : 'success',
          strong: true,
        },
      ]}
    />
  );
}

/** A line is on one side only: an amount typed here empties the other. */
function SideField({ label, field, other }: { label: string; field: Field<number>; other: Field<number> }) {
  // Only an amount above zero empties the other side. Typing 500 as debit on a line with 200 as
  // credit leaves debit 500 and credit 0, whereas clearing the debit back to 0 does not touch the
  // credit.
  return <MoneyField aria-label={label} field={field} onChange={(amount) => amount > 0 && (other.value = 0)} />;
}

function Lines({ field }: { field: Field<TypedLine[]> }) {
  const [account, note] = [WORDS.account(), lang('Note', 'Dokezo')];
  const [debit, credit] = [lang('Debit', 'Debiti'), lang('Credit', 'Krediti')];
  return (
    <RowsField
      aria-label={lang('Lines', 'Mistari')}
      field={field}
      newRow={blankLine}
      minRows={2}
      addLabel={lang('Add line', 'Ongeza mstari')}
      footer={<Totals lines={field.value} />}
      columns={[
        {
          header: account,
          width: '3fr',
          cell: (line) => (
            <AccountField class="je-acct" aria-label={account} field={line.accountId} holds="accountId" />
          ),
        },
        {
          header: debit,
          width: '130px',
          align: 'end',
          // The credit is passed as the other side here, and the debit in the column below. The
          // two must stay crossed, or an amount would wipe itself.
          cell: (line) => <SideField label={debit} field={line.debitAmount} other={line.creditAmount} />,
        },
        {
          header: credit,
          width: '130px',
          align: 'end',
          cell: (line) => <SideField label={credit} field={line.creditAmount} other={line.debitAmount} />,
        },
        { header: note, width: '2fr', cell: (line) => <TextField aria-label={note} field={line.description} /> },
      ]}
    />
  );
}

/** Years need no closing, and one that is closed by hand loses its Profit and Loss. */
function agreesToClose({ lines, status }: { lines: TypedLine[]; status: EntryStatus }): boolean | Promise<boolean> {
  // Entries that are not posted are saved without this question. The accounts are taken from what
  // is already loaded, with an empty list if there is none, and no request is made for them. The
  // plain true and the promise are both awaited by submit.
  if (status !== 'posted' || !closesYear(lines, chartAccounts.data ?? [])) return true;
  const question = lang(
    'This moves revenue or costs to Retained Earnings. It is not needed: each financial year starts afresh by itself. Saved, it takes them out of the Profit and Loss of its date. Save it all the same?',
    'Hii inahamisha mapato au gharama kwenda Faida Iliyobakizwa. Haihitajiki: kila mwaka wa fedha huanza upya wenyewe. Ikihifadhiwa, itaziondoa kwenye Faida na Hasara ya tarehe yake. Hifadhi hata hivyo?',
  );
  return vxConfirm(question, { okText: WORDS.save(), danger: true });
}

interface NewEntry {
  narration: string;
  postedAt: string;
  lines: TypedLine[];
}

/**
 * Also used to turn an entry that is read again into form values, so both sides of a comparison
 * have the same shape.
 */
function entryValues(stored?: JournalEntry, start?: NewEntry) {
  // Copies just the four fields that the form edits. Whatever else a stored line carries stays out
  // of the form values.
  const typedLine = ({ accountId, description, debitAmount, creditAmount }: TypedLine): TypedLine => ({
    accountId,
    description,
    debitAmount,
    creditAmount,
  });
  // A stored entry wins over the start, and the start over the defaults. The date uses || because
  // an empty day must fall through as well, finally to today. A new entry is posted by default and
  // begins with two blank lines, the fewest that the rows field keeps.
  return {
    narration: stored?.narration ?? start?.narration ?? '',
    postedAt: calendarDay(stored?.postedAt) || start?.postedAt || today(),
    status: stored?.status ?? 'posted',
    projectId: stored?.projectId ?? undefined,
    lines: stored?.lines.map(typedLine) ?? start?.lines ?? [blankLine(), blankLine()],
  };
}

/**
 * Puts the lines into one text, leaving out those without an amount. A debit of 500 for 'Rent' and
 * a credit of 500 for 'Cash' become two pieces, each the amount followed by its description. The
 * side is not told.
 */
const linesInWords = (lines: TypedLine[]) =>
  lang('Lines', 'Mistari') +
  lines
    .filter(hasAmount)
    .map(
      ({ description, debitAmount, creditAmount }) =>
        ` · ${formatNumber(debitAmount || creditAmount, 2)} ${description}`,
    )
    .join('');

/** `start` fills a new entry. */
export function editJournalEntry(stored?: JournalEntry, start?: NewEntry) {
  // With a stored entry this edits it, and without one it creates a new entry. The start only
  // matters in the second case, since stored values come first.
  return openFormDialog({
    title: stored
      ? lang(`Edit ${stored.journalEntryNumber}`, `Hariri ${stored.journalEntryNumber}`)
      : lang('New Journal Entry', 'Ingizo Jipya la Jarida'),
    size: 'large',
    initial: entryValues(stored, start),
    record: editedRecord(
      (id) => readJournalEntry(id, stored?.journalEntryNumber ?? ''),
      'journalEntryId',
      stored,
      (entry) => entryValues(entry),
      { inWords: { lines: linesInWords } },
    ),
    // For the whole form: the lines may be longer than a phone, and what is wrong with them must be seen.
    validate: (values) => linesProblem(values.lines),
    // Declining the question yields undefined, so nothing is sent. Validation has seen all the
    // lines, while only those with an amount are saved, so a spare blank row does no harm to the
    // stored entry.
    submit: async (values) =>
      (await agreesToClose(values))
        ? saveJournalEntry(stored, { ...values, lines: values.lines.filter(hasAmount) })
        : undefined,
    success: lang('Journal entry saved.', 'Ingizo la jarida limehifadhiwa.'),
    // The status 'voided' is offered only for a stored entry, so a new one cannot begin as voided.
    body: ({ fields }) => (
      <>
        <TextField label={WORDS.description()} field={fields.narration} required wide autoFocus />
        <DateField label={WORDS.date()} field={fields.postedAt} required />
        <SelectField<EntryStatus>
          label={WORDS.status()}
          field={fields.status}
          options={entryStatuses.options().filter(({ value }) => stored || value !== 'voided')}
        />
        <ProjectField id="je_projectId" field={fields.projectId} />
        <Lines field={fields.lines} />
      </>
    ),
  });
}

/**
 * Takes no arguments, so that nothing a caller passes along can be mistaken for a stored entry.
 */
export const openNewJournalEntryModal = () => editJournalEntry();
