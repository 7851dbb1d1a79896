/*
 * Fills a demo company with one wedding in mid-preparation, mostly by calling the same HTTP routes
 * that the screens use, so the data passes their validation. The event comes first, since later
 * paths hang from its id; then guests, the committee drawn from them, and the settings that refer
 * to the committee. Cards, messages, expenses, calls and claims follow. Dates are counted from
 * today, so the wedding is 42 days away whenever the demo is filled.
 */
import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import type { Claim, Expense, FamilyEvent } from '#contract/solvane/event.ts';
import { COMMITTEE_GROUP, DEFAULT_GROUP, FAMILY_GROUP, type Guest } from '#contract/solvane/guest.ts';
import { type Meeting, meetingTitle } from '#contract/solvane/meeting.ts';
import type { Committee } from '#contract/solvane/organisers.ts';
import type { Plan } from '#contract/solvane/plan.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import { defineDemo } from '#server/platform/demo.ts';

/**
 * The order of the rows matters. The first five become the committee members, and the calls and
 * claims further down pick guests by position, such as 11, 14 and 16. The rows also cover the
 * different cases: paid in full, paid in part, pledged but unpaid, a gift without a pledge, and
 * nothing at all. Family rows pledge 0 because the family pledge is one sum in the event settings.
 */
const GUESTS: [name: string, group: string, pledge: number, paid: number][] = [
  ['Godfrey Massawe', COMMITTEE_GROUP, 1_000_000, 1_000_000],
  ['Rehema Kileo', COMMITTEE_GROUP, 500_000, 300_000],
  ['Frank Lyimo', COMMITTEE_GROUP, 500_000, 500_000],
  ['Zawadi Mrema', COMMITTEE_GROUP, 300_000, 150_000],
  ['Emmanuel Tarimo', COMMITTEE_GROUP, 0, 0],
  ['Elias Mushi', FAMILY_GROUP, 0, 1_500_000],
  ['Agnes Mushi', FAMILY_GROUP, 0, 800_000],
  ['Joyce Mushi', FAMILY_GROUP, 0, 0],
  ['Hamisi Mwinyi', DEFAULT_GROUP, 100_000, 100_000],
  ['Grace Mollel', DEFAULT_GROUP, 150_000, 50_000],
  ['Daudi Nyerere', DEFAULT_GROUP, 200_000, 200_000],
  ['Mwanaidi Salum', DEFAULT_GROUP, 50_000, 0],
  ['Innocent Shirima', DEFAULT_GROUP, 100_000, 60_000],
  ['Upendo Mwakalinga', DEFAULT_GROUP, 0, 30_000],
  ['Said Bakari', DEFAULT_GROUP, 0, 0],
  ['Lilian Kimaro', DEFAULT_GROUP, 120_000, 120_000],
  ['Yusuph Mgaya', DEFAULT_GROUP, 80_000, 0],
  ['Happiness Urio', DEFAULT_GROUP, 70_000, 70_000],
];

/**
 * Taken in turn by the guest's place, so place 7 uses the second entry, because 7 % 6 is 1.
 */
const METHODS = ['mpesa', 'bank', 'mpesa', 'tigopesa', 'cash', 'airtel'];
/**
 * One position for each of the first five guests; the length of this list decides how many guests
 * join the committee.
 */
const POSITIONS = ['mwenyekiti', 'katibu', 'mhazini', 'mjumbe', 'mjumbe'];

/**
 * The sums agree with the plan below: the hall item has spent the same 1,200,000, and the printed
 * cards cost the same 180,000. The drinks are dated 12 days ago, the day of the first meeting.
 */
const EXPENSES = [
  { title: 'Malipo ya awali ya ukumbi', category: 'ukumbi', amountTzs: 1_200_000, daysAgo: 15 },
  { title: 'Uchapishaji wa kadi za mchango', category: 'kadi', amountTzs: 180_000, daysAgo: 14 },
  { title: 'Vinywaji vya kikao cha kwanza', category: 'vinywaji', amountTzs: 95_000, daysAgo: 12 },
];

