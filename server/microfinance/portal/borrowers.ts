/*
 * Handles a client's access to the borrower portal: sessions, passwords, hand-over codes and the
 * view of their own record. A client's id is the subject of every token and the key of the
 * password, which is how a password change finds the sessions to end. The context helpers decide
 * under whose name a portal action is recorded.
 */
import * as v from 'valibot';
import { DAY_MS, MINUTE_MS } from '#contract/durations.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import {
  type Borrower,
  type PortalLoginResult,
  SHORTEST_PORTAL_PASSWORD,
} from '#contract/microfinance/portal/borrower-portal.ts';
import { setPassword } from '#server/auth/passwords.ts';
import { issueToken, tokenGrants } from '#server/platform/company/tokens.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { definePortal, type PortalContext } from '#server/platform/portal.ts';
import { refuse } from '#server/platform/refuse.ts';
import { logChange } from '../change-log.ts';
import { institutionName } from '../client-messages.ts';
import { clientInput } from '../clients/client-input.ts';
import { clients, groups } from '../records.ts';

export const SESSION_MS = DAY_MS;
export const SWITCH_TOKEN = 'borrower-switch';
/**
 * Marks a token as a hand-over code, so whatever exchanges the code must ask for this same kind.
 */
export const HAND_OVER_CODE = 'borrower-hand-over';

export const borrowers = definePortal({ kind: 'borrower', subjects: clients, lifetimeMs: SESSION_MS });

/** All that a borrower may say about themselves: never a status, a branch or an officer. */
export const kycInput = v.object({
  ...v.omit(clientInput, ['branchId', 'loanOfficerUserId']).entries,
  photoUrl: v.nullish(v.string()),
  crbConsentGiven: v.boolean(),
});

/**
 * Caps the length only. The minimum is checked by `requireLongEnough`, which refuses with a
 * message in both languages.
 */
export const portalPassword = v.pipe(v.string(), v.maxLength(1024));

/** The lender's own notes on a client, such as a risk rating, stay with the lender. */
export function asBorrower(context: TenantContext, client: Client): Borrower {
  const group = groups.find(context, client.groupId);
  // Works as an allow list: a field added to the client stays hidden unless `kycInput` or the list
  // of names below has it. The photo's address comes later in order to replace the copied one, so
  // `/api/mf/media/a.jpg` becomes `/api/mf/client-portal/photo/a.jpg`.
  return {
    ...Object.fromEntries(Object.entries(client).filter(([field]) => field in kycInput.entries)),
    ...only(client, 'clientId', 'clientNumber', 'status', 'onboardedAt', 'firstName', 'lastName', 'phoneNumber'),
    photoUrl: client.photoUrl?.replace('/api/mf/media/', '/api/mf/client-portal/photo/'),
    tenantId: context.tenantId,
    institutionName: institutionName(context),
    group: group && { groupName: group.groupName, groupNumber: group.groupNumber },
  };
}

export function openSession(context: TenantContext, client: Client): PortalLoginResult {
  return { token: borrowers.signIn(context, client.clientId).token, client: asBorrower(context, client) };
}

/**
 * Returns a copy, so the caller's context keeps its own user. The prefix tells a client's id from
 * a member's in the records.
 */
export const asClient = (context: TenantContext, { clientId }: Client): TenantContext => ({
  ...context,
  userId: `client:${clientId}`,
});

/** For the audit trail: the member who opened the portal as the client, else the client. */
export function asAuthor(context: PortalContext<Client>): TenantContext {
  const userId = context.grant.openedBy;
  return userId ? { ...context, userId } : asClient(context, context.subject);
}

export function requireLongEnough(password: string): void {
  if (password.length >= SHORTEST_PORTAL_PASSWORD) return;
  refuse(400, 'password_too_short', [
    `Password must be at least ${SHORTEST_PORTAL_PASSWORD} characters`,
    `Nenosiri lazima liwe na angalau herufi ${SHORTEST_PORTAL_PASSWORD}`,
  ]);
}

export function endPortalSessions(context: TenantContext, clientId: string, keptTokenHash?: string): void {
  // Not narrowed by kind, so it covers every grant listed for the client. Without `keptTokenHash`
  // no hash matches, and all of them are removed.
  for (const { tokenHash } of tokenGrants.list(context, { subjectId: clientId })) {
    if (tokenHash !== keptTokenHash) tokenGrants.remove(context, tokenHash);
  }
}

/** Ends whatever the old password opened, but for the session that asks. */
export function setPortalPassword(
  context: TenantContext,
  client: Client,
  password: string,
  keptTokenHash?: string,
): void {
  // Checked first, so that a refused password leaves the old one and its sessions in place.
  requireLongEnough(password);
  setPassword(context, client.clientId, password);
  endPortalSessions(context, client.clientId, keptTokenHash);
  // Before and after are the same record: the entry tells that a password was set, and shows no
  // changed field.
  logChange(context, clients, { action: 'portal_password_set', before: client, after: client });
}

/** A code that `consume-sso` exchanges for the borrower's session, once and within two minutes. */
export function issueHandOverCode(context: TenantContext, clientId: string): string {
  return issueToken(context, clientId, { kind: HAND_OVER_CODE, lifetimeMs: 2 * MINUTE_MS }).token;
}
