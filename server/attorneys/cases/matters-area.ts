/*
 * Runs a case from its opening to its closing: status, client, steps, court and compliance
 * profiles, parties, staff, ethical walls and fee agreements. Routes for an existing case first
 * resolve it through `namedMatter` and hand it to a function that checks, stores and, for many
 * changes, writes to the case's timeline or the audit trail. A change of status or client reaches
 * furthest, as reminders, retainers, invoices, papers and appointments have to follow. Assignments
 * and ethical walls are kept apart: raising a wall removes the member's assignment, and a member
 * behind one cannot be assigned.
 */
import * as v from 'valibot';
import {
  assignmentInput,
  complianceInput,
  type Engagement,
  engagementInput,
  litigationInput,
  type MatterPack,
  milestonesInput,
  partyLinkInput,
  wallInput,
} from '#contract/attorneys/case-records.ts';
import {
  FEE_MODEL_WORDS,
  type Matter,
  type Milestone,
  STAFF_ROLE_WORDS,
  trustBalance,
} from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { optionalText, requiredName, shortText } from '#contract/field-shapes.ts';
import { isSameName } from '#contract/name-key.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { newId } from '#server/platform/store/ids.ts';
import { appointments } from '../bookings/appointments.ts';
import { replanReminders } from '../bookings/bookings-area.ts';
import { inSight, namedMatter, visibleMatters } from '../case-access.ts';
import {
  activities,
  assignments,
  clients,
  conflictChecks,
  documents,
  ethicalWalls,
  FIRM_AREA,
  hearings,
  matters,
  parties,
  partyLinks,
  serviceTypes,
} from '../firm-records.ts';
import { matterStatuses, partyRoles } from '../firm-terms-area.ts';
import { caseMoney, endRetainers, paidForClients, pauseRetainers, redirectDrafts } from '../money/case-invoices.ts';
import { taskLinks } from '../tasks/task-records.ts';
import { threadComments, visibleActivities } from './activities-area.ts';
import {
  compliances,
  engagements,
  filings,
  hearingReports,
  litigations,
  noteOnTimeline,
  timeline,
  trustIntents,
} from './case-file-records.ts';
import { complianceDate, datesOfCase } from './court-dates.ts';
import { cancelReminders, followClosing, planReminders, reminders } from './reminders.ts';

/**
 * An empty title passes this shape and is refused in `openMatter`. Progress is tracked unless the
 * request says otherwise.
 */
const newCaseInput = v.object({
  title: shortText,
  serviceTypeId: optionalText,
  clientId: optionalText,
  conflictCheckId: optionalText,
  trackProgress: v.optional(v.boolean(), true),
});

const titleNeeded = inBoth(['Title is required.', 'Kichwa kinahitajika.']);
/**
 * The client must be sent with every change, and an empty text takes the client off the case. A
 * status or title that is left out stays as it is.
 */
const caseChanges = v.object({
  clientId: v.string(),
  status: optionalText,
  title: v.optional(requiredName(titleNeeded)),
});

/**
 * Searches number and title together without regard to case; an empty search matches all. The list
 * is reversed before it is cut, so a limit keeps its end: of cases A to E, a limit of 2 gives E
 * and D. A limit that is missing, zero or no number cuts nothing. Only the fields named at the end
 * leave the server.
 */
function listMatters(
  context: MemberContext,
  { status, limit, q = '' }: Partial<Record<'status' | 'limit' | 'q', string>>,
): Matter[] {
  const words = q.toLowerCase();
  return visibleMatters(context, status ? { status } : {})
    .filter(({ matterNo, title }) => `${matterNo} ${title}`.toLowerCase().includes(words))
    .toReversed()
    .slice(0, Number(limit) || undefined)
    .map(({ matterId, matterNo, title, clientId, serviceTypeId, status: stored, openedAt }) => ({
      matterId,
      matterNo,
      title,
      clientId,
      serviceTypeId,
      status: stored,
      openedAt,
    }));
}

