/*
 * Holds the words for roles and meeting days, and translates between two views of a role: a group
 * has one field for each office, while a member has one role.
 */
import { GROUP_ROLES, type GroupRole } from '#contract/microfinance/clients/client-requests.ts';
import { type Group, OFFICE_FIELDS } from '#contract/microfinance/clients/client.ts';
import { dotted } from '#core/dotted.ts';
import { frequencies } from '#features/microfinance/terms.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const groupRoles = vocabulary({
  member: ['Member', 'Mwanachama'],
  chairperson: ['Chairperson', 'Mwenyekiti', 'highlight'],
  secretary: ['Secretary', 'Katibu', 'info'],
  treasurer: ['Treasurer', 'Mweka Hazina', 'info'],
});

export const meetingDays = vocabulary({
  monday: ['Monday', 'Jumatatu'],
  tuesday: ['Tuesday', 'Jumanne'],
  wednesday: ['Wednesday', 'Jumatano'],
  thursday: ['Thursday', 'Alhamisi'],
  friday: ['Friday', 'Ijumaa'],
  saturday: ['Saturday', 'Jumamosi'],
  sunday: ['Sunday', 'Jumapili'],
});

export const OFFICES = Object.values(OFFICE_FIELDS);
type Office = (typeof OFFICES)[number];
export type Offices = Record<Office, string>;

export function roleIn(offices: { [Name in Office]?: string | null }, clientId: string): GroupRole {
  // A plain member has no office field, so that role is skipped and serves as the answer when no
  // office matches.
  return GROUP_ROLES.find((role) => role !== 'member' && offices[OFFICE_FIELDS[role]] === clientId) ?? 'member';
}

/** An office has one holder, and a member one role. */
export function withRole(offices: Offices, clientId: string, role: GroupRole): Offices {
  const next = { ...offices };
  // Clearing must come before setting, or the new office would be emptied again. If A is
  // chairperson and B secretary, making A secretary empties the chair and replaces B. The copy
  // leaves the caller's offices unchanged.
  for (const office of OFFICES) if (next[office] === clientId) next[office] = '';
  if (role !== 'member') next[OFFICE_FIELDS[role]] = clientId;
  return next;
}

export function meetingTime({ meetingFrequency, meetingDay }: Group): string {
  return dotted(meetingFrequency && frequencies.label(meetingFrequency), meetingDay && meetingDays.label(meetingDay));
}
