/*
 * Serves the hotel's guests, their complaints and a combined view of each guest, and links guests
 * to contacts and activities in the CRM. Saving a guest carries a corrected name on to the money
 * documents of their stays and then takes up their links. Complaints are checked against the guest
 * and the reservation before they are written, and each change ends in one shared audit step.
 * Syncing stores the contact's id on the guest, and the view and the activity hand-off later find
 * the contact through it.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { longText, shortText } from '#contract/field-shapes.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import { type Complaint, complaintInput, type ComplaintInput, type Guest, guestInput } from '#contract/hotel/guests.ts';
import type { GuestView } from '#contract/hotel/hotel-requests.ts';
import type { ListedFolio } from '#contract/hotel/stays.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { contacts } from '#server/crm/contacts.ts';
import { activities, NO_LEAD } from '#server/crm/pipeline-routes.ts';
import { defineArea } from '#server/platform/area.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { listedFolios } from './folios.ts';
import { correctPayer } from './guest-money.ts';
import { guestPhones, hotelRights, needs } from './hotel-rights.ts';
import { takeUpLinksOf } from './paid-links.ts';
import { audit, complaints, folios, guestNames, guests, reservations } from './records.ts';
import { reservationPresenter } from './reservations.ts';

/** A family may share a phone, and so a contact. It follows the first of them; another's new number is another contact. */
function ownContact(context: TenantContext, { guestId, contactId }: Guest) {
  const contact = contacts.find(context, contactId);
  // Of the guests that share a contact, the first one listed owns it. If A comes before B, A gets
  // the contact back and B gets undefined, so B's changes cannot overwrite A's details.
  const [first] = contact ? guests.list(context, { contactId }, { limit: 1 }) : [];
  return first?.guestId === guestId ? contact : undefined;
}

/** A contact that the CRM had before keeps its own name; the guest only fills its gaps. */
function syncContact(context: TenantContext, guest: Guest): string {
  // Empty values become undefined, so they are neither searched for nor stored as empty text. The
  // email is lowered for the comparison below.
  const [phoneNumber, emailAddress] = [
    normalizePhone(guest.phone) || undefined,
    guest.email.toLowerCase() || undefined,
  ];
  const own = ownContact(context, guest);
  // The guest's own contact comes first, so a changed phone number updates it instead of leading
  // to another one. Phone comes before email. Without the check on emailAddress, a guest with no
  // email would match the first contact that has none either.
  const known =
    own ??
    (phoneNumber ? contacts.findBy(context, { phoneNumber }) : undefined) ??
    contacts.list(context).find((contact) => emailAddress && contact.emailAddress?.toLowerCase() === emailAddress);
  const person = {
    fullName: guestName(guest),
    firstName: guest.firstName,
    lastName: guest.lastName,
    phoneNumber,
    emailAddress,
  };
  // What the contact already has wins; the guest's phone or email is used only where it is empty.
  const gaps = { phoneNumber: known?.phoneNumber || phoneNumber, emailAddress: known?.emailAddress || emailAddress };
  // All details are overwritten only if the contact is the guest's own and was created by the
  // hotel. One found by phone or email just has its gaps filled, even if the hotel created it for
  // another guest. New contacts are marked 'hotel', which lets later syncs correct them.
  const { contactId } = known
    ? contacts.update(context, known.contactId, own?.source === 'hotel' ? person : gaps)
    : contacts.insert(context, { ...person, source: 'hotel', groupIds: [] });
  // With the id stored, the next sync can find this contact even after the phone and email have
  // changed.
  guests.update(context, guest.guestId, { contactId });
  return contactId;
}

function listComplaints(context: Caller, guestId?: string): Complaint[] {
  // Names and phones are looked up at reading, so a complaint shows the guest's present details.
  const [nameOf, phoneOf] = [guestNames(context), guestPhones(context)];
  return complaints
    .list(context, { guestId })
    .toReversed()
    .map((complaint) => ({
      ...complaint,
      guestName: nameOf(complaint.guestId),
      guestPhone: phoneOf(complaint.guestId),
    }));
}

function viewOf(context: Caller, guestId: string): GuestView {
  const guest = guests.get(context, guestId);
  const accounts = listedFolios(context, folios.list(context, { guestId }));
  // Folios offset each other: a balance of 10,000 on one and -4,000 on another give 6,000.
  const total = (figure: (folio: ListedFolio) => number | undefined) => roundMoney(sumBy(accounts, figure));
  // A contact may be shared, so activities noted for another guest are filtered out below. One
  // without a guestId counts as this guest's, and so appears for each guest who shares the
  // contact. A guest without a contact has none.
  const logged = guest.contactId ? activities.list(context, { contactId: guest.contactId }) : [];
  return {
    guest,
    stays: reservations.list(context, { guestId }).toReversed().map(reservationPresenter(context)),
    folios: accounts,
    sums: {
      charges: total(({ charges }) => charges),
      companyShare: total(({ companyShare }) => companyShare),
      paid: total(({ paid }) => paid),
      balance: total(({ balance }) => balance),
    },
    complaints: listComplaints(context, guestId),
    activities: logged
      .filter((activity) => (activity.guestId ?? guestId) === guestId)
      .toReversed()
      .map(({ activityType = '', note = '', createdAt }) => ({ type: activityType, note, createdAt })),
  };
}

