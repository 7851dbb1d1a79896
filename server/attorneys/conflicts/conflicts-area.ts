/*
 * Screens a name, phone or TIN against the firm's clients, parties and running cases, and keeps
 * the outcome as a conflict check. Screening gathers candidates, lets `findConflicts` grade them
 * and stores the query beside the result. That stored query is used again: once its check belongs
 * to a running case, later screenings treat it as a candidate. A member's decision then overwrites
 * the result and moves the cases tied to the check between `open` and `conflict_review`.
 */
import * as v from 'valibot';
import type { Screened } from '#contract/attorneys/client-requests.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { optionalLongText, shortText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { noteOnTimeline } from '../cases/case-file-records.ts';
import { clients, conflictChecks, FIRM_AREA, matters, parties, partyLinks } from '../firm-records.ts';
import { matterStatuses } from '../firm-terms-area.ts';
import { type Candidate, clientCandidate, findConflicts, plainWords, standsIn } from './matching.ts';

/**
 * Both sides of a dispute are listed, because the firm's client may be on either. A link in one of
 * these roles therefore proves no opposition until `candidates` has compared the party with the
 * case's client.
 */
const OPPOSING_ROLES = [
  'opposing',
  'plaintiff',
  'defendant',
  'applicant',
  'respondent',
  'appellant',
  'petitioner',
  'complainant',
  'accused',
  'claimant',
];

/** An opponent whom nobody has entered as a party yet: screened before the case was opened, or named in its title. */
function namedInCases(context: TenantContext, screened: Screened, clientNames: Map<string, string>): Candidate[] {
  // A status that is not found counts as running, so its cases are still screened.
  const running = matters.list(context).filter(({ status }) => !matterStatuses.find(context, status)?.closes);
  return running.flatMap(({ title, clientId = '', conflictCheckId }) => {
    const { query } = conflictChecks.find(context, conflictCheckId) ?? {};
    const named: Candidate[] = [];
    // The spread carries the earlier query's phone and TIN along, so a check made without a name
    // can still match on those.
    if (typeof query === 'object')
      named.push({ ...query, type: 'party', name: query.name ?? '', source: 'Screened for a running case' });
    // The candidate takes the screened name, not the title, so it later grades as an exact match.
    // Screening "Bahari Ltd" against "Mrisho v Bahari" yields a candidate called "Bahari Ltd".
    if (standsIn(screened.name, title))
      named.push({ type: 'party', name: screened.name ?? '', source: 'Named in the title of a running case' });
    // Drops the case's own client, who is no opponent in it. A case without a client looks up an
    // empty id, gets undefined and drops nothing.
    return named.filter(({ name }) => plainWords(name) !== clientNames.get(clientId));
  });
}

/** Walls do not count here: a hidden case is a conflict all the same. */
function candidates(context: TenantContext, screened: Screened): Candidate[] {
  const allClients = clients.list(context);
  const clientNames = new Map(allClients.map((client) => [client.clientId, plainWords(client.displayName)]));
  const clientOfCase = new Map(
    matters.list(context).map(({ matterId, clientId = '' }) => [matterId, clientNames.get(clientId)]),
  );
  // Grouped once by party, so that the loop below need not search all links again for each party.
  const sides = Map.groupBy(partyLinks.list(context, { role: { in: OPPOSING_ROLES } }), ({ partyId }) => partyId);

  // One link to another client's case is enough to oppose. A party who is plaintiff in their own
  // case and defendant in another client's case still counts as an opponent.
  const ofParties = parties.list(context).map(({ partyId, name = '', phone, tin }): Candidate => {
    // A client who is entered as the plaintiff of their own case opposes nobody of ours.
    const opposes = sides.get(partyId)?.some(({ matterId }) => clientOfCase.get(matterId) !== plainWords(name));
    return { type: 'party', name, phone, tin, opposes };
  });
  // The order matters: `findConflicts` merges a candidate that has a `source` into an earlier
  // match of the same name. Put first, the names from cases would stand as duplicates beside the
  // recorded party or client.
  return [...ofParties, ...allClients.map(clientCandidate), ...namedInCases(context, screened, clientNames)];
}

/** A case that was opened with a possible conflict waits for this decision, and waits again once it is taken back. */
function followDecision(context: TenantContext, conflictCheckId: string, isClear: boolean): void {
  // Clearing picks up the cases under review. Any other result picks up only open cases that a
  // clear decision had opened, so a case that was opened otherwise, or has since moved to another
  // status, stays where it is.
  const moved = isClear ? { status: 'conflict_review' } : { status: 'open', openedByCheck: true };
  const title = isClear
    ? inBoth(['Conflict check: clear', 'Ukaguzi wa mgongano: hakuna mgongano'])
    : inBoth(['Conflict check: no longer clear', 'Ukaguzi wa mgongano: uamuzi umebadilika']);
  for (const { matterId } of matters.list(context, { conflictCheckId, ...moved })) {
    // `openedByCheck` is the mark that a later reversal searches for. Repeating the same decision
    // finds no case in the earlier state, so it adds no second timeline note.
    matters.update(context, matterId, { status: isClear ? 'open' : 'conflict_review', openedByCheck: isClear });
    noteOnTimeline(context, matterId, { kind: 'update', title });
  }
}

const screenedInput = v.object({
  name: v.optional(shortText),
  phone: v.optional(shortText),
  tin: v.optional(shortText),
});
const decision = v.object({
  result: v.picklist(['clear', 'potential', 'blocked']),
  dispositionNotes: optionalLongText,
});
const permission = firmRoles.right('conflict.write');

export const conflictsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/conflict-checks', (context) => ({
      conflictChecks: conflictChecks.list(context, {}, { descending: true }),
    })),

    serve('POST /attorneys/conflict-checks', { body: screenedInput, permission }, (context) => {
      const query = context.body;
      // Empty names and TINs match nobody, so a check on nothing would have no ground for its
      // result.
      if (!query.name && !query.phone && !query.tin)
        refuse(400, 'conflict_query_required', [
          'Enter a name, phone, or TIN to screen.',
          'Weka jina, simu au TIN ya kukagua.',
        ]);
      // The result is a snapshot of the records at this moment. Parties and cases added later do
      // not alter it.
      return reply(201, conflictChecks.insert(context, { query, ...findConflicts(query, candidates(context, query)) }));
    }),

    serve('PATCH /attorneys/conflict-checks/:conflictCheckId', { body: decision, permission }, (context) => {
      // Notes left out are written as an empty string, so those of an earlier decision do not
      // linger beside the new result.
      const { result, dispositionNotes = '' } = context.body;
      const check = conflictChecks.update(context, context.params.conflictCheckId, { result, dispositionNotes });
      recordAudit(context, {
        entityType: 'conflict check',
        entityId: check.conflictCheckId,
        action: `marked ${result}`,
      });
      // `potential` and `blocked` have the same effect on cases: both count as not clear.
      followDecision(context, check.conflictCheckId, result === 'clear');
      return check;
    }),
  ],
});
