import { addDays, today } from '#contract/calendar-day.ts';
import type { Candidate, CandidateStage } from '#contract/recruiting/candidate.ts';
import type { Offer } from '#contract/recruiting/offer.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { staffDemo } from '#server/hr-payroll/demo/staff-demo.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { applyTo, publishJob, sampleApplication } from './sample-postings.ts';

const HR = '/api/hr-payroll';
const BENEFITS = ['NSSF and NHIF cover for you and your family', '28 days of annual leave', 'Lunch on working days'];

interface Posting extends Partial<Requisition> {
  title: string;
  applicants: Record<string, CandidateStage>;
}

const POSTINGS: Posting[] = [
  {
    title: 'Senior Accountant',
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
    department: 'Sales',
    location: 'Dar es Salaam',
    workplaceType: 'remote',
    employmentType: 'intern',
    descriptionHtml: '<p>Spend six months running our social pages and our WhatsApp catalogue.</p>',
    requirements: ['A recent diploma or degree', 'Samples of your writing'],
    applicants: {},
  },
];

async function advance(api: ApiClient, { candidateId, requisitionId }: Candidate, stage: CandidateStage | undefined) {
  await api.post(`${HR}/candidates/${candidateId}/stage`, { stage });
  if (stage === 'interview') {
    await api.patch(`${HR}/candidates/${candidateId}`, { rating: 4, experienceYears: 5 });
    const scheduledAt = `${addDays(today(), 3)}T07:00:00.000Z`;
    await api.post(`${HR}/interviews`, {
      candidateId,
      requisitionId,
      scheduledAt,
      mode: 'on_site',
      location: 'Boardroom',
    });
  }
  if (stage === 'offer') {
    await api.patch(`${HR}/candidates/${candidateId}`, { rating: 5, experienceYears: 7, expectedSalary: 2_200_000 });
    const dates = { startDate: addDays(today(), 30), expiryDate: addDays(today(), 10) };
    const { offerId } = await api.post<Offer>(`${HR}/offers`, { candidateId, baseSalary: 2_200_000, ...dates });
    await api.post(`${HR}/offers/${offerId}/status`, { status: 'sent' });
  }
}

export const recruitingDemo = defineDemo({
  name: 'recruiting',
  needs: [staffDemo],
  async fill({ api }) {
    for (const { applicants, ...details } of POSTINGS.toReversed()) {
      const job = await publishJob(api, { ...details, benefits: BENEFITS, applicationDeadline: addDays(today(), 21) });
      for (const name of Object.keys(applicants)) await applyTo(api, job, sampleApplication(name));
      const listed = await api.get<{ candidates: Candidate[] }>(`${HR}/candidates?requisitionId=${job.requisitionId}`);
      for (const candidate of listed.candidates) await advance(api, candidate, applicants[candidate.fullName]);
    }
    await api.post(`${HR}/recruiting/tasks`, { title: "Call Rehema's referees", dueDate: addDays(today(), 2) });
    await api.post(`${HR}/recruiting/tasks`, { title: 'Shortlist the sales applicants', status: 'in_progress' });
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
