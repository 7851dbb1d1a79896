/*
 * Shows one journal entry read-only in a dialog: its status, date and description, then a table of
 * its lines with debits and credits. Everything comes from the entry passed in, and nothing is
 * fetched, so the dialog shows the entry as the caller last had it.
 */
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import { lang } from '#core/language.ts';
import { formatDecimal } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { entryBadge } from './journal-rules.ts';

export function viewJournalEntry(entry: JournalEntry) {
  const { label, tone } = entryBadge(entry);
  // Shared by the debit and credit columns, so that both are formatted and totalled alike. A zero
  // amount is handed over as null, so a line carries a figure only on the side it posts to.
  const side = { format: formatDecimal, total: true };
  return openDialog(() => (
    <Dialog
      title={entry.journalEntryNumber || lang('Journal entry', 'Ingizo la jarida')}
      size="large"
      actions={<Badge tone={tone}>{label}</Badge>}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <Facts
        facts={[
          { label: WORDS.date(), value: formatCalendarDate(entry.postedAt) },
          { label: WORDS.description(), value: entry.narration },
        ]}
      />
      <Table<JournalLine>
        rows={entry.lines}
        columns={[
          textColumn(WORDS.account(), (line) => `${line.accountCode} — ${shownAccountName(line.accountName)}`, {
            detail: (line) => line.description,
          }),
          numberColumn(lang('Debit', 'Debiti'), (line) => line.debitAmount || null, side),
          numberColumn(lang('Credit', 'Krediti'), (line) => line.creditAmount || null, side),
        ]}
      />
    </Dialog>
  ));
}
