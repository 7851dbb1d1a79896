/*
 * Runs the front office through its API against a fresh test company per test: conflict checks,
 * ethical walls, client files, appointments, referrals with their fees, and the client portal.
 * Most tests start from firmWithCase, which gives one client with one case and helpers to add
 * parties and colleagues. A typical test acts as the company's first member, then looks again as a
 * colleague with a narrower role. The tests on walls first show that the colleague does see or may
 * do something, so that the later refusal or empty list means something.
 */
import { describe, expect, test } from 'vitest';
import type { Appointment } from '#contract/attorneys/appointment.ts';
import type { FirmCalendar } from '#contract/attorneys/booking-requests.ts';
import type { ClientFile } from '#contract/attorneys/client-requests.ts';
import type { ConflictCheck, FirmClient, Party } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import type { PartnerView } from '#contract/attorneys/partner-portal-requests.ts';
import type { Referral, ReferralFee, ReferralPartner } from '#contract/attorneys/referral.ts';
import { hire, HR } from '#server/hr-payroll/testing/staff.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

const AT = '/api/attorneys';
/**
 * February as a clock three hours ahead of UTC has it: 21:00 UTC on 31 January is midnight on the
 * 1st, and 20:59:59.999 UTC on the 28th is the last millisecond of the month.
 */
const FEBRUARY = 'from=2099-01-31T21:00:00.000Z&to=2099-02-28T20:59:59.999Z';

/**
 * The details of this client matter to the conflict checks below: the phone is in local form with
 * spaces, and the tax number stands in the notes, not in a field of its own.
 */
async function firmWithCase() {
  const firm = await testCompany();
  const { api } = firm;
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, {
    displayName: 'Asha Mrisho',
    clientKind: 'person',
    phone: '0754 000 111',
    notes: 'TIN: 100-200-300',
  });
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Mrisho v Bahari', clientId });
  // Makes a party and ties it to the case in one go. The kind is an organisation unless the party
  // given says otherwise.
  async function link(party: object, role: string) {
    const { partyId } = await api.post<Party>(`${AT}/parties`, { kind: 'org', ...party });
    await api.post(`${AT}/matters/${matterId}/parties`, { partyId, role });
  }
  // Each call adds another member, so a test that needs the same person twice must keep what this
  // returns.
  const colleague = (role: string) => firm.addMember({ roles: [role], moduleAccess: ['attorneys'] });
  return { ...firm, clientId, matterId, link, colleague };
}

/**
 * A complete set of fields with no end, people or case. What is passed in comes last and wins; the
 * start falls inside FEBRUARY, which the calendar tests rely on.
 */
const booking = (more: object) => ({
  title: 'Briefing',
  type: 'consultation',
  startsAt: '2099-02-10T07:00:00.000Z',
  endsAt: '',
  assignedUserIds: [],
  meetingMode: 'in_person',
  purpose: '',
  agenda: [],
  serviceTypeId: '',
  ...more,
});

