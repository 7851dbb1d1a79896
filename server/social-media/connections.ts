/*
 * Stores a company's social accounts, WhatsApp numbers among them, and decides which of them a
 * request may use. The channel lookups leave out disabled accounts but keep lapsed ones, while the
 * line lookups for WhatsApp demand the status 'connected'. connectLine writes the records that the
 * line lookups read. Functions that take a tenant context stay within one company; sandboxLine
 * searches across companies.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { requiredText } from '#contract/field-shapes.ts';
import type { SocialConnection } from '#contract/social-media/connection.ts';
import type { ChannelFilter, ClientScope } from '#contract/social-media/social-requests.ts';
import type { Services, TenantContext } from '#server/platform/context.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';

export interface Account extends SocialConnection {
  /**
   * Set by connectLine. Its presence is what makes an account show as a WhatsApp number.
   */
  phoneNumberId?: string;
  /**
   * For a WhatsApp number this is the sealed JSON of wabaId and accessToken. Disabling the account
   * clears it.
   */
  sealedSecret?: string;
  followers?: number;
  /** The failure text with which the sandbox refuses the next post. */
  nextRefusal?: string;
}

/**
 * Accounts stay out of backups, and their sealed secrets with them. A restored post can therefore
 * name an account that is not there, which publishPost turns into a failed post.
 */
export const connections = defineCollection<Account, 'connectionId'>({
  name: 'social-connections',
  module: 'social_media',
  noun: 'connection',
  idField: 'connectionId',
  inBackups: false,
});

/** The accounts in use, narrowed to a client brand, a network or one account. */
export function channelsInScope(
  context: TenantContext,
  { clientId, provider, connectionId }: ClientScope & ChannelFilter,
): Account[] {
  // Shutting out 'disabled', instead of asking for 'connected', keeps accounts with a lapsed grant
  // in view, so that they can be shown as expired and reconnected.
  return connections.list(context, { clientId, provider, connectionId, status: { not: 'disabled' } });
}

/**
 * Searches the scoped list instead of fetching by id, so an account that is disabled or belongs to
 * another client gets the same refusal as an unknown id.
 */
export function channelInScope(context: TenantContext, connectionId: string, { clientId }: ClientScope): Account {
  return (
    channelsInScope(context, { clientId }).find((account) => account.connectionId === connectionId) ??
    refuseAsMissing('connection')
  );
}

/** A filter for what belongs to those accounts. Unnarrowed, it keeps the history of disconnected ones too. */
export function ofChannelsInScope(
  context: TenantContext,
  { clientId, provider, connectionId }: ClientScope & ChannelFilter,
) {
  // The empty filter sets no condition, so items of disabled accounts are kept. The narrowed form
  // below asks for no status either, so it includes disabled accounts as well.
  if (!clientId && !provider && !connectionId) return {};
  return {
    connectionId: {
      in: connections.list(context, { clientId, provider, connectionId }).map((account) => account.connectionId),
    },
  };
}

/** A connected WhatsApp number. */
export interface Line {
  connectionId: string;
  phoneNumberId: string;
}

/**
 * Cuts each account down to its two ids, so the sealed secret does not travel with a line.
 */
export function connectedLines(context: TenantContext): Line[] {
  return connections
    .list(context, { provider: 'whatsapp', status: 'connected' })
    .map(({ connectionId, phoneNumberId = '' }) => ({ connectionId, phoneNumberId }));
}

/** The named number, or the company's first when none is named. */
export function findLine(
  context: TenantContext,
  named: Partial<Record<keyof Line, string | undefined>>,
): Line | undefined {
  // An id that is not named is compared with the line's own and so passes. With lines 'a' and 'b',
  // naming only connectionId 'b' gives 'b', and naming nothing gives 'a'. When both ids are named,
  // both must match the same line.
  return connectedLines(context).find(
    ({ connectionId, phoneNumberId }) =>
      connectionId === (named.connectionId ?? connectionId) && phoneNumberId === (named.phoneNumberId ?? phoneNumberId),
  );
}

/** A sandbox page has no session: the unguessable id in its address names the number. */
export function sandboxLine(services: Services, connectionId: string) {
  // The status is part of the search, so a number loses its sandbox page once it is disabled.
  const [line] = connections.acrossTenants(services, { connectionId, provider: 'whatsapp', status: 'connected' });
  return line ?? refuseAsMissing('connection');
}

export function lineLabel(phoneNumberId: string): string {
  return `WhatsApp ${phoneNumberId.slice(-4)} (sandbox)`;
}

/**
 * Trimming comes before the digit check, so ' 123 ' is accepted and kept as '123'. An empty value
 * fails the check, which is why wabaId allows '' as a separate choice.
 */
const metaId = (name: string) =>
  v.pipe(
    v.string(),
    v.trim(),
    v.digits(inBoth([`The ${name} must hold only digits.`, `${name} lazima iwe tarakimu pekee.`])),
  );

export const lineCredentials = v.object({
  phoneNumberId: metaId('Phone Number ID'),
  wabaId: v.union([v.literal(''), metaId('WABA ID')]),
  accessToken: requiredText(inBoth(['The access token is required.', 'Tokeni ya ufikiaji inahitajika.'])),
});

export function connectLine(
  context: TenantContext,
  { phoneNumberId, ...secret }: v.InferOutput<typeof lineCredentials>,
): Account {
  // The other credentials are sealed together, but phoneNumberId stays readable because lines are
  // looked up by it.
  const line = {
    provider: 'whatsapp',
    status: 'connected',
    phoneNumberId,
    sealedSecret: context.secrets.seal(JSON.stringify(secret)),
  };
  // The search ignores the status, so a disabled number comes back under its old connectionId,
  // with its history, and is not stored twice.
  const known = connections.findBy(context, { phoneNumberId });
  return known ? connections.update(context, known.connectionId, line) : connections.insert(context, line);
}
