/*
 * Fills a demo company with one roofing project in mid-course and a second one still planned, by
 * posting to the same API that users call. Dates are counted in days from today, so the story
 * stays equally fresh whenever it is loaded. The main project is created first, because its id
 * goes into the plan, the money and the site records that three helpers then add one after
 * another. Within a helper the requests are awaited in turn, since later ones use ids and
 * positions that earlier ones produced.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { BoqItem, Claim, Variation } from '#contract/teamwork/project-money.ts';
import type { Project } from '#contract/teamwork/project.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { partiesDemo } from '#server/accounting/parties/parties-demo.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { staffDemo } from '#server/hr-payroll/demo/staff-demo.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { type DemoCompany, defineDemo } from '#server/platform/demo.ts';

const API = '/api/teamwork';
const SCHOOL = 'Uhuru Secondary School';

const inDays = (days: number) => addDays(today(), days);

/**
 * Start days are offsets from today and negative ones lie in the past. The tasks run back to back:
 * the trusses start on day -24 and take 12 days up to -13, and block A follows on -12. A task
 * without a percentage has not begun.
 */
const PHASES: Record<string, [title: string, startsIn: number, days: number, percentComplete?: number][]> = {
  'Strip and prepare': [
    ['Remove the old sheets', -30, 6, 100],
    ['Replace rotten trusses', -24, 12, 100],
  ],
  'New roof': [
    ['Roof classroom block A', -12, 14, 70],
    ['Roof classroom block B', 2, 14],
    ['Gutters and rainwater tank', 16, 8],
  ],
};

/**
 * The rated items add up to the contract value set in fill: 900,000 + 1,680,000 + 5,220,000 +
 * 15,600,000 = 23,400,000. Change a rate or quantity and that figure has to change with it. The
 * order matters too, because claims refer to items by position.
 */
const PRICED = [
  {
    itemCode: 'A.1',
    description: 'Site set-up and safety',
    unit: 'sum',
    quantity: 1,
    rate: 900_000,
    costCode: 'preliminaries',
  },
  { itemCode: 'B.1', description: 'Strip the old roof', unit: 'm2', quantity: 480, rate: 3500, costCode: 'labour' },
  {
    itemCode: 'B.2',
    description: 'Treated timber trusses',
    unit: 'pcs',
    quantity: 36,
    rate: 145_000,
    costCode: 'material',
  },
  {
    itemCode: 'C.1',
    description: 'Gauge 28 sheets, supplied and fixed',
    unit: 'm2',
    quantity: 480,
    rate: 32_500,
    costCode: 'material',
  },
  { itemCode: 'D.1', description: 'Rainwater tank, 10,000 litres', unit: 'pcs', quantity: 1, isProvisional: true },
];

async function plan({ api, context }: DemoCompany, projectId: string): Promise<void> {
  // A missing employee leaves this undefined instead of stopping the fill. The match is on the
  // full name, so it must stay spelt as the staff demo has it.
  const assignedToUserId = employees.findBy(context, { fullName: 'Baraka Mwakyusa' })?.employeeId;
  const add = async (task: object) =>
    (await api.post<TeamworkTask>(`${API}/tasks`, { projectId, assignedToUserId, ...task })).taskId;
  // Declared outside the phase loop so that the chain of predecessors runs on from one phase into
  // the next.
  const steps: string[] = [];
  for (const [phase, work] of Object.entries(PHASES)) {
    // 100 gives completed, 70 gives in_progress, and a task with no percentage gives undefined,
    // which leaves the status unset.
    const statusOf = (percent?: number) => (percent === 100 ? 'completed' : percent && 'in_progress');
    // A phase takes its status from its first task alone. That holds for this data: the first
    // phase is finished and the second has its first roof at 70 percent.
    const parentTaskId = await add({ title: phase, status: statusOf(work[0]?.[3]) });
    for (const [title, startsIn, durationDays, percentComplete] of work) {
      // The first day counts as a working day, hence the minus one: 6 days from -30 end on -25.
      const dates = { startDate: inDays(startsIn), dueDate: inDays(startsIn + durationDays - 1), durationDays };
      // The slice is read before the push, so it holds the previous task's id, or nothing for the
      // very first task.
      steps.push(
        await add({
          title,
          parentTaskId,
          percentComplete,
          status: statusOf(percentComplete),
          predecessorIds: steps.slice(-1),
          ...dates,
        }),
      );
    }
  }
  await add({ title: 'Handover to the school board', isMilestone: true, dueDate: inDays(28) });
  await api.post(`${API}/projects/${projectId}/baseline`, { overwrite: false });
  // Comes after the baseline, which was taken with the first dates. Block A, the third step, slips
  // from day 1 to day 4, and 17 days from -12 also end on day 4, so both fields agree.
  await api.put(`${API}/tasks/${steps[2]}`, { dueDate: inDays(4), durationDays: 17 });
}

