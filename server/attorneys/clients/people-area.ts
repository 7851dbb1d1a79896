/*
 * Serves the firm's clients and the other parties it deals with. Requests are checked against the
 * input shapes, then listed, saved or gathered into a profile. One route both creates and changes
 * clients, while parties have a route for each. The remaining routes show a client's files and
 * give access to the client portal, through a staff view, a progress link or an invitation.
 */
import * as v from 'valibot';
import { portalInviteInput } from '#contract/attorneys/case-records.ts';
import type { ClientProfile } from '#contract/attorneys/client-requests.ts';
import type { ConflictCheck } from '#contract/attorneys/firm.ts';
import { isOpenCase } from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { emailAddress, optionalLongText, shortText } from '#contract/field-shapes.ts';
import { contacts } from '#server/crm/contacts.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditChange } from '#server/platform/audit.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { getMatter, visibleMatters } from '../case-access.ts';
import { clientCandidate, findConflicts } from '../conflicts/matching.ts';
import { clients, conflictChecks, FIRM_AREA, parties } from '../firm-records.ts';
import { followClient } from '../money/case-invoices.ts';
import { filesOfClient } from './client-files.ts';
import {
  inviteToPortal,
  mayLogInAsClient,
  requireSameContact,
  sendProgressLink,
  staffViewToken,
} from './portal-links.ts';

const kind = v.picklist(['person', 'org']);
const typed = v.optional(shortText);
/**
 * Shared by clients and parties. An empty e-mail is accepted beside a valid one, so a form can
 * send the field blank.
 */
const contactFields = {
  phone: typed,
  email: v.optional(
    v.union([v.literal(''), emailAddress], inBoth(['Not a valid email address.', 'Barua pepe si sahihi.'])),
  ),
  notes: optionalLongText,
};

/**
 * The optional clientId decides what a save does: without it a client is created, with it that
 * client is changed.
 */
const clientInput = v.object({
  ...contactFields,
  displayName: shortText,
  clientKind: kind,
  kycStatus: v.optional(v.picklist(['unknown', 'pending', 'verified', 'rejected'])),
  portalEnabled: v.optional(v.boolean()),
  contactPersonName: typed,
  clientId: typed,
  crmContactId: typed,
});

const partyInput = v.object({ ...contactFields, name: shortText, kind, tin: typed, nationalId: typed });

/**
 * The id is split off from the input, so it is not written as one of the fields.
 */
function saveClient(context: MemberContext, { clientId, ...input }: v.InferOutput<typeof clientInput>) {
  if (!input.displayName)
    refuse(400, 'display_name_required', ['Customer name is required.', 'Jina la mteja linahitajika.']);
  // The default stands before the input, so a status that was sent wins over 'unknown'. A change
  // does not set the default, so leaving the status out then does not reset it.
  if (!clientId)
    return auditChange(context, clients, 'created', clients.insert(context, { kycStatus: 'unknown', ...input }));
  // Must come before the update, so that a refusal leaves the client unchanged.
  requireSameContact(context, clientId, input);
  // Read before the update, because followClient needs the old state beside the new one.
  const before = clients.get(context, clientId);
  const after = clients.update(context, clientId, input);
  followClient(context, before, after);
  return auditChange(context, clients, 'updated', after);
}

/**
 * Hands the input back unchanged, so it can wrap the body inside the store call and stop the write
 * when the name is empty.
 */
function named<Input extends { name: string }>(input: Input): Input {
  return input.name ? input : refuse(400, 'name_required', ['Name is required.', 'Jina linahitajika.']);
}

/**
 * Turns the query's q and limit into list options. The limit arrives as text and goes through
 * pagingOf with a ceiling of 5000. Without one it stays undefined.
 */
function listing<Field extends string>({ q, limit }: { q?: string; limit?: string }, fields: Field[]) {
  return { search: { text: q, fields }, limit: limit ? pagingOf({ limit }, { most: 5000 }).limit : undefined };
}

/**
 * Cases are limited to those the member may see, and the count of open ones follows from that same
 * list.
 */
function profileOf(context: TenantContext, clientId: string): ClientProfile {
  const client = clients.get(context, clientId);
  const cases = visibleMatters(context, { clientId }).reverse();
  const linked = new Set(cases.map((matter) => matter.conflictCheckId));
  const asCandidate = [clientCandidate(client)];
  // A check concerns the client in either of two ways: it is linked to one of the visible cases,
  // or its query, matched again against this client alone, comes out other than 'clear'. A query
  // that is not an object cannot be matched again, so such a check appears only through its link.
  const concerns = ({ conflictCheckId, query }: ConflictCheck) =>
    linked.has(conflictCheckId) || (typeof query === 'object' && findConflicts(query, asCandidate).result !== 'clear');
  return {
    client,
    matters: cases,
    openMatters: cases.filter(isOpenCase).length,
    conflictChecks: conflictChecks.list(context, {}, { descending: true }).filter(concerns),
    crmContactName: contacts.find(context, client.crmContactId)?.fullName,
  };
}

const writesClients = { permission: firmRoles.right('clients.write') };
/**
 * The PATCH route takes this same full body, so a change must send the name and kind again, even
 * when only the phone is new.
 */
const writesParties = { body: partyInput, permission: firmRoles.right('parties.write') };

export const firmPeopleArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/clients', (context) => ({
      clients: clients.list(
        context,
        {},
        { ...listing(context.query, ['displayName', 'phone', 'email', 'notes']), orderBy: 'displayName' },
      ),
    })),
    serve('POST /attorneys/clients', { ...writesClients, body: clientInput }, (context) =>
      saveClient(context, context.body),
    ),
    serve('GET /attorneys/clients/:clientId/full-profile', (context) => profileOf(context, context.params.clientId)),
    serve('GET /attorneys/clients/:clientId/files', (context) => ({
      files: filesOfClient(context, clients.get(context, context.params.clientId).clientId),
    })),

    serve('POST /attorneys/clients/:clientId/portal-session', (context) => {
      // Tested before the client is looked up or a token is made.
      if (!mayLogInAsClient(context))
        refuse(403, 'permission_denied', [
          'Only an admin or partner can log in as a client.',
          'Ni msimamizi au mbia pekee anayeweza kuingia kama mteja.',
        ]);
      return { token: staffViewToken(context, clients.get(context, context.params.clientId)) };
    }),

    // The link signs its holder in as the client, so only the client is sent it.
    serve('POST /attorneys/clients/:clientId/progress-link', writesClients, (context) => {
      // The client is read by the id in the path, and the link is sent for that record, not for
      // contact details taken from the request.
      const client = clients.get(context, context.params.clientId);
      return { progressLink: sendProgressLink(context, client) };
    }),
    serve('POST /attorneys/matters/:matterId/portal-invite', { ...writesClients, body: portalInviteInput }, (context) =>
      inviteToPortal(context, getMatter(context, context.params.matterId), context.body),
    ),

    serve('GET /attorneys/parties', (context) => ({
      parties: parties.list(
        context,
        {},
        { ...listing(context.query, ['name', 'phone', 'tin', 'email', 'nationalId', 'notes']), orderBy: 'name' },
      ),
    })),
    serve('POST /attorneys/parties', writesParties, (context) =>
      reply(201, parties.insert(context, named(context.body))),
    ),
    serve('PATCH /attorneys/parties/:partyId', writesParties, (context) =>
      parties.update(context, context.params.partyId, named(context.body)),
    ),
  ],
});
