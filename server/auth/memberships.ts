import { normalizePhone } from '#contract/phone-number.ts';
import { members } from '#server/platform/company/members.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** A member's further addresses. One signs in only once its owner has confirmed it. */
export const loginEmails = defineCollection<{ id: string; userId: string; email: string; confirmed: boolean }, 'id'>({
  name: 'login-emails',
  module: 'auth',
  noun: 'login email',
  idField: 'id',
  indexes: ['email'],
  inBackups: false,
});

/** An e-mail address in lower case, or a phone number in international form. */
export function normalIdentifier(typed: string): string {
  return typed.includes('@') ? typed.trim().toLowerCase() : normalizePhone(typed);
}

function membershipsByEmail(services: Services, email: string) {
  const byFurtherAddress = loginEmails
    .acrossTenants(services, { email, confirmed: true })
    .flatMap(({ tenantId, userId }) => members.find(forTenant(services, tenantId), userId) ?? []);
  return [...members.acrossTenants(services, { email }), ...byFurtherAddress];
}

/** A person's record in each company that knows them by this address or number. */
export function membershipsOf(services: Services, typed: string) {
  const identifier = normalIdentifier(typed);
  if (!identifier) return [];
  if (identifier.includes('@')) return membershipsByEmail(services, identifier);
  return members.acrossTenants(services, {}).filter((member) => normalizePhone(member.phone) === identifier);
}
