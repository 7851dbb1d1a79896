/*
 * Fills a demo company with jobs, applicants, hiring plans, interviews, an offer, tasks and a
 * visa. Nearly everything goes through the API client, so the records pass the same checks as real
 * ones. The API dates them at the present, so backdate and one direct update then move them into
 * the past. Each job is published and dated before its applicants apply, and the candidates are
 * then listed, dated and advanced to the stage that POSTINGS gives them.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import type { Candidate, CandidateStage } from '#contract/recruiting/candidate.ts';
import type { Offer } from '#contract/recruiting/offer.ts';
import type { RecruitingActivity, Requisition } from '#contract/recruiting/requisition.ts';
import { staffDemo } from '#server/hr-payroll/demo/staff-demo.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import { backdate, defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { draftPipeline, draftScorecard } from './ai-rules.ts';
import { requisitions } from './records.ts';
import { applyTo, publishJob, sampleApplication } from './sample-postings.ts';

const HR = '/api/hr-payroll';
const BENEFITS = ['NSSF and NHIF cover for you and your family', '28 days of annual leave', 'Lunch on working days'];

const COVER_LETTER = 'I have done this work for some years, and can start within a month.';

/**
 * daysAgo and applicants steer the demo and are not sent with the job. applicants maps each full
 * name to the stage the candidate ends in, and the order of its keys sets both phone number and
 * day of application.
 */
interface Posting extends Partial<Requisition> {
  title: string;
  daysAgo: number;
  applicants: Record<string, CandidateStage>;
}

/**
 * Listed newest first. Applicants follow two days apart, so daysAgo must be at least twice their
 * number: six accountants in 12 days bring the last to today, and a seventh would apply in the
 * future.
 */
const POSTINGS: Posting[] = [
  {
    title: 'Senior Accountant',
    daysAgo: 12,
    department: 'Finance',
    location: 'Dar es Salaam',
    workplaceType: 'hybrid',
    salaryMin: 1_800_000,
    salaryMax: 2_400_000,
    descriptionHtml:
      '<p>We supply builders from two branches, and need an accountant who closes the month on time.</p>' +
      '<h3>What you will do</h3><ul><li>Keep the ledger and reconcile the banks</li>' +
      '<li>File VAT and PAYE returns with TRA</li><li>Lead two junior accountants</li></ul>',
    requirements: ['CPA (T), registered with NBAA', 'Four years in a trading company', 'Fluent Swahili and English'],
    applicants: {
      'Rehema Kileo': 'offer',
      'Baraka Mwakasege': 'interview',
      'Zuhura Mfaume': 'screening',
      'Godfrey Lyimo': 'applied',
      'Upendo Sanga': 'applied',
      'Hamisi Kondo': 'rejected',
    },
  },
  {
    title: 'Field Sales Representative',
    daysAgo: 20,
    department: 'Sales',
    location: 'Arusha',
    openings: 3,
    salaryMin: 650_000,
    salaryMax: 900_000,
    descriptionHtml:
      '<p>Visit building sites around Arusha and Moshi, and turn contractors into regular customers.</p>',
    requirements: ['Two years in field sales', 'A motorcycle licence'],
    applicants: { 'Elibariki Mollel': 'interview', 'Naomi Laizer': 'screening', 'Yusuf Msuya': 'applied' },
  },
  {
    title: 'Delivery Driver',
    daysAgo: 24,
    department: 'Operations',
    location: 'Dar es Salaam',
    employmentType: 'contract',
    openings: 2,
    salaryMin: 550_000,
    descriptionHtml: '<p>Deliver cement, steel and roofing from our Vingunguti yard in a seven-tonne lorry.</p>',
    requirements: ['A class C licence', 'A clean driving record'],
    applicants: { 'Said Mbwana': 'applied' },
  },
  {
    title: 'Digital Marketing Intern',
    daysAgo: 26,
    department: 'Sales',
    location: 'Dar es Salaam',
    workplaceType: 'remote',
    employmentType: 'intern',
    descriptionHtml: '<p>Spend six months running our social pages and our WhatsApp catalogue.</p>',
    requirements: ['A recent diploma or degree', 'Samples of your writing'],
    applicants: {},
  },
];

/**
 * Taken by the stage's position, so a seventh stage would get no colour.
 */
const STAGE_COLOURS = ['#408dfb', '#8b5cf6', '#dc9d28', '#14b0c4', '#22b378', '#e666b0'];

/** How the company hires for the job, and on what it marks the candidates. */
async function planHiring(api: ApiClient, { requisitionId, title: jobTitle }: Requisition): Promise<void> {
  // Calls the drafting rules directly, not through the AI routes, so the demo needs no language
  // model. The fixed employment type holds because fill plans only full-time jobs.
  const { name, stages } = draftPipeline({ jobTitle, employmentType: 'full-time' });
  await api.post(`${HR}/pipelines`, {
    name,
    requisitionId,
    stages: stages.map((stage, sortOrder) => ({ ...stage, sortOrder, color: STAGE_COLOURS[sortOrder] })),
  });
  await api.post(`${HR}/scorecards`, { ...draftScorecard({ jobTitle }), requisitionId });
}

