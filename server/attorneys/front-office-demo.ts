/*
 * Fills a demo company with front-office work: referral partners with their referrals and fees,
 * tasks, appointments, a client letter and a few conflict checks. Nearly everything is posted
 * through the API, one call after another, because later calls need the ids that earlier ones
 * return. The diary reads the open cases straight from the store and spreads its entries over
 * them, which is why the cases demo is named as a need.
 */
import type { PartnerInput, Referral, ReferralInput, ReferralPartner } from '#contract/attorneys/referral.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { casesDemo, inDays } from './cases/cases-demo.ts';
import { matters } from './firm-records.ts';

const AT = '/api/attorneys';

const textFile = (fileName: string, text: string) => ({
  fileName,
  contentType: 'text/plain',
  fileData: Buffer.from(text).toString('base64'),
});

async function fillReferrals({ api }: DemoCompany) {
  async function refer(partner: PartnerInput, referral: Omit<ReferralInput, 'partnerId'>) {
    // The partner goes in first, since the referral must carry its id. The default jurisdiction
    // stands before the spread, so a partner that names its own overrides it.
    const { partnerId } = await api.post<ReferralPartner>(`${AT}/referral-partners`, {
      jurisdictions: ['TZ'],
      ...partner,
    });
    return api.post<Referral>(`${AT}/referrals`, { ...referral, partnerId });
  }

  // The fixed fee agrees with the partner's default share: 15% of 6,000,000 is 900,000. The
  // charter referral below does the same with 10% of 4,500,000, which is 450,000. Keep them in
  // step with the amounts posted as fees.
  const estate = await refer(
    {
      firmName: 'Mollel & Laizer Advocates',
      contactName: 'Neema Mollel',
      phone: '+255754310822',
      practiceAreas: ['Land', 'Family'],
      feeDefaultPct: 15,
    },
    {
      direction: 'out',
      subject: 'Probate of the Kivuyo estate, Arusha',
      status: 'in_progress',
      feeFixedTzs: 900_000,
      matterValueTzs: 6_000_000,
    },
  );
  const charter = await refer(
    {
      firmName: 'Visiwani Law Chambers',
      contactName: 'Salim Haji',
      phone: '+255777402915',
      practiceAreas: ['Commercial', 'Arbitration'],
      feeDefaultPct: 10,
    },
    {
      direction: 'in',
      subject: 'Unpaid freight on the Zanzibar route',
      status: 'accepted',
      feeFixedTzs: 450_000,
      matterValueTzs: 4_500_000,
    },
  );
  await refer(
    {
      firmName: 'Nyanza Legal Partners',
      contactName: 'Paulo Magesa',
      phone: '+255768220471',
      practiceAreas: ['Employment'],
    },
    {
      direction: 'out',
      subject: 'Dismissal claim before the CMA, Mwanza',
      status: 'sent',
      responseDueAt: inDays(5, '17:00'),
    },
  );
  // The case sent out earns the firm a fee, and the one that came in costs it one.
  await api.post(`${AT}/referral-fees`, { referralId: estate.referralId, kind: 'receivable', amountTzs: 900_000 });
  await api.post(`${AT}/referral-fees`, {
    referralId: charter.referralId,
    kind: 'payable',
    amountTzs: 450_000,
    notes: 'Due on settlement',
  });
}

/**
 * Title, days from today and priority; a negative number makes the task overdue.
 */
const TASKS = [
  ['Collect the certified proceedings from the registry', -2, 'high'],
  ['Draft the witness statements', 3, 'urgent'],
  ['Pay the filing fees and keep the receipt', 6, 'normal'],
  ['Send the client a progress note', 9, 'low'],
] as const;

/**
 * Title, type, days from today, starting hour and place. The hours have two digits because they go
 * into the time as they stand.
 */
const APPOINTMENTS = [
  ['Briefing before the hearing', 'client_meeting', 0, 15, 'Boardroom'],
  ['Signing of the documents', 'signing', 2, 10, 'Boardroom'],
  ['Review of the evidence', 'consultation', 6, 11, 'Client’s office'],
] as const;

async function fillDiary({ api, context }: DemoCompany) {
  const running = matters.list(context, { status: 'open' });
  // Goes round the open cases: with three of them, the four tasks land on 0, 1, 2 and 0 again.
  // With none, the remainder is NaN, nothing is found and both ids are empty.
  const caseAt = (index: number) => {
    const { matterId = '', clientId = '' } = running[index % running.length] ?? {};
    return { matterId, clientId };
  };

  for (const [index, [title, days, priority]] of TASKS.entries()) {
    const task = { title, priority, dueDate: addDays(today(), days), assignedToUserId: context.userId };
    const { taskId } = await api.post<{ taskId: string }>('/api/teamwork/tasks', {
      ...task,
      sourceModule: 'attorneys',
    });
    await api.put(`${AT}/task-links/${taskId}`, caseAt(index));
    // Of the four tasks just the overdue one gets a note, which explains the delay.
    if (days < 0)
      await api.post(`${AT}/tasks/${taskId}/entries`, {
        kind: 'note',
        text: 'The registrar is away. Asked to come back on Monday.',
      });
  }

  for (const [index, [title, type, days, hour, location]] of APPOINTMENTS.entries()) {
    await api.post(`${AT}/appointments`, {
      ...caseAt(index),
      title,
      type,
      location,
      startsAt: inDays(days, `${hour}:00`),
      endsAt: inDays(days, `${hour + 1}:00`),
      assignedUserIds: [context.userId],
      meetingMode: 'in_person',
      purpose: '',
      agenda: [],
      serviceTypeId: '',
    });
  }

  await api.post(`${AT}/documents/upload`, {
    ...textFile('instructions.txt', 'The client instructs the firm to act on the terms of the engagement letter.'),
    clientId: caseAt(0).clientId,
    title: 'Letter of instructions',
    category: 'correspondence',
  });
}

export const frontOfficeDemo = defineDemo({
  name: 'attorneys-front-office',
  needs: [casesDemo],
  async fill(company) {
    await fillReferrals(company);
    await fillDiary(company);
    for (const name of ['Kijiji Solar Ltd', 'Bahari Traders', 'Bahari Ltd'])
      await company.api.post(`${AT}/conflict-checks`, { name });
  },
});
