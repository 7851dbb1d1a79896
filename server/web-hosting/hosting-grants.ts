/*
 * Records which members of a company may use web hosting besides its admins, with one grant per
 * user because `userId` is the key.
 */
import type { AccessGrant } from '#contract/hosting/account-requests.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const hostingGrants = defineCollection<AccessGrant, 'userId'>({
  module: 'web_hosting',
  inBackups: false,
  name: 'hosting-access-grants',
  noun: 'grant',
  idField: 'userId',
});

/**
 * Admins pass without a grant, so revoking one from an admin changes nothing.
 */
export const mayUseHosting = (context: Caller): boolean =>
  isAdmin(context.member) || hostingGrants.find(context, context.member.userId) !== undefined;