/**
 * Needs the id of a committee that already exists, because the meetings refer to it. The items are
 * spread over the statuses, and the food is agreed at 100,000 above its budget, so the demo also
 * holds an overrun. Photos and video carry no cost of their own; both point to one bundle that
 * holds the agreed 850,000.
 */
function demoPlan(committeeId: string): Partial<Plan> {
  // A negative inDays gives a meeting in the past: the plan holds one from 12 days ago and one 5
  // days ahead, both at 16:00.
  const meeting = (ordinal: number, inDays: number): Meeting => ({
    id: `meeting-${ordinal}`,
    type: 'kamati',
    ordinal,
    title: meetingTitle(ordinal, 'kamati'),
    startsAt: instantOf(`${addDays(today(), inDays)}T16:00`),
    location: 'Sinza, Mori Garden',
    committeeIds: [committeeId],
  });
  return {
    items: [
      {
        id: 'hall',
        category: 'ukumbi',
        title: 'Kukodi ukumbi',
        status: 'booked',
        budgetTzs: 2_500_000,
        agreedCostTzs: 2_400_000,
        spentTzs: 1_200_000,
        contactName: 'Frank Lyimo',
      },
      {
        id: 'decor',
        category: 'ukumbi',
        title: 'Mapambo ya ukumbi',
        status: 'in_progress',
        budgetTzs: 1_200_000,
        agreedCostTzs: 1_100_000,
        contactName: 'Zawadi Mrema',
      },
      {
        id: 'food',
        category: 'chakula',
        title: 'Mpishi na menyu',
        status: 'in_progress',
        budgetTzs: 3_500_000,
        agreedCostTzs: 3_600_000,
        contactName: 'Rehema Kileo',
      },
      { id: 'cake', category: 'chakula', title: 'Keki', status: 'todo', budgetTzs: 350_000 },
      {
        id: 'host',
        category: 'burudani',
        title: 'Mshereheshaji (MC)',
        status: 'done',
        budgetTzs: 700_000,
        agreedCostTzs: 700_000,
        spentTzs: 700_000,
        contactName: 'MC Kibonge',
      },
      { id: 'photos', category: 'burudani', title: 'Picha za mnato', status: 'booked', bundleId: 'pictures' },
      { id: 'video', category: 'burudani', title: 'Video na drone', status: 'booked', bundleId: 'pictures' },
      { id: 'cars', category: 'usafiri', title: 'Gari la maharusi', status: 'todo', budgetTzs: 400_000 },
      { id: 'church', category: 'muda', title: 'Muda wa kanisani', status: 'booked' },
    ],
    bundles: [
      {
        id: 'pictures',
        title: 'Picha na video',
        agreedCostTzs: 850_000,
        contactName: 'Studio ya Moshi',
        contactPhone: '0713660218',
      },
    ],
    schedule: {
      churchTime: '14:00',
      churchLocation: 'KKKT Usharika wa Sinza',
      receptionTime: '18:00',
      receptionLocation: 'Ukumbi wa Mlimani',
      notes: 'Magari ya familia yanaondoka Sinza saa 7:30 mchana.',
    },
    cards: [
      {
        id: 'appeal',
        type: 'mchango',
        quantity: 300,
        printedCount: 300,
        distributedCount: 210,
        status: 'distributing',
        printCostTzs: 180_000,
      },
    ],
    meetings: [meeting(1, -12), meeting(2, 5)],
  };
}

/**
 * Adds the guests one after another and returns them in the order of GUESTS, which the callers
 * rely on when they pick a guest by position. A payment is recorded straight after its guest,
 * because it needs the guest's id.
 */