describe('a conflict check', () => {
  // An opponent's own name or tax number blocks, whatever the case, spacing or punctuation. A
  // similar name, a witness, or the client's own details give a potential conflict. The phone is
  // matched across its local and international forms, and the tax number is found in the client's
  // notes. In the last row, sharing no more than "Ltd" with the defendant is not a match.
  test.each([
    [{ name: 'bahari  LTD.' }, 'blocked'],
    [{ tin: 'TIN 555666777' }, 'blocked'],
    [{ name: 'Bahari Traders' }, 'potential'],
    [{ name: 'Bahary Limited' }, 'potential'],
    [{ name: 'Juma Shahidi' }, 'potential'],
    [{ name: 'Asha Mrisho' }, 'potential'],
    [{ phone: '+255754000111' }, 'potential'],
    [{ tin: '100200300' }, 'potential'],
    [{ name: 'Kilimo Ltd', phone: '0713000000' }, 'clear'],
  ])('of %o is %s', async (screened, result) => {
    const { api, link } = await firmWithCase();
    await link({ name: 'Bahari Ltd', tin: '555-666-777' }, 'defendant');
    await link({ name: 'Juma Shahidi' }, 'witness');
    await link({ name: 'Asha Mrisho' }, 'plaintiff');
    expect(await api.post(`${AT}/conflict-checks`, screened)).toMatchObject({ result });
  });

  test('finds the opponent of a running case who was only screened, or stands in its title', async () => {
    const { api, clientId } = await firmWithCase();
    const screen = (query: object) => api.post<ConflictCheck>(`${AT}/conflict-checks`, query);
    // This first check finds its person nowhere else; she becomes findable through the case opened
    // with the check's id.
    const { conflictCheckId } = await screen({ name: 'Neema Kileo', phone: '0713 000 222' });
    const running = { title: 'Mrisho v Kileo Farms', clientId, conflictCheckId };
    const { matterId } = await api.post<Matter>(`${AT}/matters`, running);
    // Takes the last reason of each match. The expected lists have one entry, so a second match
    // would fail the test as well as a wrong reason.
    const reasonsFor = async (query: object) => (await screen(query)).matches?.map(({ reasons }) => reasons?.at(-1));

    expect(await reasonsFor({ name: 'Neema Kileo' })).toEqual(['Screened for a running case']);
    expect(await reasonsFor({ phone: '+255713000222' })).toEqual(['Screened for a running case']);
    expect(await reasonsFor({ name: 'Kileo Farms Ltd' })).toEqual(['Named in the title of a running case']);
    // The client's surname is in both case titles, yet the last reason must stay the match on her
    // name and not the title.
    expect(await reasonsFor({ name: 'Asha Mrisho' })).toEqual(['Same name']);
    // Closing the case ends both ways of finding the opponent, though the check itself is still
    // stored.
    await api.patch(`${AT}/matters/${matterId}`, { clientId, status: 'closed' });
    expect(await screen({ name: 'Neema Kileo' })).toMatchObject({ result: 'clear' });
  });

  test('that blocks keeps the case from opening until it is decided', async () => {
    const { api, link } = await firmWithCase();
    await link({ name: 'Bahari Ltd' }, 'defendant');
    const { conflictCheckId } = await api.post<ConflictCheck>(`${AT}/conflict-checks`, { name: 'Bahari Ltd' });
    // Called three times with the same check: refused while it blocks, then twice after it is
    // lowered to potential, which leaves two cases waiting for review.
    const open = () => api.post<Matter>(`${AT}/matters`, { title: 'Bahari lease', conflictCheckId });
    await expect(open()).rejects.toMatchObject({ status: 409, error: 'conflict_blocked' });
    const decide = (result: string) => api.patch(`${AT}/conflict-checks/${conflictCheckId}`, { result });
    const waiting = async () => (await api.get<{ matters: Matter[] }>(`${AT}/matters?status=conflict_review`)).matters;
    await decide('potential');
    expect(await open()).toMatchObject({ status: 'conflict_review' });
    // The second case is opened by hand while the check is still undecided, so that the two cases
    // on one check differ from here on.
    const byHand = await open();
    await api.patch(`${AT}/matters/${byHand.matterId}`, { clientId: '', status: 'open' });
    await decide('clear');
    expect(await waiting()).toEqual([]);
    // Blocking again after clearing brings back one case, not both.
    await decide('blocked');
    expect(await waiting()).toHaveLength(1);
  });
});

test('an ethical wall hides a case’s tasks, papers, bookings and referrals', async () => {
  const { api, clientId, matterId, colleague } = await firmWithCase();
  const advocate = colleague('attorneys_advocate');
  const { userId } = advocate.member;
  // The task is assigned to the advocate in person, so the test also shows that a wall outweighs
  // being the one who has to do the work.
  const task = { title: 'File reply', sourceModule: 'attorneys', assignedToUserId: userId, dueDate: '2099-02-11' };
  const { taskId } = await api.post<{ taskId: string }>('/api/teamwork/tasks', task);
  await api.put(`${AT}/task-links/${taskId}`, { clientId: '', matterId });
  await api.post(`${AT}/tasks/${taskId}/files`, { fileName: 'reply.txt', contentType: 'text/plain', fileData: 'SGk=' });
  await api.post(`${AT}/appointments`, booking({ matterId }));
  const { partnerId } = await api.post<ReferralPartner>(`${AT}/referral-partners`, { firmName: 'Mushi & Co' });
  await api.post(`${AT}/referrals`, { partnerId, direction: 'out', subject: 'Appeal', status: 'sent', matterId });

  async function seen() {
    // A key missing from the answer gives undefined, which equals neither 1 nor 0, so a renamed
    // list cannot pass as an empty one.
    const count = async (path: string, key: string) =>
      (await advocate.api.get<Record<string, unknown[]>>(path))[key]?.length;
    return [
      await count('/api/teamwork/tasks?sourceModule=attorneys', 'tasks'),
      await count(`${AT}/task-links?clientId=${clientId}`, 'links'),
      await count(`${AT}/clients/${clientId}/files`, 'files'),
      await count(`${AT}/clients/${clientId}/full-profile`, 'matters'),
      await count(`${AT}/calendar?${FEBRUARY}`, 'appointments'),
      await count(`${AT}/calendar?${FEBRUARY}`, 'bookings'),
      await count(`${AT}/referrals`, 'referrals'),
    ];
  }

  // Without this first look the zeros below would prove nothing, as the advocate might never have
  // seen these records.
  expect(await seen()).toEqual([1, 1, 1, 1, 1, 1, 1]);
  await api.post(`${AT}/matters/${matterId}/ethical-walls`, { userId, reason: 'Related to the defendant' });
  expect(await seen()).toEqual([0, 0, 0, 0, 0, 0, 0]);
  // Answered as not found rather than forbidden, so the reply does not tell that the task exists.
  await expect(advocate.api.get(`${AT}/tasks/${taskId}/workfile`)).rejects.toMatchObject({ status: 404 });

  // The audit trail repeats task titles, so it needs the wall too. The administrator reads the
  // title until a wall is raised against that same administrator.
  const administrator = colleague('company_admin');
  const trail = async () => JSON.stringify(await administrator.api.get('/api/audit/records'));
  expect(await trail()).toContain(task.title);
  await api.post(`${AT}/matters/${matterId}/ethical-walls`, { userId: administrator.member.userId, reason: '' });
  expect(await trail()).not.toContain(task.title);
});