/** A case that nobody has screened waits in intake. */
function firstStatus(context: MemberContext, conflictCheckId: string | undefined): string {
  // Without a check the case waits in intake. With one, 'blocked' refuses the case outright,
  // 'potential' sends it to conflict review, and any other result opens it.
  if (!conflictCheckId) return 'intake';
  const { result } = conflictChecks.get(context, conflictCheckId);
  if (result === 'blocked')
    refuse(409, 'conflict_blocked', [
      'The conflict check blocks this case.',
      'Ukaguzi wa mgongano wa maslahi unazuia shauri hili.',
    ]);
  return result === 'potential' ? 'conflict_review' : 'open';
}

/** By its number alone: the company's administrators read the trail, and an ethical wall may stand before them. */
function auditCase(context: MemberContext, action: string, { matterId, matterNo }: Matter): void {
  recordAudit(context, { entityType: 'matter', entityId: matterId, action, summary: matterNo });
}

/**
 * Client, service and conflict check are all looked up before the insert completes, so a refusal
 * leaves no case and no timeline entry behind.
 */
function openMatter(context: MemberContext, { trackProgress, ...input }: v.InferOutput<typeof newCaseInput>): Matter {
  if (!input.title) refuse(400, 'title_required', ['Title is required.', 'Kichwa kinahitajika.']);
  const client = input.clientId ? clients.get(context, input.clientId) : undefined;
  const service = input.serviceTypeId ? serviceTypes.get(context, input.serviceTypeId) : undefined;
  // No steps are made when progress is not tracked, when no service is chosen or when the service
  // has no template.
  const steps = (trackProgress && service?.milestoneTemplate) || [];
  // The number's prefix holds the current year, so a case opened in 2031 begins with MAT-2031-.
  // Each step gets an id of its own, by which `saveSteps` recognises it later.
  const matter = matters.insert(context, {
    ...input,
    status: firstStatus(context, input.conflictCheckId),
    matterNo: nextNumber(context, `MAT-${today().slice(0, 4)}-`),
    openedAt: now().toISOString(),
    branchId: context.homeBranchId,
    crmContactId: client?.crmContactId,
    milestones: steps.map((title) => ({ milestoneId: newId('step'), title, status: 'pending' })),
  });
  // The client may see this entry, as `clientVisible` is set; entries about parties and staff are
  // made without it.
  noteOnTimeline(context, matter.matterId, {
    kind: 'update',
    title: inBoth(['Case opened', 'Shauri limefunguliwa']),
    summary: service?.name,
    clientVisible: true,
  });
  auditCase(context, 'created', matter);
  // Duty may be paid for the client before it is written down here.
  paidForClients(context);
  return matter;
}

/** A case's work follows it to its new client, who is shown nothing of what passed between the firm and the former one. */
function handOverWork(context: MemberContext, matter: Matter, clientId: string | undefined): void {
  // `matter` must be the record from before the change, since the former client is read from it.
  const { matterId, clientId: former } = matter;
  // Visibility is withdrawn only when there was a former client. A case that gets its first client
  // keeps what was already marked as visible.
  const changes = { clientId, ...(former && { clientVisible: false }) };
  for (const { documentId } of documents.list(context, { matterId })) documents.update(context, documentId, changes);
  for (const { activityId } of activities.list(context, { matterId })) activities.update(context, activityId, changes);
  for (const { id } of taskLinks.list(context, { matterId })) taskLinks.update(context, id, { clientId });
  // Gets the case as it will be, with the new client, because the stored case still names the
  // former one at this point.
  redirectDrafts(context, { ...matter, clientId });
  // What follows undoes arrangements with a former client, so a case that had none is finished
  // here.
  if (!former) return;
  endRetainers(context, matterId);
  // Only appointments with the former client move over; one with somebody else keeps its client.
  // Reminders are planned again from the updated appointment, not the old one.
  for (const { appointmentId } of appointments.list(context, { matterId, clientId: former }))
    replanReminders(context, appointments.update(context, appointmentId, { clientId }));
  // Clearing the date takes back the publication. The report itself stays.
  for (const { reportId } of hearingReports.list(context, { matterId }))
    hearingReports.update(context, reportId, { publishedAt: undefined });
  // The comments are kept and only marked as belonging to a former client's time.
  for (const { commentId } of threadComments.list(context, { matterId }))
    threadComments.update(context, commentId, { ofFormerClient: true });
}

