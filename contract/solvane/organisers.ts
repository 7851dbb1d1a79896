export interface Committee {
  id: string;
  name: string;
  /** A working committee, or the event's leaders. */
  kind: 'kamati' | 'viongozi';
}

export interface NewCommitteeMember {
  fullName: string;
  phone: string;
  guestId?: string;
  /** A preset position. One typed by hand is the `roleTitle`; a member has one of the two at most. */
  position?: string;
  roleTitle?: string;
  subRole?: string;
  isEventLeader?: boolean;
}

export interface CommitteeMember extends NewCommitteeMember {
  id: string;
  committeeId: string;
}

export interface EventAdmin {
  id: string;
  userId?: string;
  displayName?: string;
  email?: string;
  phone?: string;
  role?: string;
}

export const PLAIN_MEMBER = 'mjumbe';

export function isCommitteeLeader({ isEventLeader, position, roleTitle }: CommitteeMember): boolean {
  return Boolean(isEventLeader || roleTitle || (position && position !== PLAIN_MEMBER));
}