async function addGuests(api: ApiClient, path: string, treasurer: string): Promise<Guest[]> {
  const added: Guest[] = [];
  for (const [place, [fullName, guestGroup, pledgeAmountTzs, amountTzs]] of GUESTS.entries()) {
    // Gives each guest a different ten-digit number: place 0 becomes 0754310200 and place 1
    // becomes 0755311571. The last six digits grow by 1371 with each place, so no two guests share
    // a number.
    const phone = `07${54 + (place % 3)}${310_200 + place * 1371}`;
    const { guest } = await api.post<{ guest: Guest }>(`${path}/guests`, {
      fullName,
      guestGroup,
      pledgeAmountTzs,
      phone,
    });
    added.push(guest);
    // The guest is already in the list at this point, so skipping the payment does not shift the
    // positions.
    if (amountTzs === 0) continue;
    // Payments fall on successive days, from 18 days ago for place 0 to yesterday for place 17.
    // Every third place names the first guest as collector and the others name the treasurer's
    // user id, so the money is held by more than one person.
    await api.post(`${path}/payments`, {
      guestId: guest.id,
      amountTzs,
      method: METHODS[place % METHODS.length],
      paidAt: addDays(today(), place - GUESTS.length),
      ...(place % 3 === 0 ? { collectorGuestId: added[0]?.id } : { collectorUserId: treasurer }),
    });
  }
  return added;
}

/**
 * Runs after the guests and the committee exist, since the numbering and the message audiences
 * draw on them. One message goes out at once to the committee; the reminder to guests without a
 * pledge is scheduled three days ahead and so stays waiting in the demo.
 */
async function addCardsAndMessages(api: ApiClient, path: string): Promise<void> {
  await api.post(`${path}/cards/short-numbers/auto`, { from: 1 });
  await api.put(`${path}/cards/settings`, { arrivalDate: addDays(today(), 42), arrivalTime: '18:00' });
  await api.post(`${path}/cards/family`, {
    side: 'bibi',
    displayName: 'Familia ya Kessy',
    persons: 40,
    holderName: 'Mzee Anold Kessy',
    phone: '0767204418',
  });
  await api.post(`${path}/invite-designs`, {
    name: 'Mwaliko wa harusi',
    category: 'harusi',
    theme: 'emerald',
    hostFamily: 'Familia ya Elias Mushi wa Moshi',
    contactPhones: '0754 310 200',
  });
  // Shared by the saved template and the scheduled job, so both carry the same text. The words in
  // braces are placeholders and must stay as they are in both languages.
  const wording = {
    bodySw: 'Ndugu {jina}, tunaomba uweke ahadi yako kwa ajili ya {tukio}, tarehe {tarehe}. Asante.',
    bodyEn: 'Dear {jina}, please make your pledge for {tukio} on {tarehe}. Thank you.',
  };
  await api.post(`${path}/sms/templates`, { name: 'Ombi la kuweka ahadi', ...wording });
  await api.post(`${path}/sms/jobs`, {
    bodySw: 'Ndugu {jina}, asante kwa kujitoa kwenye kamati ya {tukio}. Tukutane kwenye kikao kijacho.',
    bodyEn: 'Dear {jina}, thank you for serving on the committee of {tukio}. See you at the next meeting.',
    audience: 'committee',
    locale: 'sw',
    sendNow: true,
  });
  await api.post(`${path}/sms/jobs`, {
    ...wording,
    audience: 'no_pledge',
    locale: 'sw',
    sendNow: false,
    scheduledAt: instantOf(`${addDays(today(), 3)}T10:00`),
  });
  for (const rule of ['meeting_1d', 'event_14d'])
    await api.post(`${path}/automations/${rule}/switch`, { active: true });
}