/**
 * Changes status, client and title in one go. Status and client are looked up first, so an unknown
 * one is refused before anything is written. The side effects compare the new values with
 * `matter`, which stays the old record throughout.
 */
function changeMatter(
  context: MemberContext,
  matter: Matter,
  { clientId, status = matter.status, title = matter.title }: v.InferOutput<typeof caseChanges>,
): Matter {
  const term =
    matterStatuses.find(context, status) ??
    refuse(400, 'status_unknown', ['Choose a status from the list.', 'Chagua hali kutoka kwenye orodha.']);
  const client = clientId ? clients.get(context, clientId) : undefined;
  // A request that repeats the current status leaves no entry on the timeline.
  if (status !== matter.status) {
    const label = matterStatuses.labelOf(term);
    noteOnTimeline(context, matter.matterId, {
      kind: 'update',
      title: inBoth([`Status changed to ${label}`, `Hali imebadilika kuwa ${label}`]),
      clientVisible: true,
    });
  }
  // Taking the client off counts as a change too. Two missing clients are equal, so a case that
  // stays without one is left alone.
  if (client?.clientId !== matter.clientId) {
    // Else one client's money would pay for another.
    if (matter.clientId && trustBalance(trustIntents.list(context, { matterId: matter.matterId })) > 0)
      refuse(409, 'trust_held', [
        'This case holds its client’s money in trust. Refund it before you change the client.',
        'Shauri hili lina amana ya mteja wake. Irejeshe kabla ya kubadilisha mteja.',
      ]);
    handOverWork(context, matter, client?.clientId);
  }
  auditCase(context, 'updated', matter);
  // The CRM contact always follows the client. `openedByCheck` is dropped when the status changes,
  // but a new title or client alone leaves it.
  const changed = matters.update(context, matter.matterId, {
    status,
    title,
    clientId: client?.clientId,
    crmContactId: client?.crmContactId,
    ...(status !== matter.status && { openedByCheck: undefined }),
  });
  // Acts only when the case crosses between closed and not closed; a move between two statuses
  // that agree on this leaves the reminders alone. It comes after the update, so that whatever
  // reads the case's status finds the new one.
  if (term.closes !== matterStatuses.find(context, matter.status)?.closes) {
    followClosing(context, datesOfCase(context, matter.matterId));
    // Closing pauses the retainers. Reopening does not start them again here.
    if (term.closes) pauseRetainers(context, matter.matterId);
  }
  return changed;
}

/**
 * Replaces the case's steps with the list sent, in the order sent; a stored step that is missing
 * from it is dropped. Ids and completion times come from the stored steps and not from the
 * request.
 */
function saveSteps(context: MemberContext, matter: Matter, steps: Milestone[]) {
  // Each stored step can be claimed once. If the same id comes twice, the first step keeps it and
  // the second is treated as new.
  const unused = new Map(matter.milestones?.map((step) => [step.milestoneId, step]));
  const milestones = steps.map((step) => {
    const stored = unused.get(step.milestoneId);
    unused.delete(step.milestoneId);
    const isDone = step.status === 'done';
    // Noted only when the step was not done before, so saving the list again does not tell the
    // client twice.
    if (isDone && !stored?.completedAt)
      noteOnTimeline(context, matter.matterId, {
        kind: 'update',
        title: inBoth([`Step done: ${step.title}`, `Hatua imekamilika: ${step.title}`]),
        clientVisible: true,
      });
    // A step that stays done keeps its first completion time. One that is set back loses it, and
    // gets a new time and a new entry when it is next done.
    const completedAt = isDone ? (stored?.completedAt ?? now().toISOString()) : undefined;
    // An id that the case does not know is not accepted; the step gets a fresh one.
    return { ...step, milestoneId: stored?.milestoneId ?? newId('step'), completedAt };
  });
  matters.update(context, matter.matterId, { milestones });
  return { milestones };
}

