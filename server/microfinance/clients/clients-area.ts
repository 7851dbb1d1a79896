/*
 * Defines the client routes of the microfinance area and joins the profile and group routes to
 * them. Handlers find the client within the caller's scope, then leave registration and editing to
 * the client register. Deleting, blacklisting and sending a message have their own conditions
 * here, and a refusal comes before anything is changed or sent.
 */
import * as v from 'valibot';
import { requiredLongText, shortText } from '#contract/field-shapes.ts';
import { isClosed } from '#contract/microfinance/applications/application-rules.ts';
import { CHANNELS } from '#contract/microfinance/lending-policy.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { isLive } from '#contract/microfinance/loans/loan.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView, requireBranch } from '#server/platform/company/branch-scope.ts';
import { members } from '#server/platform/company/members.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { changeRecord } from '../change-log.ts';
import { sendText } from '../client-messages.ts';
import { loans } from '../loans/loan-records.ts';
import { applications, clients } from '../records.ts';
import { savingsAccounts } from '../savings/savings-book.ts';
import { defineTrashable } from '../trash.ts';
import { clientChanges, clientInput } from './client-input.ts';
import { editClient, presentClient, presentClients, registerClient, requireOwnIdentity } from './client-register.ts';
import { groupRoutes, leaveGroup } from './group-routes.ts';
import { profileRoutes } from './profile-routes.ts';

const LONGEST_SMS = 320;

const SEARCHED = [
  'fullName',
  'firstName',
  'lastName',
  'clientNumber',
  'phoneNumber',
  'nationalId',
  'email',
  'region',
  'district',
  'ward',
] as const;

const directMessage = v.object({
  clientId: shortText,
  phoneNumber: shortText,
  message: requiredLongText,
  channel: v.optional(v.picklist(CHANNELS), 'sms'),
});

/**
 * Checks run first and the group is left last, so a refused deletion keeps the client's membership
 * and offices. A restored client has their identity checked again, as for a new one.
 */
const trashClient = defineTrashable(clients, {
  permission: lending.right('delete_client'),
  beforeTrash(context, client) {
    const { clientId } = client;
    // Any loan counts here, even one repaid long ago.
    if (loans.count(context, { clientId }) > 0) {
      refuse(409, 'client_has_loans', [
        'A client who has had a loan stays on file.',
        'Mteja aliyewahi kuwa na mkopo hubaki kwenye kumbukumbu.',
      ]);
    }
    // Closed applications do not stand in the way, and a client without applications passes.
    if (!applications.list(context, { clientId }).every(isClosed)) {
      refuse(409, 'client_has_applications', [
        "Decide or delete this client's open applications first.",
        'Amua au futa kwanza maombi ya mteja huyu yaliyo wazi.',
      ]);
    }
    // The status is not looked at, so a closed account keeps the client on file as well.
    if (savingsAccounts.count(context, { clientId }) > 0) {
      refuse(409, 'client_has_savings', [
        'A client who has had a savings account stays on file.',
        'Mteja aliyewahi kuwa na akaunti ya akiba hubaki kwenye kumbukumbu.',
      ]);
    }
    // Offices in the group are emptied too; otherwise the group would go on naming a client who is
    // in the trash.
    leaveGroup(context, client);
  },
  afterRestore: requireOwnIdentity,
});

const reading = { permission: lending.right('open:clients') };
const managing = { permission: lending.right('manage_clients') };
const blacklisting = { permission: lending.right('blacklist'), body: v.object({ reason: requiredLongText }) };

/**
 * The staff list asks for each member whether they hold the module, by putting that member in the
 * caller's place. The role it shows is the first of the member's roles.
 */
export const lendingClientsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/clients', (context) => {
      const { search, q, limit } = context.query;
      // A limit that is missing, not a number, zero or negative becomes undefined, which means no
      // limit is passed on: `abc` gives NaN and `-5` gives 0, and both fall away. A limit of `2.7`
      // becomes 2.
      const options = {
        search: { text: search || q, fields: SEARCHED },
        limit: Math.max(0, Math.trunc(Number(limit))) || undefined,
        descending: true,
      };
      return { clients: presentClients(context, listInView(context, clients, {}, options)) };
    }),

    serve('GET /mf/clients/:clientId', (context) =>
      presentClient(context, getInScope(context, clients, context.params.clientId)),
    ),

    serve('POST /mf/clients', { ...managing, body: clientInput }, (context) => {
      // The branch that comes back from the check replaces the one in the request, so the client
      // is registered at a branch that was accepted.
      const branchId = requireBranch(context, context.body.branchId);
      return reply(201, registerClient(context, { ...context.body, branchId }));
    }),

    serve('PUT /mf/clients/:clientId', { body: clientChanges }, (context) => {
      // No permission is named on this route, because the right depends on what changes:
      // approving, lifting a blacklisting and plain editing each ask for their own.
      editClient(context, context.params.clientId, context.body);
      // An edit can write the client more than once, so the reply is read afresh from the store.
      return presentClient(context, clients.get(context, context.params.clientId));
    }),

    serve('DELETE /mf/clients/:clientId', (context) => trashClient(context, context.params.clientId)),

    serve('POST /mf/clients/:clientId/blacklist', blacklisting, (context) => {
      const { clientId, status } = getInScope(context, clients, context.params.clientId);
      // Coming off the blacklist makes a client active, which would pass the KYC by.
      if (status === 'pending_kyc')
        refuse(409, 'kyc_pending', [
          'This client still awaits KYC approval.',
          'Mteja huyu bado anasubiri KYC yake iidhinishwe.',
        ]);
      const { reason } = context.body;
      const changes = { status: 'blacklisted', blacklistReason: reason } as const;
      return changeRecord(context, clients, clientId, changes, { action: 'blacklisted', reason });
    }),

    serve('POST /mf/notifications/send-sms', { ...reading, body: directMessage }, (context) => {
      const { message, channel } = context.body;
      // The message goes to the number on file, not to the one in the request.
      const { clientId, phoneNumber } = getInScope(context, clients, context.body.clientId);
      if (channel === 'sms' && message.length > LONGEST_SMS) {
        refuse(400, 'message_too_long', [
          `An SMS holds at most ${LONGEST_SMS} characters.`,
          `SMS ina herufi ${LONGEST_SMS} au chini.`,
        ]);
      }
      // The last live loan in the list adds its number to the text, after the word Mkopo in
      // brackets. A client without a live loan gets the message as written.
      const loan = loans.list(context, { clientId }).findLast(isLive);
      sendText(context, channel, phoneNumber, loan ? `${message} (Mkopo ${loan.loanNumber})` : message);
      return { ok: true };
    }),

    serve('GET /mf/settings/staff', (context) => ({
      staff: members
        .list(context)
        .filter((member) => holdsModule({ ...context, member }, ['microfinance']))
        .map(({ userId, fullName, email, roles }) => ({ userId, name: fullName, email, role: roles[0] })),
    })),

    profileRoutes,
    groupRoutes,
  ],
});