export const solvaneDemo = defineDemo({
  name: 'solvane-wedding',
  async fill({ api, context }) {
    const { event } = await api.post<{ event: FamilyEvent }>('/api/solvane/events', {
      title: 'Harusi ya Baraka na Imani',
      coupleNames: 'Baraka Mushi & Imani Kessy',
      eventDate: addDays(today(), 42),
      venue: 'Ukumbi wa Mlimani, Dar es Salaam',
      eventType: 'harusi',
    });
    const path = `/api/solvane/events/${event.id}`;
    const practice = { title: 'Kikao cha majaribio', eventDate: addDays(today(), 7), eventType: 'harambee' };
    const trashed = await api.post<{ event: FamilyEvent }>('/api/solvane/events', practice);
    // Deleting this second event leaves the demo with something in its trash.
    await api.delete(`/api/solvane/events/${trashed.event.id}`);
    const guests = await addGuests(api, path, context.userId ?? '');

    const { committee } = await api.post<{ committee: Committee }>(`${path}/committees`, {
      name: 'Kamati Kuu',
      kind: 'viongozi',
    });
    // The first five guests are exactly those in the committee group, so the members and the guest
    // group agree. Each member keeps the guest's id along with the name and phone.
    for (const [place, { id: guestId, fullName, phone }] of guests.slice(0, POSITIONS.length).entries()) {
      await api.post(`${path}/committees/${committee.id}/members`, {
        guestId,
        fullName,
        phone,
        position: POSITIONS[place],
      });
    }
    // Has to wait for the committee, whose id goes into the plan's meetings.
    await api.put(path, {
      settings: {
        familyPledgeAmountTzs: 5_000_000,
        committeeMinPledgeTzs: 300_000,
        cardSingleFromTzs: 50_000,
        cardDoubleFromTzs: 100_000,
        maandalizi: demoPlan(committee.id),
      },
    });

    await addCardsAndMessages(api, path);
    // Taking daysAgo out of the rest keeps it from being sent as a field. Each expense is created
    // first and then patched with its payment date, so daysAgo 15 gives a date 15 days before
    // today.
    for (const { daysAgo, ...spent } of EXPENSES) {
      const { expense } = await api.post<{ expense: Expense }>(`${path}/expenses`, spent);
      await api.patch(`${path}/expenses/${expense.id}`, { ...spent, paidAt: addDays(today(), -daysAgo) });
    }
    for (const [place, outcome] of ['promised', 'no_answer'].entries()) {
      // Picks guests 11 and 16, who have both pledged and paid nothing.
      const placed = await api.post<{ call: { id: string } }>(`${path}/calls`, { guestId: guests[11 + place * 5]?.id });
      await api.patch(`${path}/calls/${placed.call.id}`, { outcome });
    }
    await api.post(`${path}/payment-options`, {
      method: 'mpesa',
      accountName: 'Frank Lyimo',
      accountNumber: '0756 312 942',
    });
    await api.post(`${path}/payment-options`, {
      method: 'bank',
      accountName: 'Kamati ya Harusi',
      accountNumber: '0152 4471 9300',
    });

    // Claims are posted to the public address of the event, which is found by its token instead of
    // its id.
    const claims = `/api/solvane/public/${event.publicToken}/claims`;
    const answered = [
      { kind: 'pledge', claimantName: 'Yusuph Mgaya', phone: guests[16]?.phone, claimedAmountTzs: 80_000 },
      { kind: 'payment', claimantName: 'Said Bakari', phone: guests[14]?.phone, claimedAmountTzs: 40_000 },
    ];
    for (const claim of answered) await api.post(claims, claim);
    // The list is fetched while only the two claims above exist, so the loop settles just those:
    // the pledge is approved and the payment rejected. The two claims posted afterwards stay open
    // for the committee. Posting them earlier would have them reviewed as well.
    const waiting = await api.get<{ claims: Claim[] }>(`${path}/claims`);
    for (const { id, kind } of waiting.claims)
      await api.post(`${path}/claims/${id}/review`, { decision: kind === 'pledge' ? 'approved' : 'rejected' });
    await api.post(claims, {
      kind: 'pledge',
      claimantName: 'Neema Laizer',
      phone: '0713440912',
      claimedAmountTzs: 100_000,
    });
    await api.post(claims, {
      kind: 'payment',
      claimantName: 'Mwanaidi Salum',
      phone: guests[11]?.phone,
      claimedAmountTzs: 50_000,
      method: 'mpesa',
      reference: 'DKL4H7Q2XP',
    });
  },
});
