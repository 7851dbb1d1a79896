/*
 * Tests recruiting from the outside, through the company's API client and a separate public
 * visitor. hiringCompany gives a test its own company with one published job, so lists and counts
 * can be compared exactly. The tests follow a job from the board through application, offer and
 * hire to the employee record, and read refusals by their status or error code.
 */
import { expect, test } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { MAX_FILE } from '#contract/recruiting/application.ts';
import type { Candidate } from '#contract/recruiting/candidate.ts';
import type { Offer } from '#contract/recruiting/offer.ts';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { applyTo, publishJob, sampleApplication } from './sample-postings.ts';

const HR = '/api/hr-payroll';

/**
 * details comes after the defaults and can override them. board asks only for this company's jobs,
 * so those of other companies cannot upset the counts.
 */
async function hiringCompany(details: object = {}) {
  const { api, tenantId } = await testCompany();
  const visitor = await testVisitor();
  const job = await publishJob(api, { title: 'Accountant', salaryMin: 800_000, ...details });
  const board = async () => (await visitor.get<{ jobs: PublicJob[] }>(`/api/public/jobs?tenant=${tenantId}`)).jobs;
  // Creates the offer but leaves it a draft; the test moves it on with setStatus. Spreading the
  // job into the candidate carries its requisitionId over.
  async function sendOffer(terms: object) {
    const { candidateId } = await api.post<Candidate>(`${HR}/candidates`, { ...job, fullName: 'Asha Juma' });
    const offer = await api.post<Offer>(`${HR}/offers`, { candidateId, ...terms });
    const setStatus = (status: string) => api.post(`${HR}/offers/${offer.offerId}/status`, { status });
    return { candidateId, setStatus };
  }
  return { api, visitor, job, board, sendOffer };
}

test('the public sees open published jobs, without internal fields or a hidden salary', async () => {
  const { api, visitor, job, board } = await hiringCompany({ showSalaryOnBoard: false, salaryRange: '800000 or so' });
  // Enabled for the public but never opened, so the board must leave it out; having no form, it
  // cannot be published either.
  const draft = await api.post<{ requisitionId: string }>(`${HR}/requisitions`, {
    title: 'Draft',
    publicEnabled: true,
  });

  expect(await board()).toHaveLength(1);
  // Searches the list and the job page as one text, so an internal key fails the test at any
  // depth, the planted salaryRange included.
  const everything = JSON.stringify([await board(), await visitor.get(`/api/public/jobs/${job.publicSlug}`)]);
  expect(everything).not.toMatch(/salary|requisition|UserId/i);
  await expect(
    api.post(`${HR}/requisitions/${draft.requisitionId}/publish`, { publicEnabled: true }),
  ).rejects.toMatchObject({ error: 'form_missing' });

  // On hold, the job must vanish from the list and refuse applications sent to its known slug.
  await api.post(`${HR}/requisitions/${job.requisitionId}/status`, { status: 'on-hold' });
  expect(await board()).toEqual([]);
  await expect(applyTo(visitor, job, sampleApplication('Asha Juma'))).rejects.toMatchObject({ status: 404 });
});

test('slugs are unique across companies, and a form gains a version only when its questions change', async () => {
  // Both companies post the same title, so a slug made from the title alone would clash.
  const [{ api, job }, other] = [await hiringCompany(), await hiringCompany()];
  expect(other.job.publicSlug).not.toBe(job.publicSlug);

  const path = `${HR}/application-forms/${job.applyFormId}`;
  // The first save sends only a title and must keep version 1; the second replaces the questions.
  // The status comes back though neither request sends it.
  expect(await api.put(path, { title: 'Renamed' })).toMatchObject({ version: 1 });
  expect(await api.put(path, { fields: [{ fieldId: 'name', type: 'short_text', label: 'Name' }] })).toMatchObject({
    version: 2,
    status: 'published',
  });
});

// Each row overrides one part of a valid application: first the answers, then the attachment.
// Pointing the file at another field leaves the CV question without one, and the oversized file
// exceeds the limit by a single byte once decoded.
test.each([
  ['no consent', { consent: false }, {}],
  ['a consent that is a text', { consent: 'no' }, {}],
  ['a malformed address', { email: 'asha@' }, {}],
  ['no CV', {}, { fieldId: 'other' }],
  ['a program as the CV', {}, { filename: 'cv.exe' }],
  ['an oversized CV', {}, { dataBase64: Buffer.alloc(MAX_FILE + 1).toString('base64') }],
])('an application with %s is refused', async (_fault, answers, cv) => {
  const { api, visitor, job } = await hiringCompany();
  await expect(applyTo(visitor, job, sampleApplication('Asha', answers, cv))).rejects.toMatchObject({ status: 422 });
  // A refusal must leave no half-made candidate behind.
  expect(await api.get(`${HR}/candidates`)).toEqual({ candidates: [] });
});