test('a paper of a task without a case is one of the client’s files', async () => {
  const { api, clientId } = await firmWithCase();
  const { taskId } = await api.post<{ taskId: string }>('/api/teamwork/tasks', {
    title: 'KYC',
    sourceModule: 'attorneys',
  });
  await api.put(`${AT}/task-links/${taskId}`, { clientId, matterId: '' });
  await api.post(`${AT}/tasks/${taskId}/files`, { fileName: 'id.txt', contentType: 'text/plain', fileData: 'SGk=' });
  const { files } = await api.get<{ files: ClientFile[] }>(`${AT}/clients/${clientId}/files`);
  // Four Base64 characters with one padding sign hold two bytes, hence the size. The file comes
  // from the task's entry, and its id works on the task-entries route.
  expect(files).toMatchObject([{ kind: 'task_file', fileName: 'id.txt', sizeBytes: 2 }]);
  expect(await api.get(`${AT}/task-entries/${files[0]?.id}/file`)).toMatchObject({ fileData: 'SGk=' });
});

test('an appointment reaches its people and HR’s calendar, and only they can change it', async () => {
  const { api, context, colleague } = await firmWithCase();
  const assigned = colleague('attorneys_clerk');
  const fields = booking({ assignedUserIds: [assigned.member.userId] });
  const { appointmentId } = await api.post<Appointment>(`${AT}/appointments`, fields);
  const path = `${AT}/appointments/${appointmentId}`;
  // Subjects of the mails to the assigned clerk, in the order sent; mail to others is dropped by
  // the empty array.
  const told = () =>
    context.outbox.messages().flatMap(({ to, subject }) => (to === assigned.member.email ? subject : []));

  const { bookings } = await api.get<FirmCalendar>(`/api/hr-payroll/bookings?${FEBRUARY}`);
  expect(bookings).toMatchObject([{ sourceId: appointmentId, sourceModule: 'attorneys' }]);
  // This advocate is not on the appointment and is refused, while the assigned clerk may cancel it
  // in the next step.
  await expect(colleague('attorneys_advocate').api.delete(path)).rejects.toMatchObject({ status: 403 });
  await assigned.api.patch(path, { ...fields, status: 'cancelled' });
  await expect(api.post(`${path}/notify`, {})).rejects.toMatchObject({ status: 409, error: 'appointment_cancelled' });
  // Two mails and no third: the refused notify must not have sent anything.
  expect(told()).toEqual(['New appointment: Briefing', 'Appointment cancelled: Briefing']);
});

