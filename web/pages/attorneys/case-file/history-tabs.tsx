/*
 * Shows the parties, the activity log and the timeline of one case, all out of the pack that the
 * tabs receive. Nothing is fetched here, and a list that the pack lacks counts as empty. Only the
 * parties tab can change something: its row action asks for confirmation and then deletes the
 * link. The timeline alone keeps state, namely how many entries are on show.
 */
import { useState } from 'preact/hooks';
import type { MatterPack } from '#contract/attorneys/case-records.ts';
import type { MatterPartyLink } from '#contract/attorneys/matter.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may, roleView } from '../access.ts';
import { ActivityTable } from '../activity/activity-table.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { partyRoleTerms } from '../labels/own-terms.ts';
import { canSeeAllFieldLog } from '../roles/role-view.ts';
import { EmptyTab, type TabProps } from './case-actions.tsx';
import { timelineKinds } from './case-terms.ts';

function unlinkAction({ partyId, role, name }: MatterPartyLink, { detail: { matterId } }: MatterPack): Action {
  return {
    label: WORDS.remove(),
    danger: true,
    // Nothing is sent when the menu is built. The request belongs to the run, which carries its
    // own confirmation.
    run: () =>
      runRequest({
        confirm: {
          message: lang(
            `Remove ${shownName(name)} from this case? The party’s other cases stay as they are.`,
            `Ondoa ${shownName(name)} kwenye shauri hili? Mashauri yake mengine hayabadiliki.`,
          ),
          danger: true,
        },
        // The role goes along because it is part of what identifies a link: the same party may
        // stand in one case under two roles, and only the chosen one is meant.
        request: () =>
          firm.call('DELETE /attorneys/matters/:matterId/parties/:partyId', {
            params: { matterId, partyId },
            query: { role },
          }),
        success: lang('Party removed from the case', 'Mhusika ameondolewa kwenye shauri'),
        failure: firmFailure(),
      }),
  };
}

/**
 * The row key joins party and role, since the party's id alone would repeat for somebody linked
 * twice. Without `parties.write` the row gets false in place of the action.
 */
export function PartiesTab({ pack }: TabProps) {
  return (
    <RecordList<MatterPartyLink>
      source={pack.parties ?? []}
      rowKey={({ partyId, role }) => `${partyId} ${role}`}
      search={false}
      empty={
        <EmptyTab pack={pack} tab="parties">
          {lang('No parties linked to this case yet', 'Bado hakuna wahusika kwenye shauri hili')}
        </EmptyTab>
      }
      columns={[
        textColumn(WORDS.name(), (link) => shownName(link.name), { strong: true }),
        badgeColumn(lang('Role', 'Nafasi'), (link) => partyRoleTerms.look(link.role)),
      ]}
      rowActions={(link) => [may('parties.write') && unlinkAction(link, pack)]}
    />
  );
}

export function ActivityTab({ pack }: TabProps) {
  // Whoever sees only their own entries can't be told that nothing was logged at all, so the
  // wording follows the role.
  const empty = canSeeAllFieldLog(roleView.value)
    ? lang('No activity logged yet', 'Bado hakuna shughuli iliyorekodiwa')
    : lang('You have not logged activity on this file yet', 'Bado hujarekodi shughuli kwenye faili hili');
  return (
    <ActivityTable
      inCase
      source={pack.activities ?? []}
      empty={
        <EmptyTab pack={pack} tab="activity">
          {empty}
        </EmptyTab>
      }
    />
  );
}

/**
 * Serves both as the first count and as the step of the button.
 */
const TIMELINE_PAGE = 20;

export function TimelineTab({ pack: { timeline = [] } }: TabProps) {
  // The hook has to stay above the early return, because hooks must run in the same order on each
  // render.
  const [shown, setShown] = useState(TIMELINE_PAGE);
  if (timeline.length === 0) return <EmptyState>{lang('No timeline entries', 'Hakuna historia')}</EmptyState>;
  // Cuts before mapping, so only visible entries are built. With 45 items the tab shows 20, then
  // 40, then all 45, and the button goes once `shown` is 60. The order is that of the pack,
  // nothing sorts it here.
  const entries = timeline.slice(0, shown).map((item) => ({
    title: (
      <>
        {shownName(item.title) || '—'}{' '}
        {item.clientVisible && <Badge tone="success">✓ {lang('Client visible', 'Mteja anaona')}</Badge>}
      </>
    ),
    time: dotted(formatDateTime(item.occurredAt), timelineKinds.label(item.kind)),
    detail: shownName(item.summary),
    tone: timelineKinds.look(item.kind).tone,
  }));
  return (
    <>
      <Timeline entries={entries} />
      {timeline.length > shown && (
        <Button onClick={() => setShown(shown + TIMELINE_PAGE)}>{lang('Show earlier', 'Onyesha ya awali')}</Button>
      )}
    </>
  );
}