function checkedComplaint(context: TenantContext, guestId: string, complaint: ComplaintInput) {
  // The result is not used; the call is there so that a complaint is not written for a guest who
  // does not exist.
  guests.get(context, guestId);
  // The reservation is optional, but one that is given must belong to this guest.
  if (complaint.reservationId && reservations.get(context, complaint.reservationId).guestId !== guestId) {
    refuse(400, 'wrong_reservation', ["This reservation is another guest's.", 'Nafasi hii ni ya mgeni mwingine.']);
  }
  // The guestId comes last, so nothing in the complaint can replace it.
  return { ...complaint, guestId };
}

function noted(
  context: TenantContext,
  action: string,
  { complaintId, guestId }: { complaintId: string; guestId: string },
) {
  // Takes the complaint that a write returned, so the entry follows the change. The entry carries
  // the guest's name, while the caller gets just the id.
  audit(context, complaints, complaintId, action, guestNames(context)(guestId));
  return { complaintId };
}

/**
 * Shared by the routes that write complaints; resolving keeps the right but puts its own body in
 * place of this one.
 */
const complaintWrite = { ...needs('complaints.write'), body: complaintInput };
const ofGuest = v.object({ guestId: v.string() });
const activityInput = v.object({ ...ofGuest.entries, type: shortText, note: v.pipe(v.string(), v.maxLength(5000)) });

export const guestsArea = defineArea({
  modules: ['hotel'],
  routes: [
    serve('GET /hotel/guests', needs('guests.read'), (context) => {
      // stayCount is a count of folios, so a reservation that has no folio adds nothing. Grouping
      // once avoids a search through the folios for each guest.
      const stays = Map.groupBy(folios.list(context), ({ guestId }) => guestId);
      const listed = guests.list(context).toReversed();
      return { guests: listed.map((guest) => ({ ...guest, stayCount: stays.get(guest.guestId)?.length ?? 0 })) };
    }),

    serveCollection(guests, {
      path: '/hotel/guests',
      listKey: 'guests',
      omit: ['list', 'delete'],
      permissions: { read: hotelRights.right('guests.read'), write: hotelRights.right('guests.write') },
      body: guestInput,
      // The previous record is what tells correctPayer which old name to look for. It stops when
      // the name is unchanged, so a new phone number alone does not reach the documents.
      afterSave(context, guest, previous) {
        correctPayer(context, guest, previous);
        takeUpLinksOf(context, guest);
      },
    }),

    serve('GET /hotel/guests/:guestId/view', needs('guest-view.read'), (context) =>
      viewOf(context, context.params.guestId),
    ),

    serve('GET /hotel/complaints', needs('complaints.read'), (context) => ({ complaints: listComplaints(context) })),

    serve('POST /hotel/guests/:guestId/complaints', complaintWrite, (context) =>
      noted(
        context,
        'created',
        complaints.insert(context, checkedComplaint(context, context.params.guestId, context.body)),
      ),
    ),

    serve('PUT /hotel/complaints/:complaintId', complaintWrite, (context) => {
      // The guest is taken from the stored complaint, so an edit cannot move it to someone else,
      // and a new reservation is checked against that same guest.
      const { complaintId, guestId } = complaints.get(context, context.params.complaintId);
      return noted(
        context,
        'updated',
        complaints.update(context, complaintId, checkedComplaint(context, guestId, context.body)),
      );
    }),

    serve(
      'POST /hotel/guests/:guestId/complaints/:complaintId/resolve',
      { ...complaintWrite, body: v.object({ note: longText }) },
      (context) => {
        const { complaintId, resolvedAt } = complaints.get(context, context.params.complaintId);
        // Refusing here keeps the time and note of the first resolution from being overwritten.
        if (resolvedAt)
          refuse(409, 'invalid_status', ['This complaint is already resolved.', 'Lalamiko hili limeshatatuliwa.']);
        const resolution = { resolvedAt: now().toISOString(), resolutionNote: context.body.note };
        return noted(context, 'resolved', complaints.update(context, complaintId, resolution));
      },
    ),

    serve('DELETE /hotel/complaints/:complaintId', needs('complaints.write'), (context) => {
      // Read before the removal, because the audit entry still needs the complaint's guest.
      const complaint = complaints.get(context, context.params.complaintId);
      complaints.remove(context, complaint.complaintId);
      return noted(context, 'deleted', complaint);
    }),

    serve('POST /hotel/hand-offs/contact', { ...needs('guests.write'), body: ofGuest }, (context) => ({
      contactId: syncContact(context, guests.get(context, context.body.guestId)),
    })),

    serve('POST /hotel/hand-offs/activity', { ...needs('hand-offs.write'), body: activityInput }, (context) => {
      const { guestId, type, note } = context.body;
      const guest = guests.get(context, guestId);
      // The stored contactId is used only if that contact still exists; otherwise a sync finds or
      // creates one first. The guestId is kept beside it so that viewOf can tell apart guests who
      // share a contact.
      const { activityId } = activities.insert(context, {
        leadId: NO_LEAD,
        guestId,
        contactId: contacts.find(context, guest.contactId)?.contactId ?? syncContact(context, guest),
        activityType: type,
        summary: `${guestName(guest)}: ${note}`,
        note,
        completed: true,
        status: 'completed',
      });
      return { activityId };
    }),
  ],
});