/**
 * Uses a party the firm already has under the same name, as `isSameName` judges it, before adding
 * one. A party added this way is recorded as a person.
 */
function partyNamed(context: MemberContext, name: string | undefined) {
  if (!name) refuse(400, 'name_required', ['Name is required.', 'Jina linahitajika.']);
  const known = parties.list(context).find((party) => isSameName(party.name, name));
  return known ?? parties.insert(context, { name, kind: 'person' });
}

/**
 * An id takes precedence over a name, and a typed role label over a role key. A label the firm
 * does not have yet is added to its roles; with neither label nor key the role is 'other'.
 */
function linkParty(context: MemberContext, { matterId }: Matter, input: v.InferOutput<typeof partyLinkInput>) {
  const { partyId, name } = input.partyId ? parties.get(context, input.partyId) : partyNamed(context, input.partyName);
  const role = input.roleLabel
    ? partyRoles.findOrAdd(context, { label: input.roleLabel })
    : partyRoles.find(context, input.role || 'other');
  if (!role) refuse(400, 'party_role_unknown', ['Choose a role from the list.', 'Chagua jukumu kutoka kwenye orodha.']);
  // Case, party and role together identify a link, so one party can be on a case in two roles.
  const link = { matterId, partyId, role: role.key };
  const known = partyLinks.findBy(context, link);
  // Linking the same party in the same role again returns the existing link and adds no second
  // entry.
  if (!known) noteOnTimeline(context, matterId, { kind: 'update', title: `${partyRoles.labelOf(role)}: ${name}` });
  return known ?? partyLinks.insert(context, link);
}

/**
 * Keeps one profile for each case. The old one is removed and a new one inserted, so that fields
 * left out of the request disappear instead of lingering.
 */
function saveCompliance(context: MemberContext, { matterId }: Matter, input: v.InferOutput<typeof complianceInput>) {
  const stored = compliances.findBy(context, { matterId });
  if (stored) compliances.remove(context, stored.complianceId);
  // The day is kept while the date stays the same. If a renewal meant for the 31st stands at 28
  // February, saving the form unchanged keeps 31; a new date discards it.
  const renewalDay = stored?.renewalAt === input.renewalAt ? stored.renewalDay : undefined;
  // The former id is used again, because reminders point to the profile by it.
  const profile = compliances.insert(context, { ...input, matterId, renewalDay, complianceId: stored?.complianceId });
  // Reminders are touched only when the date moved. The old ones are cancelled before new ones are
  // planned, as both carry the same id and a later cancelling would hit the new ones.
  if (profile.renewalAt !== stored?.renewalAt) {
    cancelReminders(context, profile.complianceId, 'deadline_moved');
    planReminders(context, complianceDate(profile));
  }
  return profile;
}

/**
 * Shuts a member out of the case. The member is looked up only to make sure that there is one.
 */
function raiseWall(context: MemberContext, { matterId }: Matter, { userId, reason }: v.InferOutput<typeof wallInput>) {
  members.get(context, userId);
  if (userId === context.userId)
    refuse(409, 'wall_around_self', [
      'You cannot put yourself behind the ethical wall. Ask a colleague to do it.',
      'Huwezi kujiwekea kizuizi cha taarifa. Mwombe mwenzako afanye hivyo.',
    ]);
  // Whoever is behind the wall may not stay on the case's staff, the same rule that `assign` keeps
  // from the other side.
  for (const { id } of assignments.list(context, { matterId, userId })) assignments.remove(context, id);
  // A wall that already stands is returned as it is, with its first reason.
  return (
    ethicalWalls.findBy(context, { matterId, userId }) ?? ethicalWalls.insert(context, { matterId, userId, reason })
  );
}

/**
 * The assignment that raising the wall removed does not come back; the member has to be assigned
 * again. The lifting goes into the audit trail.
 */
function liftWall(context: MemberContext, matter: Matter, userId: string) {
  const { matterId } = matter;
  const { id } = ethicalWalls.findBy(context, { matterId, userId }) ?? refuseAsMissing('ethical wall');
  ethicalWalls.remove(context, id);
  auditCase(context, 'ethical_wall_lifted', matter);
  return { ok: true };
}