test('an accepted offer makes one employee, however often the candidate is hired, until HR deletes that one', async () => {
  const { api, board, sendOffer } = await hiringCompany();
  // Expiring today, the offer can still be sent and accepted.
  const { candidateId, setStatus } = await sendOffer({ baseSalary: 900_000, expiryDate: today() });

  // Still a draft, so acceptance has to wait until the offer is sent.
  await expect(setStatus('accepted')).rejects.toMatchObject({ status: 409 });
  await setStatus('sent');
  expect(await setStatus('accepted')).toHaveProperty('createdEmployee');
  // Goes back to 'offer' first, so that each call is a fresh move into 'hired'.
  const hireAgain = async () => {
    for (const stage of ['offer', 'hired']) await api.post(`${HR}/candidates/${candidateId}/stage`, { stage });
  };
  const staff = async () => (await api.get<{ employees: Employee[] }>(`${HR}/employees`)).employees;
  await hireAgain();
  // The candidate has been hired twice by now, yet there must be one employee.
  const [first, ...others] = await staff();
  expect(others).toEqual([]);
  await api.delete(`${HR}/employees/${first?.employeeId}`);
  await hireAgain();
  // With the first employee deleted, hiring again makes a new one, still at the offer's pay.
  expect(await staff()).toMatchObject([{ jobTitle: 'Accountant', baseSalary: 900_000 }]);
  // Three moves into 'hired' count as one hire. It fills the only opening, which takes the job off
  // the board.
  expect(await api.get(`${HR}/requisitions`)).toMatchObject({ requisitions: [{ hiredCount: 1, status: 'filled' }] });
  expect(await board()).toEqual([]);
  // Rejecting the hired candidate frees the opening, so the job is public again.
  await api.post(`${HR}/candidates/${candidateId}/stage`, { stage: 'rejected' });
  expect(await board()).toMatchObject([{ title: 'Accountant' }]);
});

// Turns the usual order round: the employee exists before the offer is accepted, so acceptance has
// to bring the terms to a record already made.
test('whoever is hired before they accept gets the pay and the start of the offer with it', async () => {
  const { api, sendOffer } = await hiringCompany();
  const { candidateId, setStatus } = await sendOffer({ baseSalary: 900_000, startDate: '2030-02-01' });
  await setStatus('sent');
  await api.post(`${HR}/candidates/${candidateId}/stage`, { stage: 'hired' });
  await setStatus('accepted');
  expect(await api.get(`${HR}/employees`)).toMatchObject({
    employees: [{ baseSalary: 900_000, hiredAt: '2030-02-01' }],
  });
});

test('a colleague who gets another post stays one employee, and a family that shares an address is paid each', async () => {
  const { api, job } = await hiringCompany({ openings: 5 });
  const colleague = { fullName: 'Asha Juma', email: 'juma@familia.test', phone: '0754 000 111', baseSalary: 700_000 };
  await api.post(`${HR}/employees`, colleague);
  // The default address differs from the colleague's by a capital and a trailing space, which must
  // not hide the match. Returns the employeeId that the candidate was linked to.
  async function hire(fullName: string, contact: object = { email: 'Juma@familia.test ' }) {
    const applicant = { ...job, fullName, ...contact };
    const { candidateId } = await api.post<Candidate>(`${HR}/candidates`, applicant);
    await api.post(`${HR}/candidates/${candidateId}/stage`, { stage: 'hired' });
    const { candidates } = await api.get<{ candidates: Candidate[] }>(`${HR}/candidates`);
    return candidates.find((candidate) => candidate.candidateId === candidateId)?.employeeId;
  }
  // The first two are the colleague under other spellings: a middle name, another order, a comma,
  // capitals. Neema shares the address but not the first name, so she becomes an employee of her
  // own, and only once although hired twice.
  for (const fullName of ['ASHA  Ally Juma', 'Juma, Asha', 'Neema Juma', 'Neema Juma']) await hire(fullName);
  // Here the e-mail is new, and the match rests on the phone number, written in its international
  // form.
  await hire('Juma Asha', { email: 'asha@kazi.test', phone: '+255754000111' });
  // The same phone with another name is another person.
  await hire('Asha Mrisho', { email: 'mrisho@kazi.test', phone: '0754000111' });
  const { employees } = await api.get<{ employees: Employee[] }>(`${HR}/employees`);
  // The colleague keeps the pay of 700,000, so hiring did not overwrite the record. The other two
  // had no offer and start at 0.
  expect(employees.map(({ fullName, baseSalary }) => [fullName, baseSalary])).toEqual([
    ['Asha Juma', 700_000],
    ['Neema Juma', 0],
    ['Asha Mrisho', 0],
  ]);
  expect(employees.find(({ fullName }) => fullName === 'Neema Juma')).toMatchObject({ employmentType: 'permanent' });
  // Of several who may be meant, the whole name tells who it is.
  const second = await api.post<Employee>(`${HR}/employees`, { ...colleague, fullName: 'Asha Mushi' });
  // Both colleagues called Asha share the address and the phone, so contact details and first name
  // cannot decide between them.
  expect(await hire('Asha Mushi')).toBe(second.employeeId);
});

test('an offer past its expiry day is expired and goes no further', async () => {
  const { api, sendOffer } = await hiringCompany();
  // Yesterday's expiry makes the stored draft read as expired at once, which also bars the step
  // from draft to sent.
  const { setStatus } = await sendOffer({ expiryDate: addDays(today(), -1) });

  expect(await api.get(`${HR}/offers`)).toMatchObject({ offers: [{ status: 'expired' }] });
  await expect(setStatus('sent')).rejects.toMatchObject({ error: 'wrong_offer_status' });
});

test('with an AI key, a candidate is screened against the requirements', async () => {
  // The notes below speak of one of the two requirements, and the expected score is 50.
  const { api, job, sendOffer } = await hiringCompany({ requirements: ['A class C licence', 'Fluent French'] });
  const { candidateId } = await sendOffer({});
  await api.patch(`${HR}/candidates/${candidateId}`, { notes: 'Showed us his licence.' });
  const screen = () => api.post(`${HR}/candidates/${candidateId}/screen`);
  // Without a key the request must fail with a message that says so.
  await expect(screen()).rejects.toMatchObject({ message: expect.stringContaining('not configured') });

  await api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  await screen();
  // The summary has to name the requirement first and carry the sandbox model's text after it.
  expect(await api.get(`${HR}/candidates?requisitionId=${job.requisitionId}`)).toMatchObject({
    candidates: [{ screening: { score: 50, summary: expect.stringMatching(/class C licence.*Sandbox/) } }],
  });
});
