/*
 * Shows edit history in a dialog, one card for each audit entry with its author, its reason and a
 * table of changes. openMfHistory fetches the entries for a scope once the dialog is open, while
 * openMfAuditEntry shows an entry that the caller already has. openApplicationHistory first
 * gathers the ids of an application's guarantors and collateral, then hands them all to
 * openMfHistory. EntryBlock draws the card in each case, so an entry looks the same from wherever
 * it is opened.
 */
import type { ComponentChildren } from 'preact';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { AuditEntry } from '#contract/microfinance/office/office-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Table } from '#ui/table/table.tsx';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { staffName } from '../names.ts';
import { roleLabel } from '../settings/staff/staff-profile.ts';
import { changesOf } from './changed-values.ts';
import { describeAction, describeRecord } from './record-kinds.ts';
import './record-history.css';

/** One or several records by their ids, or all that concerns a client. */
export interface HistoryScope {
  /**
   * Added to the dialog's heading after a dash; without it the heading is just "Edit history".
   */
  title?: string;
  /**
   * Sent to the server as one comma-separated text.
   */
  entityIds?: string[];
  /**
   * Used in place of entityIds when the history is about a person and not about chosen records.
   */
  clientId?: string;
}

function EntryBlock({ entry }: { entry: AuditEntry }) {
  // An entry may hold no values that can be shown; the card then has no table of changes.
  const changes = changesOf(entry);
  const author = dotted(staffName(entry.userId, entry.userName), entry.userRole && roleLabel(entry.userRole));
  return (
    <Card title={describeRecord(entry)} description={dotted(describeAction(entry), formatDateTime(entry.createdAt))}>
      <Stack gap="tight">
        <Text>{`${lang('By', 'Na')}: ${author}`}</Text>
        <Text
          tone={entry.reason ? undefined : 'neutral'}
        >{`${WORDS.reason()}: ${entry.reason || lang('not given', 'haikutolewa')}`}</Text>
      </Stack>
      {changes.length > 0 && (
        <Table
          label={lang('Changes', 'Mabadiliko')}
          rows={changes}
          columns={[
            { header: lang('Field', 'Sehemu'), width: '30%', cell: ({ label }) => label },
            {
              header: lang('Before', 'Kabla'),
              tone: () => 'danger',
              // The dash means there was no earlier value, so it is not struck out like a replaced
              // one.
              cell: ({ before }) => (before === '—' ? before : <del class="history-value">{before}</del>),
            },
            {
              header: lang('After', 'Baada'),
              tone: () => 'success',
              cell: ({ after }) => <span class="history-value">{after}</span>,
            },
          ]}
        />
      )}
    </Card>
  );
}

function HistoryDialog({ title, children }: { title?: string | undefined; children: ComponentChildren }) {
  return (
    <Dialog title={[lang('Edit history', 'Historia ya mabadiliko'), title].filter(Boolean).join(' — ')} size="large">
      <Stack id="mf-history-body">{children}</Stack>
    </Dialog>
  );
}

function Entries({ entityIds = [], clientId }: HistoryScope) {
  // Empty ids are dropped before joining, so that A1, an empty id and C3 are sent as "A1,C3"
  // without a gap.
  const entries = lendingData.useList('GET /mf/audit-logs', 'logs?', {
    query: { entityIds: entityIds.filter(Boolean).join(','), clientId },
  });
  const none = (
    <EmptyState compact>{lang('No edits recorded yet.', 'Hakuna mabadiliko yaliyorekodiwa bado.')}</EmptyState>
  );
  return (
    <Loaded resource={entries}>
      {(rows) => (rows.length > 0 ? rows.map((entry) => <EntryBlock key={entry.auditId} entry={entry} />) : none)}
    </Loaded>
  );
}

/**
 * Returns at once and does not wait for the dialog to close. The request starts inside it, when
 * Entries is rendered.
 */
export function openMfHistory(scope: HistoryScope): void {
  void openDialog(() => (
    <HistoryDialog title={scope.title}>
      <Entries {...scope} />
    </HistoryDialog>
  ));
}

export function openMfAuditEntry(entry: AuditEntry): void {
  void openDialog(() => (
    <HistoryDialog>
      <EntryBlock entry={entry} />
    </HistoryDialog>
  ));
}

export async function openApplicationHistory({ applicationId, applicationNumber }: LoanApplication): Promise<void> {
  const input = { bare: true, query: { applicationId } } as const;
  // Both lists are read at the same time under one wait, as neither depends on the other.
  const read = await forDialog(
    Promise.all([
      lendingData.rows('GET /mf/guarantors', 'guarantors?', input),
      lendingData.rows('GET /mf/collateral', 'collateral?', input),
    ]),
  );
  // Nothing came back from the wait, so this ends without a message.
  if (!read) return;
  const [guarantors, collateral] = read;
  // Either failure stops here. Going on would show a history that lacks the guarantors or the
  // collateral and still looks complete.
  if (!guarantors.ok) return toast(failureText(guarantors, errorAndReason()), 'error');
  if (!collateral.ok) return toast(failureText(collateral, errorAndReason()), 'error');
  const security = [
    ...guarantors.data.map(({ guarantorId }) => guarantorId),
    ...collateral.data.map(({ collateralId }) => collateralId),
  ];
  // Application A1 with guarantors G1 and G2 and collateral C1 asks for A1, G1, G2 and C1, so one
  // list covers them all.
  openMfHistory({ title: applicationNumber, entityIds: [applicationId, ...security] });
}
