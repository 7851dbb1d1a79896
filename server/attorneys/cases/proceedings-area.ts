/*
 * Schedules and changes the hearings and filings of a matter, and keeps their reminders and the
 * matter's timeline in step. A route first resolves a matter or record that the member may see,
 * then hands it to one of the functions above the area. Those write the record first and derive
 * its reminded date from what was stored. When a date or its wording changes, the pending
 * reminders are cancelled before new ones are planned; the other way round, the cancelling would
 * take the new ones too. Hearings also form a chain: `followUpId` points to the next one, and
 * `nextHearingAt` repeats its time.
 */
import * as v from 'valibot';
import {
  type Filing,
  filingChanges,
  filingInput,
  type Hearing,
  hearingChanges,
  hearingInput,
} from '#contract/attorneys/case-records.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import type { Words } from '#contract/wording.ts';
import { defineArea } from '#server/platform/area.ts';
import { requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { statusWords } from '#server/platform/status-words.ts';
import { namedMatter, requireInSight } from '../case-access.ts';
import { FIRM_AREA, hearings } from '../firm-records.ts';
import { proceedingTypes } from '../firm-terms-area.ts';
import { spokenTime } from '../message-client.ts';
import { compliances, filings, noteOnTimeline } from './case-file-records.ts';
import { complianceDate, filingDate, hearingDate, hearingName } from './court-dates.ts';
import { cancelReminders, planReminders, type RemindedDate, remindNow, sendDueReminders } from './reminders.ts';
import { moveRenewalsOn } from './renewals.ts';

const { right } = firmRoles;

/**
 * A missing or empty kind is looked up as `hearing`. What gets stored is the key of the type that
 * was found, not the text that was sent, and a kind that is not on the list ends the request with
 * a 400.
 */
function knownKind(context: MemberContext, kind: string | undefined): string {
  const type = proceedingTypes.find(context, kind || 'hearing');
  return (
    type?.key ??
    refuse(400, 'proceeding_type_unknown', [
      'Choose a proceeding type from the list.',
      'Chagua aina ya kikao kutoka kwenye orodha.',
    ])
  );
}

/**
 * The summary is the outcome once there is one, and until then the time of the hearing. The entry
 * is marked as visible to the client, unlike the entries for filings below.
 */
function noteHearing(context: MemberContext, hearing: Hearing, happened: Words): void {
  const summary = hearing.outcome || spokenTime(hearing.scheduledAt);
  noteOnTimeline(context, hearing.matterId, {
    kind: 'hearing',
    title: `${hearingName(context, hearing)} ${inBoth(happened)}`,
    summary,
    clientVisible: true,
  });
}

/**
 * `matterId`, `kind` and `status` stand after the spread, so they win over anything of the same
 * name in the input.
 */
function schedule(context: MemberContext, matterId: string, input: v.InferOutput<typeof hearingInput>): Hearing {
  const hearing = hearings.insert(context, {
    ...input,
    matterId,
    kind: knownKind(context, input.kind),
    status: 'scheduled',
  });
  noteHearing(context, hearing, ['scheduled', '– tarehe imepangwa']);
  planReminders(context, hearingDate(context, hearing));
  return hearing;
}

function change(context: MemberContext, stored: Hearing, changes: Partial<Hearing>) {
  // `stored` must still hold the old values after this write, because every decision below
  // compares it with the updated record.
  const hearing = hearings.update(context, stored.hearingId, changes);
  const isMoved = hearing.scheduledAt !== stored.scheduledAt;
  // The new names turn this hearing's id and time into fields of the one before it: whichever
  // hearing has this id as its `followUpId` gets this time as its `nextHearingAt`. That write goes
  // straight to the collection and not through `change`, so the earlier hearing gets no reminders
  // or timeline entry of its own from it.
  const { matterId, hearingId: followUpId, scheduledAt: nextHearingAt } = hearing;
  // The proceeding that it follows names its date.
  if (isMoved)
    for (const { hearingId } of hearings.list(context, { matterId, followUpId }))
      hearings.update(context, hearingId, { nextHearingAt });
  // A move and a change of status share one path, and the status decides the wording. A hearing
  // that is still scheduled is noted as rescheduled; with any other status, the status itself
  // becomes the cancel reason and the title, even if the time changed as well.
  if (isMoved || hearing.status !== stored.status) {
    const isOn = hearing.status === 'scheduled';
    cancelReminders(context, hearing.hearingId, isOn ? 'proceeding_moved' : `status_${hearing.status}`);
    planReminders(context, hearingDate(context, hearing));
    noteHearing(
      context,
      hearing,
      isOn ? ['rescheduled', '– tarehe imepangwa upya'] : statusWords(hearing.status ?? ''),
    );
  } else if (hearingName(context, hearing) !== hearingName(context, stored)) {
    // The planned messages name the kind and the venue.
    cancelReminders(context, hearing.hearingId, 'details_changed');
    // Planned reminders carry a copy of the wording, so a new name reaches the client only if they
    // are planned again. The timeline gets no entry for this.
    planReminders(context, hearingDate(context, hearing));
  }
  return hearing;
}

/** A next date becomes one proceeding, however often it is saved. Correcting the date moves that proceeding. */
function update(
  context: MemberContext,
  stored: Hearing,
  { nextKind, kind, ...changes }: v.InferOutput<typeof hearingChanges>,
) {
  // `nextKind` was taken out of the changes because it describes the follow-up and not this
  // hearing. A request without a kind keeps the stored one, which is looked up in the list again.
  const hearing = change(context, stored, { ...changes, kind: knownKind(context, kind ?? stored.kind) });
  const { matterId, venue, nextHearingAt: scheduledAt } = hearing;
  // Saving the same next date again stops here, so no second follow-up arises. The check below
  // compares the times as text, which gives the right order only while both are written in the
  // same format; an equal time is refused too.
  if (!scheduledAt || scheduledAt === stored.nextHearingAt) return { hearing };
  if (scheduledAt <= hearing.scheduledAt)
    refuse(400, 'next_date_too_early', [
      'The next date must come after this proceeding.',
      'Tarehe ijayo lazima iwe baada ya kikao hiki.',
    ]);

  // The linked follow-up comes first, then any hearing of the matter at exactly that time, so one
  // entered by hand is linked and not doubled. Suppose a hearing on 3 March got a follow-up on 10
  // March: correcting the next date to 12 March moves that follow-up. If it is no longer
  // scheduled, it stays as it is and a new one is made for 12 March.
  const earlier = hearings.find(context, hearing.followUpId) ?? hearings.findBy(context, { matterId, scheduledAt });
  const followUp =
    earlier?.status === 'scheduled'
      ? change(context, earlier, { scheduledAt })
      : schedule(context, matterId, { scheduledAt, venue, kind: nextKind ?? hearing.kind });
  // The link is saved last because the follow-up's id is known only now. The next correction of
  // the date finds the follow-up through it.
  return { hearing: hearings.update(context, hearing.hearingId, { followUpId: followUp.hearingId }), followUp };
}

/** Finds what was still to be filed and is now completed: by its id, or as the same filing without a day. */
function completedFiling(context: MemberContext, matterId: string, input: v.InferOutput<typeof filingInput>) {
  const { title, type, dueAt = '', filedAt, filingId } = input;
  // Without a filing time the input describes something still to be done, so there is nothing to
  // complete and `recordFiling` inserts it.
  if (!filedAt) return undefined;
  const known = filings.list(context, { matterId });
  const named = known.find((filing) => filing.filingId === filingId);
  // The same filing time passes, so a repeated request is answered with the stored filing; only a
  // different time conflicts.
  if (named?.filedAt && named.filedAt !== filedAt) {
    refuse(409, 'already_filed', [
      'A colleague has already marked this filing as filed.',
      'Mwenzako ameshaweka kuwa wasilisho hili limewasilishwa.',
    ]);
  }
  // The id wins. Otherwise title, type and due date must all be equal, where a missing due date
  // counts the same as an empty one, and only filings that are still open are considered.
  return (
    named ??
    known.find((one) => !one.filedAt && one.title === title && one.type === type && (one.dueAt ?? '') === dueAt)
  );
}

function recordFiling(context: MemberContext, matterId: string, input: v.InferOutput<typeof filingInput>): Filing {
  const completed = completedFiling(context, matterId, input);
  // Already filed at the very same time: the request is a repeat, and returning here spares the
  // timeline a second entry.
  if (completed?.filedAt) return completed;
  // The id served only to find the filing and must not be written as one of its facts.
  const { filingId: _named, ...facts } = input;
  const { title, notes } = facts;
  noteOnTimeline(context, matterId, {
    kind: 'filing',
    title: completed ? inBoth([`Filed: ${title}`, `Limewasilishwa: ${title}`]) : title,
    summary: notes,
  });
  if (completed) {
    cancelReminders(context, completed.filingId, 'filed');
    // Empty notes keep those written when the filing was planned. No reminders are planned again,
    // since the filing is done.
    return filings.update(context, completed.filingId, { ...facts, notes: notes || completed.notes });
  }
  const filing = filings.insert(context, { ...facts, matterId });
  planReminders(context, filingDate(filing));
  return filing;
}

/**
 * Compares the derived dates and not the raw fields, so an edit that alters neither the time nor
 * the wording leaves the pending reminders alone.
 */
function changeFiling(context: MemberContext, stored: Filing, changes: v.InferOutput<typeof filingChanges>): Filing {
  const filing = filings.update(context, stored.filingId, changes);
  const [before, after] = [filingDate(stored), filingDate(filing)];
  if (after.at !== before.at || after.what !== before.what) {
    cancelReminders(context, filing.filingId, filing.filedAt ? 'filed' : 'deadline_moved');
    planReminders(context, after);
  }
  return filing;
}

/**
 * The right is checked before the record is read, and which right depends on the kind. Any kind
 * other than the two named here is treated as a hearing, and its id is looked up among the
 * hearings.
 */
function remindedDate(context: MemberContext, { kind, entityId }: { kind: string; entityId: string }): RemindedDate {
  if (kind === 'compliance_reminder') {
    requirePermission(context, right('compliance.write'));
    return complianceDate(compliances.get(context, entityId));
  }
  if (kind === 'filing_deadline_reminder') {
    requirePermission(context, right('filings.write'));
    return filingDate(filings.get(context, entityId));
  }
  requirePermission(context, right('hearings.write'));
  return hearingDate(context, hearings.get(context, entityId));
}

/**
 * The send-now route names no permission because the right it needs depends on the kind in the
 * body; `remindedDate` checks it.
 */
export const proceedingsArea = defineArea({
  ...FIRM_AREA,
  dueWork: [sendDueReminders, moveRenewalsOn],
  routes: [
    serve(
      'POST /attorneys/matters/:matterId/hearings',
      { body: hearingInput, permission: right('hearings.write') },
      (context) => schedule(context, namedMatter(context).matterId, context.body),
    ),
    serve(
      'PATCH /attorneys/hearings/:hearingId',
      { body: hearingChanges, permission: right('hearings.write') },
      (context) => {
        // The sight check runs as an argument, so it is over before `update` writes anything.
        // `followUp` stays undefined when the next date is missing or unchanged.
        const { hearing, followUp } = update(
          context,
          requireInSight(context, hearings.get(context, context.params.hearingId)),
          context.body,
        );
        return { ...hearing, followUp };
      },
    ),
    serve(
      'POST /attorneys/matters/:matterId/filings',
      { body: filingInput, permission: right('filings.write') },
      (context) => recordFiling(context, namedMatter(context).matterId, context.body),
    ),
    serve(
      'PATCH /attorneys/filings/:filingId',
      { body: filingChanges, permission: right('filings.write') },
      (context) =>
        changeFiling(context, requireInSight(context, filings.get(context, context.params.filingId)), context.body),
    ),
    serve(
      'POST /attorneys/reminders/send-now',
      { body: v.object({ kind: v.string(), entityId: v.string() }) },
      (context) => remindNow(context, requireInSight(context, remindedDate(context, context.body))),
    ),
  ],
});