test('a referral sent to the wrong firm goes to the right one, with its unpaid fee, and leaves the first one’s portal', async () => {
  const { api } = await testCompany();
  const names = ['Mushi & Co', 'Kessy Law'];
  for (const firmName of names) await api.post(`${AT}/referral-partners`, { firmName });
  const { partners } = await api.get<{ partners: ReferralPartner[] }>(`${AT}/referral-partners`);
  // Right and wrong are picked by place in the list, not by name, so the test holds whichever
  // order the partners come back in.
  const [right, wrong] = partners.map(({ partnerId }) => partnerId);
  const order = { direction: 'out', subject: 'Plot 9', status: 'sent' };
  const { referralId } = await api.post<Referral>(`${AT}/referrals`, {
    ...order,
    partnerId: wrong,
    summary: 'Private',
  });
  // Names no partner: the fee takes that from its referral.
  const accrue = (amountTzs: number) =>
    api.post<ReferralFee>(`${AT}/referral-fees`, { referralId, kind: 'payable', amountTzs });
  const { feeId } = await accrue(90_000);
  await accrue(9000);
  // Cancelled before the referral moves, so that one fee is settled and one is open. Just the open
  // one of 9,000 may follow to the new partner.
  await api.patch(`${AT}/referral-fees/${feeId}`, { status: 'cancelled' });
  await api.put(`${AT}/referrals/${referralId}`, { ...order, partnerId: right });
  // The views are fetched together, but Promise.all keeps the order of the partners, so the right
  // firm's portal is first and the wrong one's must be empty.
  const shown = partners.map(async ({ portalToken }) => {
    const view = await api.get<PartnerView>(`${AT}/partner-portal?token=${portalToken}`);
    return view.referrals?.map(({ subject, summary }) => [subject, summary]);
  });
  expect(await Promise.all(shown)).toEqual([[['Plot 9', undefined]], []]);
  const { fees } = await api.get<{ fees: ReferralFee[] }>(`${AT}/referral-fees`);
  expect(fees.map(({ partnerId, status }) => [partnerId, status])).toEqual([
    [right, 'accrued'],
    [wrong, 'cancelled'],
  ]);
});

test('a referral fee becomes one bill, and is paid when that is', async () => {
  const { api } = await testCompany();
  const { partnerId } = await api.post<ReferralPartner>(`${AT}/referral-partners`, { firmName: 'Mushi & Co' });
  const referral = { partnerId, direction: 'in', subject: 'Appeal', status: 'sent' };
  const { referralId } = await api.post<Referral>(`${AT}/referrals`, referral);
  const { feeId } = await api.post<ReferralFee>(`${AT}/referral-fees`, {
    referralId,
    kind: 'payable',
    amountTzs: 250_000,
  });
  const fee = `${AT}/referral-fees/${feeId}`;

  const { accountingLinkId: deleted } = await api.post<ReferralFee>(`${fee}/accounting`, {});
  // A deleted bill frees the fee for a new one. The old bill can then no longer be restored, as
  // the fee would be billed twice.
  await api.delete(`/api/accounting/invoices/${deleted}`);
  const { accountingLinkId } = await api.post<ReferralFee>(`${fee}/accounting`, {});
  const billedTwice = api.post(`/api/accounting/invoices/${deleted}/restore`);
  await expect(billedTwice).rejects.toMatchObject({ error: 'fee_settled_since' });
  expect(await api.get(`/api/accounting/invoices/${accountingLinkId}`)).toMatchObject({
    documentType: 'bill',
    totalAmount: 250_000,
  });
  // The bill is lowered from 250,000 to 25,000. The fee must follow its bill, as the amount in the
  // list shows below.
  const lines = [{ description: 'Referral fee', unitPrice: 25_000 }];
  await api.put(`/api/accounting/invoices/${accountingLinkId}`, { lines });
  await expect(api.post(`${fee}/accounting`, {})).rejects.toMatchObject({ status: 409 });
  // Once a bill exists, the fee's status comes from accounting and cannot be set to paid by hand.
  await expect(api.patch(fee, { status: 'paid' })).rejects.toMatchObject({ error: 'fee_in_accounting' });
  const listed = async () => (await api.get<{ fees: ReferralFee[] }>(`${AT}/referral-fees`)).fees[0];
  expect(await listed()).toMatchObject({ status: 'invoiced', amountTzs: 25_000 });
  await api.post(`/api/accounting/invoices/${accountingLinkId}/pay`, { paidAmount: 25_000, paymentMethod: 'cash' });
  expect(await listed()).toMatchObject({ status: 'paid' });
  await expect(api.patch(fee, { status: 'invoiced' })).rejects.toMatchObject({ status: 409 });

  // Undone in reverse: first the payment, then the bill. With both gone, the fee can again be
  // changed by hand.
  await api.post(`/api/accounting/invoices/${accountingLinkId}/delete-payments`);
  await api.delete(`/api/accounting/invoices/${accountingLinkId}`);
  await api.patch(fee, { status: 'cancelled' });
  expect(await listed()).toMatchObject({ status: 'cancelled' });
});

