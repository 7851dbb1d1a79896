/*
 * Fills a demo company with a letterhead, court and client reports, a live website, blog posts and
 * document templates with requests for them. It builds on the cases demo, whose first hearing
 * leads to the matter and client that the reports are about. Almost everything is written through
 * the HTTP API, one awaited call after another, because later calls use ids returned by earlier
 * ones. The letterhead has to be saved first, since the website takes the firm's name from it.
 */
import { wholeWebsite } from '#contract/attorneys/website/themes.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { casesDemo, inDays } from './cases/cases-demo.ts';
import { hearings, matters } from './firm-records.ts';
import { letterheadOf } from './papers.ts';

const AT = '/api/attorneys';

/**
 * Pairs each English text with its Swahili one.
 */
const entry = (title: string, titleSw: string, body: string, bodySw: string) => ({ title, titleSw, body, bodySw });

/**
 * The line breaks matter: letterheadOf splits on them and takes the first line as the firm's name.
 */
const LETTERHEAD = 'Mushi & Mollel Advocates\nSamora Avenue, Dar es Salaam\n+255 22 211 0450 · hello@demo.test';

const CONTENT = {
  phone: '+255 22 211 0450',
  whatsapp: '0754 210 450',
  email: 'hello@demo.test',
  address: 'Samora Avenue, Dar es Salaam',
  officeHours: 'Monday to Friday, 08:00 to 17:00',
  practiceAreas: [
    entry(
      'Commercial disputes',
      'Migogoro ya biashara',
      'Debt recovery and contract claims.',
      'Madai ya madeni na mikataba.',
    ),
    entry('Land', 'Ardhi', 'Searches, transfers and boundary disputes.', 'Upekuzi, uhamisho na migogoro ya mipaka.'),
    entry('Companies', 'Makampuni', 'BRELA registration and annual returns.', 'Usajili wa BRELA na ritani za mwaka.'),
  ],
  services: [
    entry('Monthly retainer', 'Ada ya kila mwezi', 'An advocate on call for a fixed fee.', 'Wakili wako kwa ada moja.'),
  ],
  team: [{ title: 'Neema Mushi', subtitle: 'Managing partner', subtitleSw: 'Mbia kiongozi' }],
  testimonials: [{ title: 'Asha Mrisho', body: 'They told me where my case stood every month.' }],
  faqs: [
    entry(
      'What should I bring?',
      'Nilete nini?',
      'Your ID and every paper you hold.',
      'Kitambulisho na nyaraka zako zote.',
    ),
  ],
};

/**
 * Each row holds title, Swahili title, status and excerpt, in the order fillWebPresence unpacks
 * them. One row stays a draft, so the demo has a post in both states.
 */
const POSTS = [
  [
    'Five checks before you buy land',
    'Mambo matano kabla ya kununua ardhi',
    'published',
    'Begin with an official search at the land registry.',
  ],
  [
    'Filing your annual return at BRELA',
    'Kuwasilisha ritani ya mwaka BRELA',
    'published',
    'A late return draws a penalty for every month.',
  ],
  [
    'Ending a contract of employment fairly',
    'Kumaliza mkataba wa ajira kwa haki',
    'draft',
    'A fair reason needs a fair procedure.',
  ],
];

/**
 * Each row holds title, price in shillings, description and opening clause. The "as const" keeps
 * the price typed as a number; without it every item would be typed as string or number.
 */
const TEMPLATES = [
  [
    'Tenancy agreement',
    50_000,
    'For letting a house, a shop or an office.',
    '{{partyName}} lets the premises below to {{otherParty}}.',
  ],
  [
    'Demand letter',
    30_000,
    'Claim a debt formally before going to court.',
    '{{partyName}} demands that {{otherParty}} pays within 14 days.',
  ],
  [
    'Power of attorney',
    75_000,
    'Let someone act on your behalf.',
    '{{partyName}} appoints {{otherParty}} as lawful attorney.',
  ],
] as const;

/**
 * The keys must match the {{...}} placeholders in the template bodies: partyName and otherParty
 * stand in the opening clauses, details in the shared body.
 */
const QUESTIONS = [
  { key: 'partyName', label: 'Party name', required: true },
  { key: 'otherParty', label: 'Other party', required: true },
  { key: 'details', label: 'Details', type: 'textarea', required: true },
];

