/*
 * Shows the history of one farming record in a drawer, as a timeline of its audit events. The rows
 * come already filtered and newest first from the audit trail, and each becomes a title, a time,
 * the actor and a translated note. They are read when the drawer renders, so the caller passes
 * only a type and an id.
 */
import type { AuditEvent } from '#contract/farming/oversight.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { auditRows } from './audit-trail.ts';
import { auditActions, auditNote } from './audit-words.ts';
import { farmingRoles } from './role-words.ts';

export const actionOf = (event: AuditEvent) =>
  event.action ? auditActions.label(event.action) : lang('Updated', 'Imesasishwa');

export function actorOf({ actorName, actorUserId, actorRole }: AuditEvent): string {
  // Falls back from name to user id to `system`, and drops an absent role with its separator. Asha
  // with the role `accountant` reads `Asha · Accountant` in English.
  return [actorName || actorUserId || 'system', actorRole && farmingRoles.label(actorRole)].filter(Boolean).join(' · ');
}

function AuditDrawer({ entityType, entityId }: { entityType: string; entityId: string }) {
  // `work_log` becomes `work log`, and an empty type becomes `Record`. Only the English title uses
  // it.
  const kind = entityType.replaceAll('_', ' ') || 'Record';
  const entries = auditRows(entityType, entityId).map((event) => ({
    title: actionOf(event),
    time: formatDateTime(event.createdAt),
    detail: (
      <>
        <div>{actorOf(event)}</div>
        {auditNote(event.note)}
      </>
    ),
  }));
  return (
    <Drawer
      title={lang(`${kind} history`, 'Historia ya rekodi')}
      description={lang('Audit trail', 'Kumbukumbu za ukaguzi')}
    >
      <h3>{lang('Edit History', 'Historia ya Mabadiliko')}</h3>
      {entries.length > 0 ? (
        <Timeline entries={entries} />
      ) : (
        <EmptyState compact>{lang('No edit history yet.', 'Bado hakuna mabadiliko.')}</EmptyState>
      )}
    </Drawer>
  );
}

export function openAuditDrawer(entityType: string, entityId: string): void {
  void openDialog(() => <AuditDrawer entityType={entityType} entityId={entityId} />);
}