test('nobody passes an ethical wall by the client’s portal', async () => {
  // The case called closed here is the one behind the wall; its status plays no part. The advocate
  // keeps access to the second case of the same client.
  const { api, context, clientId, matterId: closedCase, colleague } = await firmWithCase();
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Lease', clientId, status: 'open' });
  const { api: walled, member } = colleague('attorneys_advocate');
  await api.post(`${AT}/matters/${closedCase}/ethical-walls`, { userId: member.userId, reason: '' });

  const client = { clientId, displayName: 'Asha Mrisho', clientKind: 'person' };
  const change = (changes: object) => walled.post(`${AT}/clients`, { ...client, ...changes });
  // New contact details would send the client's portal link elsewhere, so a new phone, an emptied
  // one and a new email are each refused.
  for (const contact of [{ phone: '0713999999' }, { phone: '' }, { email: 'mine@example.test', portalEnabled: true }])
    await expect(change(contact)).rejects.toMatchObject({ status: 403, error: 'client_behind_wall' });
  // Sending the recorded phone again is no change, so the other fields may be saved by the same
  // member.
  await change({ portalEnabled: true, phone: '0754 000 111', kycStatus: 'verified' });

  const guest = { counterpartyName: 'Asha', counterpartyId: clientId, branchId: 'main', sendProgressLink: true };
  await walled.post(`${AT}/matters/${matterId}/portal-invite`, { ...guest, phone: '0713999999' });
  // The invitation went to the phone on the client's record and not to the number sent with the
  // request.
  expect(context.outbox.messages().at(-1)?.to).toBe('0754 000 111');
});

test('only an administrator or a partner can log in as a client', async () => {
  const { clientId, colleague } = await firmWithCase();
  // Every call logs in as a new colleague with the given role.
  const logIn = (role: string) => colleague(role).api.post(`${AT}/clients/${clientId}/portal-session`, {});
  expect(await logIn('attorneys_partner')).toHaveProperty('token');
  await expect(logIn('attorneys_advocate')).rejects.toMatchObject({ status: 403, error: 'permission_denied' });
});

test('a proceeding is in its advocate’s own work and in today’s summary, until a wall goes up', async () => {
  const firm = await firmWithCase();
  const { api, matterId, colleague } = firm;
  const advocate = colleague('attorneys_advocate');
  const { userId } = advocate.member;
  const matter = `${AT}/matters/${matterId}`;
  // The summary counts open cases, so the case is opened first.
  await api.patch(matter, { clientId: '', status: 'open' });
  await api.post(`${matter}/assignments`, { userId, role: 'lead' });
  await api.post(`${matter}/hearings`, { scheduledAt: '2099-02-10T06:00:00.000Z' });
  const nextHearingAt = '2099-02-10T06:00:00.000Z';
  expect(await advocate.api.get(`${AT}/me/work`)).toMatchObject({
    matters: [{ role: 'lead', nextHearingAt }],
    hearings: [{ matterId }],
  });
  expect(await advocate.api.get(`${AT}/today`)).toMatchObject({ openMattersCount: 1 });

  // Whoever looks through the advocate's portal keeps behind their own walls.
  const manager = firm.addMember({ roles: ['hr_manager'] });
  // The employee is hired with the advocate's email, which ties the staff portal to that member's
  // work.
  const { employeeId } = await hire(firm, { email: advocate.member.email });
  await api.post(`${HR}/employees/${employeeId}/portal-login`);
  // Starts a new portal session each time, so the second look is made after the wall went up. The
  // token belongs to the manager's session in the advocate's portal.
  const viewed = async () => {
    const { token } = await manager.api.post<{ token: string }>(`${HR}/employees/${employeeId}/portal-session`);
    return api.withHeaders({ authorization: `Bearer ${token}` }).get(`${AT}/me/work`);
  };
  expect(await viewed()).toMatchObject({ matters: [{ role: 'lead' }] });
  // The manager is walled off first, while the advocate still has the case. The other way round,
  // an empty list would not show whose wall had emptied it.
  await api.post(`${matter}/ethical-walls`, { userId: manager.member.userId, reason: '' });
  expect(await viewed()).toMatchObject({ matters: [], hearings: [] });

  await api.post(`${matter}/ethical-walls`, { userId, reason: '' });
  expect(await advocate.api.get(`${AT}/me/work`)).toMatchObject({ matters: [], hearings: [] });
  expect(await advocate.api.get(`${AT}/today`)).toMatchObject({ openMattersCount: 0 });
});