/** The party stays in the firm's list and on its other cases. */
function unlinkParty(context: MemberContext, matter: Matter, partyId: string, role: string) {
  // The role is part of the search, since the party may be on the case in another role as well,
  // and that link must stay.
  const { matterId } = matter;
  const { id } = partyLinks.findBy(context, { matterId, partyId, role }) ?? refuseAsMissing('party link');
  partyLinks.remove(context, id);
  auditCase(context, 'party_removed', matter);
  return { ok: true };
}

/**
 * Puts a member on the case's staff, or changes the role of one who is there already: a member has
 * at most one assignment through here. A wall has to be lifted first.
 */
function assign(context: MemberContext, { matterId }: Matter, { userId, role }: v.InferOutput<typeof assignmentInput>) {
  const { fullName } = members.get(context, userId);
  if (ethicalWalls.findBy(context, { matterId, userId }))
    refuse(409, 'member_behind_wall', [
      `${fullName} is behind this case’s ethical wall.`,
      `${fullName} amewekewa kizuizi cha taarifa kwenye shauri hili.`,
    ]);
  const stored = assignments.findBy(context, { matterId, userId });
  // The role's words are put in lower case because they stand in the middle of a sentence.
  const [english, swahili] = STAFF_ROLE_WORDS[role].map((word) => word.toLowerCase());
  noteOnTimeline(context, matterId, {
    kind: 'update',
    title: inBoth([`${fullName} assigned as ${english}`, `${fullName} amepangwa kuwa ${swahili}`]),
  });
  return stored
    ? assignments.update(context, stored.id, { role })
    : assignments.insert(context, { matterId, userId, role });
}

/** The colleague may still open the case, which an ethical wall prevents. */
function unassign(context: MemberContext, matter: Matter, userId: string) {
  // The case's staff list loses the member, and the audit trail records it; an assignment that
  // does not exist is refused as missing.
  const { matterId } = matter;
  const { id } = assignments.findBy(context, { matterId, userId }) ?? refuseAsMissing('assignment');
  assignments.remove(context, id);
  auditCase(context, 'staff_removed', matter);
  return { ok: true };
}

/**
 * Searches by case as well as by id, so an engagement cannot be changed through the address of
 * another case.
 */
function changeEngagement(context: MemberContext, matterId: string, id: string, terms: Engagement): Engagement {
  const stored = engagements.findBy(context, { id, matterId }) ?? refuseAsMissing('engagement');
  // An update leaves alone what it is not given, so optional terms are first set to nothing and
  // then overlaid with those sent. A stored retainer of 500,000 is gone if the new terms name
  // none.
  const emptied = { notes: undefined, documentRef: undefined, retainerAmountTzs: undefined };
  return engagements.update(context, stored.id, { ...emptied, ...terms });
}

/**
 * Gathers all that the case page shows in one answer. Hearings are sorted by the date they take
 * place, most other lists by newest entry. A link whose party is not found stays in the list
 * without a name. The caller must have resolved the case through `namedMatter`, since most lists
 * here are filtered by the case alone.
 */
function packOf(context: MemberContext, detail: Matter): MatterPack {
  const { matterId } = detail;
  const ofCase = { matterId };
  const newestFirst = { descending: true };
  return {
    detail,
    parties: partyLinks
      .list(context, ofCase, newestFirst)
      .map((link) => ({ ...link, name: parties.find(context, link.partyId)?.name })),
    litigation: litigations.find(context, matterId),
    compliance: compliances.findBy(context, ofCase),
    hearings: hearings.list(context, ofCase, { orderBy: 'scheduledAt', descending: true }),
    hearingReports: hearingReports.list(context, ofCase, newestFirst),
    filings: filings.list(context, ofCase, newestFirst),
    reminders: reminders.list(context, ofCase, newestFirst),
    activities: visibleActivities(context, ofCase),
    timeline: timeline.list(context, ofCase, newestFirst),
    engagements: engagements.list(context, ofCase, newestFirst),
    documents: documents.list(context, ofCase, newestFirst),
    ethicalWalls: ethicalWalls.list(context, ofCase),
    assignments: assignments.list(context, ofCase),
    ...caseMoney(context, matterId),
  };
}

