/*
 * Turns the person who recorded or holds a payment into a name, a form value or a list entry. In a
 * form a holder is one text with a prefix: g: for a guest, u: for a user, n: for a bare name.
 * holderKey builds that text, holderItems offers entries with the same kind of values, and
 * holderPatch splits a chosen one back into the fields to send.
 */
import { formatPhone } from '#contract/phone-number.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import {
  type CommitteeMember,
  type EventAdmin,
  isCommitteeLeader,
  PLAIN_MEMBER,
} from '#contract/solvane/organisers.ts';
import type { Holder, Payment } from '#contract/solvane/payment.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { actingUserId, memberName } from '#core/session/session-store.ts';
import type { Option } from '#ui/form/options/options.ts';
import { positions, solvaneRoleLabel } from '../committees/roles.ts';
import { eventAdmins } from '../event-data.ts';

type GuestsById = ReadonlyMap<string, Guest>;

/** A text that is, or looks like, a user's id is no name. */
function isUsable(name: string, userId: string): boolean {
  return name.trim() !== '' && name !== userId && !name.startsWith('user-');
}

/**
 * The name stored with the payment wins over the admin's current one. Next come the loaded admin's
 * name, phone or email, then the session's own name if this is the acting user. The result may be
 * empty, so callers need their own wording for that.
 */
function userName(userId = '', frozenName = ''): string {
  if (isUsable(frozenName, userId)) return frozenName;
  if (!userId) return '';
  const admin = eventAdmins.data?.find((member) => member.userId === userId);
  const current = admin?.displayName || admin?.phone || admin?.email || '';
  if (isUsable(current, userId)) return current;
  return (userId === actingUserId() && memberName()) || (frozenName === userId ? '' : frozenName);
}

export const paymentRecorderName = (payment: Payment) => userName(payment.recordedByUserId, payment.recordedByName);

export function paymentCollectorName(payment: Holder, guests: GuestsById): string {
  return (
    guests.get(payment.collectorGuestId ?? '')?.fullName || userName(payment.collectorUserId, payment.collectorName)
  );
}

/**
 * Guest goes before user and user before name, so a holder with several fields set still gives one
 * key. The name ' Treasurer ' gives 'n:Treasurer'.
 */
export function holderKey({ collectorGuestId, collectorUserId, collectorName }: Holder): string {
  if (collectorGuestId) return `g:${collectorGuestId}`;
  if (collectorUserId) return `u:${collectorUserId}`;
  return collectorName?.trim() ? `n:${collectorName.trim()}` : '';
}

/** Empty unless the holder was changed, so that correcting an amount never wipes one. */
export function holderPatch(key: string, before = ''): Holder {
  if (key === before) return {};
  const value = key.slice(2);
  if (key.startsWith('g:')) return { collectorGuestId: value };
  if (key.startsWith('u:')) return { collectorUserId: value };
  if (key.startsWith('n:')) return { collectorName: value };
  // A cleared picker sends three empty texts, unlike the empty object that stands for no change.
  return { collectorGuestId: '', collectorUserId: '', collectorName: '' };
}

/**
 * The last nine digits make local and international forms equal: '0700 000 000' and '+255 700 000
 * 000' both give '700000000'.
 */
const subscriberDigits = (phone = '') => phone.replace(/\D/g, '').slice(-9);

/** Committee leaders and the event's admins. Someone who is both is listed once, with both roles. */
export function holderItems(
  members: readonly CommitteeMember[],
  admins: readonly EventAdmin[],
  guests: GuestsById,
): Option[] {
  const items = new Map<string, Option>();
  const leadersByPhone = new Map<string, Option>();
  for (const member of members.filter(isCommitteeLeader)) {
    const guest = guests.get(member.guestId ?? '');
    const value = holderKey({ collectorGuestId: member.guestId, collectorName: member.fullName });
    // Someone who leads two committees keeps the entry and role of the first one met.
    if (!value || items.has(value)) continue;
    const hasOffice = member.position && member.position !== PLAIN_MEMBER;
    const sub = hasOffice ? positions.label(member.position) : lang('Leader', 'Kiongozi');
    const item = { value, label: guest?.fullName || member.fullName, sub };
    items.set(value, item);
    leadersByPhone.set(subscriberDigits(guest?.phone || member.phone), item);
  }
  // Leaders without a phone share the empty key; left in, it would merge an admin without a phone
  // into one of them.
  leadersByPhone.delete('');

  for (const { userId, displayName, phone, email, role } of admins) {
    const leader = leadersByPhone.get(subscriberDigits(phone));
    const value = `u:${userId}`;
    // The map of items holds this same object, so the new sub shows in the list. The value stays
    // the leader's, so such a person is stored as a guest or a name and not as a user.
    if (leader) leader.sub = dotted(solvaneRoleLabel(role), leader.sub);
    else if (userId)
      items.set(value, {
        value,
        label: displayName || formatPhone(phone) || email || userId,
        sub: solvaneRoleLabel(role),
      });
  }
  return [...items.values()].toSorted((one, other) => one.label.localeCompare(other.label));
}