async function priceAndClaim({ api }: DemoCompany, path: string): Promise<void> {
  const items: BoqItem[] = [];
  // Posted one by one so that items keeps the order of PRICED, which measure relies on.
  for (const item of PRICED) items.push((await api.post<{ item: BoqItem }>(`${path}/boq`, item)).item);
  const budget = { material: 13_500_000, labour: 3_200_000, plant: 600_000, preliminaries: 700_000 };
  await api.put(`${path}/budget`, {
    lines: Object.entries(budget).map(([costCode, budgetAmount]) => ({ costCode, budgetAmount })),
  });
  // A second budget for the same cost code counts as a revision: labour keeps its first 3,200,000
  // beside the revised 3,650,000.
  await api.put(`${path}/budget`, { lines: [{ costCode: 'labour', budgetAmount: 3_650_000 }] });

  // Quantities are given by position in PRICED, and a zero drops the item from the claim. So [0,
  // 0, 16, 168] claims 16 trusses and 168 m2 of sheets only.
  function measure(from: number, to: number, quantities: number[]) {
    const lines = quantities.flatMap((quantityThisPeriod, place) =>
      quantityThisPeriod ? { boqItemId: items[place]?.boqItemId, quantityThisPeriod } : [],
    );
    return api.post<{ claim: Claim }>(`${path}/claims`, { periodStart: inDays(from), periodEnd: inDays(to), lines });
  }
  const { claim } = await measure(-30, -16, [1, 480, 20]);
  await api.post(`${API}/claims/${claim.claimId}/certify`, { raiseInvoice: true });
  // Left uncertified, so one claim still awaits a decision. With the 20 trusses of the first
  // claim, these 16 make up the full 36.
  await measure(-15, -1, [0, 0, 16, 168]);

  // Six trusses at the priced 145,000 make 870,000. This variation is approved, while the omission
  // below stays open.
  const extra = { description: 'Six more trusses found rotten in block B', value: 870_000, costCode: 'material' };
  const { variation } = await api.post<{ variation: Variation }>(`${path}/variations`, extra);
  await api.post(`${API}/variations/${variation.variationId}/approve`);
  await api.post(`${path}/variations`, { description: 'Leave out the store room ceiling', value: -350_000 });
}

async function recordSite({ api }: DemoCompany, path: string): Promise<void> {
  const siteClerk = {
    key: 'site_clerk',
    label: 'Site Clerk',
    permissions: ['record_measurement', 'view_diary', 'approve_variation'],
  };
  // The limit lies between the two variations: the open 350,000 is within it and the approved
  // 870,000 is above it.
  await api.put(`${API}/projects/settings`, {
    settings: { customRoles: [{ ...siteClerk, approvalLimitTzs: 500_000 }] },
  });
  const rain = { weather: 'Rain from 13:00', delays: 'Roof too wet to work on', delayHours: 4 };
  const days = [
    { narrative: 'Purlins fixed on block A' },
    { narrative: 'North slope sheeted', ...rain },
    { narrative: 'South slope begun' },
  ];
  for (const [place, day] of days.entries()) {
    // The three entries fall on the three days before today. The day is spread last, so the rain
    // replaces the sunny default.
    await api.post(`${path}/site-diary`, {
      entryDate: inDays(place - 3),
      weather: 'Sunny',
      crewCount: 8,
      plant: 'Scaffold, generator',
      ...day,
    });
  }
  const snag = { assignedToName: 'Baraka Mwakyusa', dueDate: inDays(5) };
  await api.post(`${path}/snags`, {
    ...snag,
    description: 'Leak at the ridge cap',
    location: 'Block A, room 2',
    severity: 'high',
  });
  await api.post(`${path}/snags`, {
    ...snag,
    description: 'Fascia board not painted',
    location: 'Block A, east end',
    severity: 'low',
  });
  for (const [name, kind, costRate] of [
    ['Fundi Mwinyi, foreman', 'person', 6000],
    ['Generator, 7 kVA', 'plant', 4500],
    ['Canter T 482 DKL', 'vehicle', 18_000],
  ]) {
    await api.post(`${API}/resources`, { name, kind, costRate, capacityHoursPerDay: 8, status: 'active' });
  }
}

/**
 * The parties and staff demos are needed because the customer and the assignee are looked up by
 * name.
 */
export const projectsDemo = defineDemo({
  name: 'teamwork-projects',
  needs: [partiesDemo, staffDemo],
  async fill(company) {
    const { api, context } = company;
    const { project } = await api.post<{ project: Project }>(`${API}/projects`, {
      name: 'Re-roofing of two classroom blocks',
      code: 'USS-014',
      clientName: SCHOOL,
      customerId: customers.findBy(context, { displayName: SCHOOL })?.customerId,
      startDate: inDays(-30),
      endDate: inDays(28),
      contractValue: 23_400_000,
      retentionPercent: 10,
      whtPercent: 5,
    });
    const { projectId } = project;
    await plan(company, projectId);
    await priceAndClaim(company, `${API}/projects/${projectId}`);
    await recordSite(company, `${API}/projects/${projectId}`);
    // Tagged with the project, so it counts towards its actual cost.
    await api.post('/api/accounting/invoices', {
      documentType: 'expense',
      status: 'approved',
      projectId,
      customerName: 'Mwinyi Roofing Crew',
      lines: [{ description: 'Roofing crew and timber, first month', unitPrice: 4_260_000 }],
    });
    await api.post(`${API}/projects`, {
      name: 'Water tank stands',
      code: 'MVL-002',
      clientName: 'Meru View Lodge',
      status: 'planned',
      startDate: inDays(35),
      contractValue: 6_800_000,
    });
  },
});
