/*
 * Registers and edits clients, and works out the loan figures shown with them. An edit loads the
 * client within the caller's scope, handles a change of standing apart from other changes, and
 * checks a new identity before saving. Only after saving do the client's loans and savings follow,
 * because that step compares the record before and after. Loan counts and risk rating are worked
 * out from the loans on each read.
 */
import type * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import { type Client, clientDisplayName, type ClientFigures } from '#contract/microfinance/clients/client.ts';
import { birthDateOfNida, isNida } from '#contract/microfinance/clients/identity.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { isLive, type Loan } from '#contract/microfinance/loans/loan.ts';
import { getInScope, requireBranch } from '#server/platform/company/branch-scope.ts';
import { requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { keepClientPhoto } from '../files/stored-files.ts';
import { presentLoans } from '../loans/loan-position.ts';
import { loans } from '../loans/loan-records.ts';
import { endPortalSessions } from '../portal/borrowers.ts';
import { clients } from '../records.ts';
import type { clientChanges, clientInput } from './client-input.ts';
import { takeAlong } from './client-move.ts';

/** Beyond this many clients, reading every loan is quicker than naming each client. */
const MOST_NAMED_CLIENTS = 100;
/**
 * The limit itself does not count as high: a live loan 30 days late gives medium, one 31 days late
 * gives high.
 */
const HIGH_RISK_DAYS = 30;

/**
 * Late loans must be live, but a written-off loan makes the risk high whatever its days. Two live
 * loans, one of them 5 days late, give two active, one in arrears and medium risk; blacklisting
 * the client turns that into high.
 */
function figuresOf(client: Client, held: readonly Loan[]): ClientFigures {
  const late = held.filter((loan) => isLive(loan) && loan.daysInArrears > 0);
  const hasFailed = held.some((loan) => loan.status === 'written_off' || loan.daysInArrears > HIGH_RISK_DAYS);
  const lesserRisk = late.length > 0 ? 'medium' : 'low';
  return {
    totalLoansCount: held.length,
    activeLoansCount: held.filter(isLive).length,
    completedLoansCount: held.filter(({ status }) => status === 'completed').length,
    arrearsCount: late.length,
    riskRating: hasFailed || client.status === 'blacklisted' ? 'high' : lesserRisk,
  };
}

export function presentClients(context: TenantContext, stored: readonly Client[]): Client[] {
  const ids = stored.map(({ clientId }) => clientId);
  // Reading all loans changes nothing in the result, since each client picks out their own group
  // below.
  const held = loans.list(context, ids.length > MOST_NAMED_CLIENTS ? {} : { clientId: { in: ids } });
  const byClient = Map.groupBy(presentLoans(context, held), ({ clientId }) => clientId);
  return stored.map((client) => ({ ...client, ...figuresOf(client, byClient.get(client.clientId) ?? []) }));
}

export function presentClient(context: TenantContext, client: Client): Client {
  // One client in gives one client out, so the fallback is there for the type of an indexed read.
  return presentClients(context, [client])[0] ?? client;
}

type Identity = Pick<Client, 'nationalId' | 'nationalIdType'> & { clientId?: string };

/**
 * Refuses a malformed NIDA number and a number that another client has. A new client has no id
 * yet, so whoever holds the number counts as a twin; an existing client passes their own id and is
 * not their own twin. Without a number there is nothing to check.
 */
export function requireOwnIdentity(context: TenantContext, { clientId, nationalId, nationalIdType }: Identity): void {
  if (!nationalId) return;
  if (isNida(nationalIdType) && !birthDateOfNida(nationalId)) {
    refuse(400, 'invalid_nida', [
      'A NIDA number has 20 digits, of which the first 8 are a birth date.',
      'Namba ya NIDA ina tarakimu 20, ambazo 8 za kwanza ni tarehe ya kuzaliwa.',
    ]);
  }
  // The search goes by number alone, so the same number under another type of ID is a duplicate
  // too.
  const twin = clients.list(context, { nationalId }).find((other) => other.clientId !== clientId);
  if (twin)
    refuse(409, 'duplicate_national_id', [
      `Client ${twin.clientNumber} already has this ID number.`,
      `Mteja ${twin.clientNumber} tayari ana namba hii ya kitambulisho.`,
    ]);
}

export function fullNameOf({ firstName, middleName, lastName }: Partial<Client>): string {
  return clientDisplayName({ firstName, middleName, lastName });
}

/**
 * Name, number and standing come after the input and override it: a request that asks for `active`
 * still starts at `pending_kyc`. The identity is checked before a client number is drawn.
 */
export function registerClient(context: TenantContext, input: v.InferOutput<typeof clientInput>): Client {
  requireOwnIdentity(context, input);
  return createRecord(context, clients, {
    ...input,
    fullName: fullNameOf(input),
    clientNumber: nextNumber(context, 'CL-', 5),
    status: 'pending_kyc',
    kycStatus: 'pending',
  });
}

/** It comes as a plain update, but each way to `active` has a right of its own. */
function activate(context: MemberContext, { clientId, status, onboardedAt, kycReviewedAt }: Client): void {
  // The former status decides the right, the dates and the logged action. Coming off the blacklist
  // keeps the date of the KYC review, and an onboarding date once set is kept either way.
  const isBlacklisted = status === 'blacklisted';
  requirePermission(context, lending.right(isBlacklisted ? 'blacklist' : 'approve_kyc'));
  changeRecord(
    context,
    clients,
    clientId,
    {
      status: 'active',
      kycStatus: 'verified',
      blacklistReason: null,
      onboardedAt: onboardedAt ?? today(),
      kycReviewedAt: isBlacklisted ? kycReviewedAt : today(),
    },
    { action: isBlacklisted ? 'unblacklisted' : 'kyc_approved' },
  );
}

/** A camera photo becomes a private file, so that no list carries it. */
export function storedPhoto(context: TenantContext, clientId: string, photoUrl: string): string {
  // Only a base64 data URL matches; `data:image/jpeg;base64,/9j/4AAQ` yields `/9j/4AAQ`. Any other
  // text, such as the address of a stored file, comes back unchanged.
  const [, base64] = /^data:[^,]*;base64,(.*)$/s.exec(photoUrl) ?? [];
  if (base64 === undefined) return photoUrl;
  return keepClientPhoto(context, clientId, { name: 'photo.jpg', bytes: Buffer.from(base64, 'base64') });
}

export function editClient(context: MemberContext, clientId: string, input: v.InferOutput<typeof clientChanges>): void {
  const { status, editReason: reason, ...changes } = input;
  const client = getInScope(context, clients, clientId);
  // The status is split off from the other changes, so the general update below cannot write it.
  if (status && status !== client.status) activate(context, client);
  // A request with nothing but a status ends here, so approving a client does not take the right
  // to manage clients.
  if (Object.keys(changes).length === 0) return;

  requirePermission(context, lending.right('manage_clients'));
  // Checks need the whole client, as a request may carry one field: a new last name is joined to
  // the stored first name.
  const next = { ...client, ...changes };
  if ('nationalId' in changes || 'nationalIdType' in changes) requireOwnIdentity(context, next);
  // These values are spread after the raw changes and replace them. An empty branch falls back to
  // the present one, so a client does not lose their branch.
  const kept = {
    fullName: fullNameOf(next),
    branchId: requireBranch(context, changes.branchId || client.branchId),
    ...(changes.photoUrl && { photoUrl: storedPhoto(context, clientId, changes.photoUrl) }),
  };
  const changed = changeRecord(context, clients, clientId, { ...changes, ...kept }, { reason });
  takeAlong(context, client, changed, { reason });
  // Whoever the wrong number belongs to is out of the portal.
  if (changed.phoneNumber !== client.phoneNumber) endPortalSessions(context, clientId);
}