/**
 * Takes fractions of a day as well, which the spreading of activity dates in fill relies on: 2.5
 * gives the moment 60 hours ago.
 */
const momentAgo = (days: number) => new Date(now().getTime() - days * DAY_MS).toISOString();

/**
 * Moves the candidate first, then adds what the stage calls for: a rating and an interview, or a
 * rating and a sent offer. The other stages need nothing more.
 */
async function advance(
  { api }: DemoCompany,
  { candidateId, requisitionId }: Candidate,
  stage: CandidateStage | undefined,
  interviewDay: string,
) {
  await api.post(`${HR}/candidates/${candidateId}/stage`, { stage });
  if (stage === 'interview') {
    await api.patch(`${HR}/candidates/${candidateId}`, { rating: 4, experienceYears: 5 });
    // 07:00 UTC is ten in the morning in Tanzania.
    await api.post(`${HR}/interviews`, {
      candidateId,
      requisitionId,
      scheduledAt: `${interviewDay}T07:00:00.000Z`,
      mode: 'on_site',
      location: 'Boardroom',
    });
  }
  if (stage === 'offer') {
    await api.patch(`${HR}/candidates/${candidateId}`, { rating: 5, experienceYears: 7, expectedSalary: 2_200_000 });
    // The expiry must lie ahead, because an offer past its day can no longer be marked sent.
    const dates = { startDate: addDays(today(), 30), expiryDate: addDays(today(), 10) };
    const { offerId } = await api.post<Offer>(`${HR}/offers`, { candidateId, baseSalary: 2_200_000, ...dates });
    // An offer is created as a draft, so sending it takes a second request.
    await api.post(`${HR}/offers/${offerId}/status`, { status: 'sent' });
  }
}

export const recruitingDemo = defineDemo({
  name: 'recruiting',
  needs: [staffDemo],
  async fill(company) {
    const { api, context } = company;
    // Runs from the oldest posting to the newest, 26, 24, 20 and 12 days ago, so the order of
    // creation agrees with the dates given afterwards.
    for (const { applicants, daysAgo, ...details } of POSTINGS.toReversed()) {
      // A deadline three weeks ahead keeps the job open to the applications sent below.
      const job = await publishJob(api, { ...details, benefits: BENEFITS, applicationDeadline: addDays(today(), 21) });
      backdate(context, job.requisitionId, momentAgo(daysAgo));
      // The public list sorts by publishedAt, so it has to move back along with the record's own
      // date.
      requisitions.update(context, job.requisitionId, { publishedAt: momentAgo(daysAgo) });
      // Reads the type from the returned job, since two of the postings leave it out. The contract
      // and intern jobs get no plan.
      if (job.employmentType === 'full-time') await planHiring(api, job);
      const names = Object.keys(applicants);
      for (const [place, name] of names.entries()) {
        // Gives each applicant of a job a different number: with daysAgo 12, the first gets the
        // groups 754 394 204 and the second 755 394 287.
        const phone = `+255 7${54 + place} ${310 + daysAgo * 7} ${204 + place * 83}`;
        await applyTo(api, job, sampleApplication(name, { phone, cover_letter: COVER_LETTER }));
      }
      // Applying returns no candidate id, so the candidates are fetched by job and matched to the
      // postings by name.
      const listed = await api.get<{ candidates: Candidate[] }>(`${HR}/candidates?requisitionId=${job.requisitionId}`);
      for (const candidate of listed.candidates) {
        const { candidateId, fullName } = candidate;
        // Counted from the name's place in the posting, so the order of the fetched list does not
        // matter: for the 12-day job the first applied 10 days ago, the second 8.
        const appliedDaysAgo = daysAgo - 2 * (names.indexOf(fullName) + 1);
        backdate(context, candidateId, momentAgo(appliedDaysAgo));
        // Puts interviews ahead of today: in 2 days for the 12-day job, in 3 for the 20-day one.
        await advance(company, candidate, applicants[fullName], addDays(today(), 1 + Math.round(daysAgo / 10)));
        // Fetched after advance, so that the entries made by the stage change and the offer are
        // dated too.
        const { activity } = await api.get<{ activity: RecruitingActivity[] }>(
          `${HR}/candidates/${candidateId}/activity`,
        );
        // Spreads the entries from the application towards today by dividing its age: for a
        // candidate who applied 10 days ago, the reversed list gets 10, 5 and about 3.3 days.
        for (const [later, { activityId }] of activity.toReversed().entries())
          backdate(context, activityId, momentAgo(appliedDaysAgo / (later + 1)));
      }
    }
    await api.post(`${HR}/recruiting/tasks`, { title: "Call Rehema's referees", dueDate: addDays(today(), 2) });
    await api.post(`${HR}/recruiting/tasks`, { title: 'Shortlist the sales applicants', status: 'in_progress' });
    // Issued 705 days ago with 25 left, this is a permit of 730 days close to its end.
    await api.post(`${HR}/visas`, {
      personName: 'Rajesh Patel',
      nationality: 'IN',
      country: 'TZ',
      status: 'approved',
      permitNumber: 'WP-B-204418',
      issueDate: addDays(today(), -705),
      expiryDate: addDays(today(), 25),
    });
  },
});