async function fillWebPresence({ api, context }: DemoCompany) {
  // The first letterhead line names the site, here the firm's name saved at the start of fill.
  const website = wholeWebsite(CONTENT, letterheadOf(context)[0] ?? '');
  await api.patch(`${AT}/public-sites`, { slug: '', status: 'live', customDomain: '', branding: {}, website });
  for (const [title, titleSw, status, excerpt] of POSTS)
    await api.post(`${AT}/blog-posts`, {
      title,
      titleSw,
      status,
      excerpt,
      category: 'Insights',
      bodyHtml: `<p>${excerpt}</p>`,
    });

  // Matched to TEMPLATES by position, so a fourth template would need a fourth buyer or its
  // request would go out without a name.
  const buyers = ['Rehema Kileo', 'Juma Shabani', 'Grace Mollel'];
  for (const [index, [title, priceTzs, description, opening]] of TEMPLATES.entries()) {
    // Three numbered headings are the same for all templates; only the opening clause under the
    // first differs.
    const bodyTemplate = `1. PARTIES\n${opening}\n2. PARTICULARS\n{{details}}\n3. SIGNATURES\nSigned at Dar es Salaam by {{partyName}}.`;
    const template = { title, priceTzs, description, bodyTemplate, interviewSchema: { fields: QUESTIONS } };
    const { templateId } = await api.post<{ templateId: string }>(`${AT}/doc-templates`, template);
    // The template must exist first, as its returned id goes into the request. The first request
    // is a direct download and the other two ask for the firm's review, so both modes appear.
    await api.post(`${AT}/doc-jobs`, {
      templateId,
      mode: index === 0 ? 'diy_download' : 'firm_review',
      submitterName: buyers[index],
      answers: { partyName: buyers[index], otherParty: 'Hamisi Mtoro', details: 'Plot 14, Block C, Mbezi Beach.' },
      disclaimerAck: true,
    });
  }
}

async function fillReports({ api, context }: DemoCompany) {
  const [hearing] = hearings.list(context);
  // Without a hearing there is no matter or client to report on, so this part is left out and the
  // rest of the demo still fills.
  if (!hearing) return;
  const { hearingId, matterId, venue = '' } = hearing;
  const { clientId } = matters.get(context, matterId);
  // The hearing is marked as held before its report is posted. Its venue is sent back as it was,
  // or as an empty text if it had none.
  await api.patch(`${AT}/hearings/${hearingId}`, {
    status: 'held',
    venue,
    outcome: 'Referred to mediation.',
    nextHearingAt: '',
  });
  await api.post(`${AT}/hearings/${hearingId}/reports`, {
    summary: 'The defence asked for time to file its list of documents.',
    nextSteps: 'Serve our witness statements.',
    publishToClient: true,
  });
  // Recorded before the client reports are drafted, and dated yesterday so that it reads as work
  // already done.
  await api.post(`${AT}/activities`, {
    matterId,
    kind: 'institution',
    purpose: 'Collected the certified proceedings',
    location: 'High Court registry, Kivukoni',
    occurredAt: inDays(-1, '10:30'),
    geo: { lat: -6.81606, lng: 39.29452 },
    billable: false,
    publishToClient: true,
  });
  // Shared by both drafts and the schedule, so they agree on language and on leaving internal work
  // out.
  const order = { language: 'en', polish: false, includeInternal: false };
  const draft = (preset: string) =>
    api.post<{ reportId: string }>(`${AT}/clients/${clientId}/engagement-reports`, { ...order, period: { preset } });
  // The quarterly report is published and the monthly one stays a draft, which shows both states.
  const { reportId } = await draft('quarterly');
  await api.post(`${AT}/engagement-reports/${reportId}/transition`, { to: 'published' });
  await draft('monthly');
  // The client goes in the body here, while the drafts above name it in the path.
  await api.post(`${AT}/engagement-reports/schedules`, { ...order, clientId, frequency: 'monthly' });
}

export const practiceDemo = defineDemo({
  name: 'attorneys-practice',
  needs: [casesDemo],
  async fill(company) {
    // Must come before fillWebPresence, which reads this letterhead back for the site's name.
    await company.api.patch(`${AT}/settings`, { letterhead: LETTERHEAD });
    await fillReports(company);
    await fillWebPresence(company);
  },
});