const { right } = firmRoles;
/**
 * The usual right for changing a case. Compliance, parties and engagements ask for rights of their
 * own, and the reading routes name none but are limited to the cases a member can see.
 */
const permission = right('matters.write');

export const mattersArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/matters', (context) => ({ matters: listMatters(context, context.query) })),
    serve('GET /attorneys/matter-parties', (context) => ({ links: partyLinks.list(context).filter(inSight(context)) })),
    serve('GET /attorneys/matters/:matterId/pack', (context) => packOf(context, namedMatter(context))),
    serve('POST /attorneys/matters', { body: newCaseInput, permission }, (context) =>
      openMatter(context, context.body),
    ),
    serve('PATCH /attorneys/matters/:matterId', { body: caseChanges, permission }, (context) =>
      changeMatter(context, namedMatter(context), context.body),
    ),
    serve('PUT /attorneys/matters/:matterId/milestones', { body: milestonesInput, permission }, (context) =>
      saveSteps(context, namedMatter(context), context.body.milestones),
    ),
    serve('PUT /attorneys/matters/:matterId/litigation', { body: litigationInput, permission }, (context) => {
      const { matterId } = namedMatter(context);
      // Litigation profiles are keyed by the case itself, so the old one has to go before the new
      // one is inserted. Replacing it also clears what the new one leaves out.
      if (litigations.find(context, matterId)) litigations.remove(context, matterId);
      return litigations.insert(context, { ...context.body, matterId });
    }),
    serve(
      'PUT /attorneys/matters/:matterId/compliance',
      { body: complianceInput, permission: right('compliance.write') },
      (context) => saveCompliance(context, namedMatter(context), context.body),
    ),
    serve(
      'POST /attorneys/matters/:matterId/parties',
      { body: partyLinkInput, permission: right('parties.write') },
      (context) => linkParty(context, namedMatter(context), context.body),
    ),
    serve('POST /attorneys/matters/:matterId/ethical-walls', { body: wallInput, permission }, (context) =>
      raiseWall(context, namedMatter(context), context.body),
    ),
    serve('DELETE /attorneys/matters/:matterId/ethical-walls/:userId', { permission }, (context) =>
      liftWall(context, namedMatter(context), context.params.userId),
    ),
    serve('DELETE /attorneys/matters/:matterId/parties/:partyId', { permission: right('parties.write') }, (context) =>
      unlinkParty(context, namedMatter(context), context.params.partyId, context.query.role ?? ''),
    ),
    serve('POST /attorneys/matters/:matterId/assignments', { body: assignmentInput, permission }, (context) =>
      assign(context, namedMatter(context), context.body),
    ),
    serve('DELETE /attorneys/matters/:matterId/assignments/:userId', { permission }, (context) =>
      unassign(context, namedMatter(context), context.params.userId),
    ),
    serve(
      'POST /attorneys/matters/:matterId/engagements',
      { body: engagementInput, permission: right('engagements.write') },
      (context) => {
        const { matterId } = namedMatter(context);
        // The fee model's words are joined into a sentence, hence the lower case.
        const [english, swahili] = FEE_MODEL_WORDS[context.body.feeModel].map((word) => word.toLowerCase());
        noteOnTimeline(context, matterId, {
          kind: 'note',
          title: inBoth([`Engagement recorded: ${english} fee`, `Mkataba wa ada umerekodiwa: ${swahili}`]),
        });
        return engagements.insert(context, { ...context.body, matterId });
      },
    ),
    serve(
      'PUT /attorneys/matters/:matterId/engagements/:engagementId',
      { body: engagementInput, permission: right('engagements.write') },
      (context) => {
        const { matterId } = namedMatter(context);
        // The path's case is set after the body, so the terms cannot move the engagement to
        // another case.
        return changeEngagement(context, matterId, context.params.engagementId, { ...context.body, matterId });
      },
    ),
  ],
});
