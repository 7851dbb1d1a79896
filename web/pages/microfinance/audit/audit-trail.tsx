/*
 * Lists the audit log with filters for the kind of record and the staff member, and opens the
 * changes behind an entry in a dialog. The two filter signals are shared by the request and the
 * table: a choice changes the query, and the table compares each entry with the same signal. View
 * checks the view_history right first and shows an explanation in place of the list to those
 * without it.
 */
import { useSignal } from '@preact/signals';
import { Lock } from 'lucide-preact';
import type { AuditEntry } from '#contract/microfinance/office/office-records.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { lendingData } from '../lending-data.ts';
import { staffName, staffOptions } from '../names.ts';
import { describeAction, describeRecord, recordKinds } from './record-kinds.ts';

/**
 * Passes the entry that the list already holds, so the dialog needs no second request for it.
 */
const showChanges = async (entry: AuditEntry) =>
  (await forDialog(import('./record-history.tsx')))?.openMfAuditEntry(entry);

function Entries() {
  // An empty string stands for no choice, which is how both filters start.
  const [kind, author] = [useSignal(''), useSignal('')];
  // Reading the signals here, while rendering, ties the list to them: a new choice renders again
  // with a new query.
  const entries = lendingData.useList('GET /mf/audit-logs', 'logs?', {
    query: { entityType: kind.value, userId: author.value },
  });
  return (
    <RecordList<AuditEntry>
      id="audit-table"
      source={entries}
      rowKey={({ auditId }) => auditId}
      filters={[
        {
          id: 'audit-entity-filter',
          label: lang('Record', 'Rekodi'),
          all: lang('All records', 'Rekodi zote'),
          options: recordKinds.options(),
          chosen: kind,
          // Must give the same key as recordKinds.options offers, or a chosen kind would match no
          // row.
          value: (entry) => entry.entityType,
        },
        {
          id: 'audit-user-filter',
          label: lang('By', 'Na'),
          all: lang('All staff', 'Wafanyakazi wote'),
          options: staffOptions(),
          chosen: author,
          value: (entry) => entry.userId,
        },
      ]}
      columns={[
        dateColumn(WORDS.date(), (entry) => entry.createdAt, { withTime: true, phone: 'double' }),
        badgeColumn(lang('Action', 'Kitendo'), (entry) => ({ label: describeAction(entry) })),
        textColumn<AuditEntry>(lang('Record', 'Rekodi'), describeRecord, { strong: true, phone: 'title' }),
        textColumn(WORDS.reason(), (entry) => entry.reason, { phone: 'hidden' }),
        textColumn(lang('By', 'Na'), (entry) => staffName(entry.userId, entry.userName)),
      ]}
      onRowClick={showChanges}
      rowActions={(entry) => [
        Boolean(entry.previousValues ?? entry.newValues) && {
          label: lang('Changes', 'Mabadiliko'),
          // Offered in the menu only when the entry holds earlier or new values; a click on the
          // row opens an entry without them too.
          run: () => showChanges(entry),
        },
      ]}
      empty={lang('Nothing has been recorded yet.', 'Bado hakuna kilichorekodiwa.')}
      emptyAction={false}
    />
  );
}

/**
 * The request sits in Entries, not here, so a member without the right never sends it.
 */
export function View() {
  return (
    <Screen title={lang('Audit Trail', 'Kumbukumbu za Ukaguzi')}>
      {mfCan('view_history') ? (
        <Entries />
      ) : (
        <EmptyState icon={Lock}>
          {lang(
            'Edit history is visible to the owner, admins, directors, branch managers, compliance and auditors.',
            'Historia ya mabadiliko inaonekana kwa mmiliki, wasimamizi, wakurugenzi, mameneja wa tawi, uzingatiaji na wakaguzi.',
          )}
        </EmptyState>
      )}
    </Screen>
  );
}
