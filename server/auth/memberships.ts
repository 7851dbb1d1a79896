import { normalizePhone } from '#contract/phone-number.ts';
import { members } from '#server/platform/company/members.ts';
import type { Services } from '#server/platform/context.ts';

/** An e-mail address in lower case, or a phone number in international form. */
export function normalIdentifier(typed: string): string {
  return typed.includes('@') ? typed.trim().toLowerCase() : normalizePhone(typed);
}

/** A person's record in each company that knows them by this address or number. */
export function membershipsOf(services: Services, typed: string) {
  const identifier = normalIdentifier(typed);
  if (!identifier) return [];
  if (identifier.includes('@')) return members.acrossTenants(services, { email: identifier });
  return members.acrossTenants(services, {}).filter((member) => normalizePhone(member.phone) === identifier);
}
