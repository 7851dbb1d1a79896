/*
 * Shows conflict checks and lets members with the conflict.write permission change their result.
 * ConflictHistory lists the shared conflictChecks with a filter by result, and ConflictResult
 * shows one check as a card with its matches. Both take their buttons from decisions, which hands
 * the chosen result to disposeConflict to be sent to the server.
 */
import type { ConflictCheck } from '#contract/attorneys/firm.ts';
import type { BodyOf } from '#contract/requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../access.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { ConflictMatches } from './conflict-matches.tsx';
import { conflictChecks, resultLook, resultOf, resultOptions, screenedText } from './conflict-terms.ts';

/**
 * Taken from the request's own type, so the choices offered below cannot drift from what the
 * request accepts.
 */
type Decision = BodyOf<'PATCH /attorneys/conflict-checks/:conflictCheckId'>['result'];

async function disposeConflict({ conflictCheckId }: ConflictCheck, result: Decision) {
  // Set inside send, before the request starts, so it tells whether the question led to a request
  // at all. A request that failed there still counts as tried and is not repeated without its
  // reason by the last step.
  let isTried = false;
  function send(dispositionNotes: string) {
    isTried = true;
    return firm.call('PATCH /attorneys/conflict-checks/:conflictCheckId', {
      params: { conflictCheckId },
      body: { result, ...textsToSend({ dispositionNotes }) },
    });
  }
  const outcome = {
    success: lang('Conflict disposition saved', 'Uamuzi wa mgongano wa maslahi umehifadhiwa'),
    failure: firmFailure(),
  };
  // Only a block asks for a reason. The other results skip the question, leave isTried false and
  // are sent by the last step with an empty note.
  if (result === 'blocked') {
    const question = lang('Why is this blocked? (optional)', 'Kwa nini imezuiwa? (si lazima)');
    await askAndSend({ question, optional: true, request: send, ...outcome });
  }
  // Cancelling the question only leaves the reason out.
  if (!isTried) await runRequest({ request: () => send(''), ...outcome });
}

/**
 * Gives the buttons for a check, and none without the permission, so callers can add the answer to
 * their own actions without asking again.
 */
function decisions(check: ConflictCheck): Action[] {
  if (!may('conflict.write')) return [];
  const labels: [Decision, string][] = [
    ['clear', lang('Mark clear', 'Weka kuwa hakuna mgongano')],
    ['potential', lang('Keep under review', 'Endelea kukagua')],
    ['blocked', lang('Block', 'Zuia')],
  ];
  // The present result is not offered again: a check at "potential" gets "Mark clear" and "Block".
  // A check without a result reads as clear in resultOf, so it gets the other two.
  return labels
    .filter(([result]) => result !== resultOf(check))
    .map(([result, label]) => ({ label, danger: result === 'blocked', run: () => disposeConflict(check, result) }));
}

export function ConflictResult({ check }: { check: ConflictCheck }) {
  const { label, tone } = resultLook(check);
  return (
    <Card
      title={screenedText(check)}
      description={dotted(formatDateTime(check.createdAt ?? check.checkedAt), check.dispositionNotes)}
      actions={<Badge tone={tone}>{label}</Badge>}
    >
      <ConflictMatches check={check} />
      <ActionButtons actions={decisions(check)} inline={2} />
    </Card>
  );
}

/**
 * Leaves it to the caller how a check is opened; a click on the row and the view action both end
 * in onOpen.
 */
export function ConflictHistory({ onOpen }: { onOpen: (check: ConflictCheck) => void }) {
  return (
    <RecordList<ConflictCheck>
      heading={lang('Earlier checks', 'Ukaguzi uliopita')}
      source={conflictChecks}
      rowKey={(check) => check.conflictCheckId}
      filters={[
        {
          label: lang('Result', 'Matokeo'),
          all: lang('All results', 'Matokeo yote'),
          options: resultOptions(),
          value: resultOf,
        },
      ]}
      empty={lang('No conflict checks yet.', 'Bado hakuna ukaguzi wa mgongano wa maslahi.')}
      columns={[
        textColumn(lang('Screened', 'Kilichokaguliwa'), screenedText, {
          strong: true,
          // The note given with a decision stands under the screened text, so a reason for a block
          // can be read without opening the check.
          detail: (check) => check.dispositionNotes,
        }),
        numberColumn(lang('Matches', 'Vinavyolingana'), (check) => check.matches?.length),
        dateColumn(WORDS.date(), (check) => check.createdAt ?? check.checkedAt, { withTime: true, phone: 'double' }),
        badgeColumn(lang('Result', 'Matokeo'), resultLook),
      ]}
      onRowClick={onOpen}
      rowActions={(check) => [{ label: WORDS.view(), run: () => onOpen(check) }, ...decisions(check)]}
    />
  );
}
