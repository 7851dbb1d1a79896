/*
 * Manages who helps to run an event: its committees with their members, and its admins. Committee
 * members are plain records, at times linked to a guest, whereas an admin needs a company
 * membership, which memberFor finds or creates before the admin record is written. Records named
 * in a path are looked up within the opened event, and changes leave an entry in the activity
 * trail.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { emailAddress, requiredName } from '#contract/field-shapes.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { addMember, members } from '#server/platform/company/members.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { optionalShortText, phoneNumber, requiredPhone } from './input-shapes.ts';
import { textPerson } from './messages.ts';
import { admins, committeeMembers, committees, guests, openEvent } from './records.ts';
import { noteActivity } from './trail.ts';

const newCommittee = v.object({
  name: requiredName(inBoth(['Enter a committee name.', 'Weka jina la kamati.'])),
  kind: v.picklist(['kamati', 'viongozi']),
});

/**
 * The phone defaults to an empty text. A member may be typed in freely or point to a guest through
 * guestId, in which case the name and phone are still the member's own copy.
 */
const newMember = v.object({
  fullName: requiredName(inBoth(['Enter a name.', 'Weka jina.'])),
  phone: v.optional(phoneNumber, ''),
  guestId: optionalShortText,
  position: optionalShortText,
  roleTitle: optionalShortText,
  subRole: optionalShortText,
  isEventLeader: v.optional(v.boolean()),
});

/**
 * The phone is required because memberFor recognises a colleague by it, while the email is only a
 * second way to do so.
 */
const newAdmin = v.object({
  displayName: requiredName(inBoth(['Enter a name.', 'Weka jina.'])),
  phone: requiredPhone,
  email: v.optional(emailAddress),
});

/** A newcomer joins the company with the events module alone. A colleague's rights are not for an organiser to widen. */
function memberFor(context: MemberContext, { displayName, phone, email = '' }: v.InferOutput<typeof newAdmin>) {
  // The typed phone was already normalised by requiredPhone, so the stored one is normalised to
  // match. The check that an email was given keeps a newcomer without one from matching a
  // colleague whose email is empty too.
  const colleague = members
    .list(context)
    .find((member) => normalizePhone(member.phone) === phone || (email && member.email === email.toLowerCase()));
  if (!colleague) {
    return addMember(context, {
      fullName: displayName,
      phone,
      email,
      roles: ['event_organiser'],
      moduleAccess: ['solvane'],
    });
  }
  // The context is copied with the colleague in place of the caller, so the question is whether
  // the colleague holds the module, not the organiser.
  if (holdsModule({ ...context, member: colleague }, ['solvane'])) return colleague;
  return refuse(409, 'member_lacks_events', [
    'Give this colleague the Events module in Settings → Team first.',
    'Mpe mwenzako huyu moduli ya Matukio kwenye Mipangilio → Timu kwanza.',
  ]);
}

export const organiserRoutes = [
  serve('GET /solvane/events/:eventId/committees', (context) => {
    const event = openEvent(context);
    // Two flat lists; a member belongs to the committee named by its committeeId.
    return { committees: committees.of(context, event), members: committeeMembers.of(context, event) };
  }),

  serve('POST /solvane/events/:eventId/committees', { body: newCommittee }, (context) => {
    const event = openEvent(context);
    noteActivity(context, event, 'committee.create', { label: context.body.name });
    return { committee: committees.insert(context, { ...context.body, eventId: event.id }) };
  }),

  serve('POST /solvane/events/:eventId/committees/:committeeId/members', { body: newMember }, (context) => {
    const event = openEvent(context);
    // The id is taken from the committee found within this event and is set after the body's
    // fields on insert.
    const { id: committeeId } = committees.within(context, event, context.params.committeeId);
    const { guestId, fullName } = context.body;
    // Called only for the lookup. The guest must be one of this event, because later corrections
    // to that guest are copied to the member through this id.
    if (guestId) guests.within(context, event, guestId);
    noteActivity(context, event, 'committee_member.create', { fullName });
    return { member: committeeMembers.insert(context, { ...context.body, committeeId, eventId: event.id }) };
  }),

  serve('DELETE /solvane/events/:eventId/committees/x/members/:memberId', (context) => {
    const event = openEvent(context);
    // The path has a fixed x where the committee would stand; the member's own id is enough to
    // find the record.
    const { id, fullName } = committeeMembers.within(context, event, context.params.memberId);
    committeeMembers.remove(context, id);
    noteActivity(context, event, 'committee_member.delete', { fullName });
    return { ok: true };
  }),

  serve('GET /solvane/events/:eventId/admins', (context) => ({ members: admins.of(context, openEvent(context)) })),

  serve('POST /solvane/events/:eventId/admins', { body: newAdmin }, (context) => {
    const event = openEvent(context);
    const { userId } = memberFor(context, context.body);
    // The pair of event and user must stay unique. The same person may be an admin of other
    // events, and payment-routes.ts looks a holder up by this pair.
    if (admins.findBy(context, { eventId: event.id, userId })) {
      refuse(409, 'already_admin', [
        'This person is already an admin of the event.',
        'Mtu huyu tayari ni msimamizi wa tukio.',
      ]);
    }
    const { displayName, phone } = context.body;
    // The role comes after the body's fields and is fixed, so this route does not create a super
    // admin.
    admins.insert(context, { ...context.body, eventId: event.id, userId, role: 'admin' });
    noteActivity(context, event, 'admin.create', { fullName: displayName });
    // The notice that comes back is dropped: the admin is added whether or not the text could be
    // sent.
    textPerson(context, phone, `Umeongezwa kuwa msimamizi wa ${event.title}. Ingia Vexla Events kwa namba hii.`);
    // The code is sent when they ask for it, at sign-in.
    return { otpSent: false };
  }),

  serve('DELETE /solvane/events/:eventId/admins/:memberId', (context) => {
    const event = openEvent(context);
    const { id, role, displayName } = admins.within(context, event, context.params.memberId);
    // Checked before the removal, so that the event keeps its super admin.
    if (role === 'super_admin')
      refuse(409, 'owner_stays', ['The super admin cannot be removed.', 'Msimamizi mkuu hawezi kuondolewa.']);
    // Only the admin record goes. The company membership that memberFor may have created is not
    // touched here.
    admins.remove(context, id);
    noteActivity(context, event, 'admin.delete', { fullName: displayName });
    return { ok: true };
  }),
];
