/*
 * Fills a demo company with farm labour data by posting to the same API routes the app serves, so
 * the usual rules and bookings apply. It builds on the farms demo: the workers already there do
 * the piece work, and permanent staff are added beside them. A project comes first, because work
 * entries and a purchase refer to it. Dates are counted back from today, so the season looks
 * current whenever the demo is filled.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { FarmWorker, PieceRateJob, WorkerGroup } from '#contract/farming/labour/labour-records.ts';
import type { ExpenseGroup, WeeklySettlement } from '#contract/farming/labour/pay.ts';
import type { FarmProject, ProjectTask } from '#contract/farming/labour/projects.ts';
import { type DemoCompany, defineDemo } from '#server/platform/demo.ts';
import { farmsDemo } from '../manage/farms-demo.ts';

/**
 * A negative count gives a coming day: daysAgo(-90) is ninety days ahead.
 */
const daysAgo = (days: number) => addDays(today(), -days);

function poster({ api }: DemoCompany) {
  return <Reply>(path: string, body: object = {}) => api.post<Reply>(`/api/contract-farming/${path}`, body);
}

type Post = ReturnType<typeof poster>;

const STAFF = [
  ['Baraka Mwinuka', 'Farm supervisor', '+255754318820', 450_000],
  ['Rehema Kalinga', 'Storekeeper', '+255713556094', 320_000],
  ['Salum Ngonyani', 'Tractor operator', '+255786240175', 380_000],
] as const;

/**
 * workAndPay takes the created jobs by position, so the order here must stay weeding,
 * transplanting, bagging.
 */
const JOBS = [
  ['Weeding', 'Kupalilia', 'acre', 45_000],
  ['Transplanting rice', 'Kupandikiza mpunga', 'acre', 70_000],
  ['Bagging beans', 'Kufunga maharage', 'bag', 1500],
] as const;

async function planSeason(post: Post): Promise<string> {
  // The field is defined before the project that fills it in as soil_type.
  await post('custom-fields', {
    entityType: 'project',
    fieldLabel: 'Soil type',
    fieldLabelSw: 'Aina ya udongo',
    isRequired: false,
  });
  const { project } = await post<{ project: FarmProject }>('projects', {
    name: 'Dakawa maize',
    code: 'MZ-01',
    seasonLabel: 'Vuli',
    cropName: 'Maize',
    cropVariety: 'SC 627',
    areaAcres: 2.5,
    gpsLat: -6.4505,
    gpsLng: 37.5345,
    plannedStartDate: daysAgo(46),
    plannedEndDate: daysAgo(-90),
    budgetTzs: 1_600_000,
    status: 'active',
    linkedPlotLabel: 'Plot A1',
    customFields: { soil_type: 'Clay loam', _gpsSource: 'manual' },
  });
  const path = `projects/${project.projectId}`;
  // Start and end are given in days ago, so [18, -40] runs from eighteen days back to forty days
  // ahead. The new task's id is returned because later tasks name it as a dependency or parent,
  // which fixes the order of these calls.
  async function addTask(name: string, wbsCode: string, [start, end]: [number, number], more: object) {
    const dates = { plannedStartDate: daysAgo(start), plannedEndDate: daysAgo(end) };
    return (await post<{ task: ProjectTask }>(`${path}/tasks`, { name, wbsCode, ...dates, ...more })).task.taskId;
  }
  const done = { status: 'done', percentComplete: 100 };
  const planted = await addTask('Plough and plant', '1', [46, 32], {
    ...done,
    plannedCostTzs: 420_000,
    actualCostTzs: 405_000,
  });
  const care = await addTask('Crop care', '2', [18, -40], {
    status: 'in_progress',
    percentComplete: 35,
    dependsOn: [planted],
  });
  // The actual cost matches the weeding logged in the settled period: 2.5 acres at 45,000 is
  // 112,500.
  await addTask('First weeding', '2.1', [18, 10], {
    ...done,
    parentTaskId: care,
    plannedCostTzs: 120_000,
    actualCostTzs: 112_500,
  });
  await addTask('Harvest and shell', '3', [-80, -90], { plannedCostTzs: 350_000, dependsOn: [care] });
  // Stages are entered in season order, on days that agree with the tasks: planting ends 32 days
  // ago, and weeding falls between 18 and 10 days ago.
  await post(`${path}/advance-stage`, {
    stage: 'planting',
    title: 'Entered Planting · Kupanda',
    eventDate: daysAgo(32),
  });
  await post(`${path}/advance-stage`, {
    stage: 'weeding',
    title: 'Entered Weeding · Kupalilia',
    eventDate: daysAgo(14),
  });
  return project.projectId;
}

/**
 * Expects at least three worker ids, in list order. Jobs come first because entries need their
 * ids, and work and advances must be in place before the settlement run that gathers them.
 */
async function workAndPay(post: Post, [hamisi, zainabu, yohana]: string[], groupId: string, projectId: string) {
  const jobs = [];
  for (const [jobName, jobNameSw, unit, rateTzs] of JOBS) {
    jobs.push((await post<{ job: PieceRateJob }>('piece-rate-jobs', { jobName, jobNameSw, unit, rateTzs })).job.jobId);
  }
  const [weeding, transplanting, bagging] = jobs;
  const maize = { pieceRateJobId: weeding, farmId: 'farm-dakawa', plotId: 'plot-a1', projectId };
  const beans = { pieceRateJobId: bagging, farmId: 'farm-kiwangwa', plotId: 'plot-kilimani' };
  const rice = { pieceRateJobId: transplanting, farmId: 'farm-dakawa', plotId: 'plot-mtoni' };
  // The first three entries fall inside the settled period of 14 to 8 days ago. The last two are
  // more recent and stay unsettled, so the demo also shows work still waiting for pay.
  for (const entry of [
    { ...maize, workerId: hamisi, unitQty: 1.5, workDate: daysAgo(13), qualityRating: 90 },
    { ...maize, workerId: zainabu, unitQty: 1, workDate: daysAgo(12), qualityRating: 95 },
    { ...beans, workerId: yohana, unitQty: 7, workDate: daysAgo(9) },
    { ...rice, groupId, unitQty: 2, workDate: daysAgo(2), qualityRating: 85 },
    { ...maize, workerId: hamisi, unitQty: 0.5, workDate: daysAgo(1) },
  ]) {
    await post('work-log', entry);
  }
  // Dated on the first day of the period. Hamisi's 1.5 acres earn 67,500, and recovering this
  // 20,000 leaves 47,500 to pay.
  await post('advances', {
    workerId: hamisi,
    amountTzs: 20_000,
    advanceDate: daysAgo(14),
    purpose: 'food',
    paymentMethod: 'cash',
  });
  await post('advances', {
    groupId,
    amountTzs: 30_000,
    advanceDate: daysAgo(3),
    purpose: 'transport',
    paymentMethod: 'cash',
  });

  // The run covers workers only, and the group's work and advance are dated after it ends, so both
  // remain open.
  const run = { type: 'worker', workerIds: [], periodStartDate: daysAgo(14), periodEndDate: daysAgo(8) };
  const { created } = await post<{ created: WeeklySettlement[] }>('weekly-settlements', run);
  for (const { settlementId, workerId } of created) {
    await post(`weekly-settlements/${settlementId}/approve`);
    // Approval must come before payment. Yohana's settlement, seven bags at 1,500 or 10,500, stops
    // at approved so that one is left to pay.
    if (workerId !== yohana) await post(`weekly-settlements/${settlementId}/pay`);
  }
}

async function buyInputs(post: Post, projectId: string): Promise<void> {
  const { group } = await post<{ group: ExpenseGroup }>('expense-groups', {
    subject: 'Sprayer and protective gear',
    vendorName: 'Morogoro Agrovet',
    expenseDate: daysAgo(6),
    category: 'equipment',
    projectId,
    items: [
      { itemName: 'Sprayer', quantity: 1, unitPriceTzs: 85_000, sortOrder: 0 },
      { itemName: 'Gumboots', quantity: 3, unit: 'pair', unitPriceTzs: 18_000, sortOrder: 1 },
    ],
  });
  // Posting turns this group into a bill of 85,000 + 3 × 18,000 = 139,000. The next group, 20 ×
  // 5,000 = 100,000, is not posted and has no project.
  await post(`expense-groups/${group.expenseGroupId}/post`);
  await post('expense-groups', {
    subject: 'Storage for the bean harvest',
    vendorName: 'Bagamoyo Traders',
    expenseDate: daysAgo(1),
    category: 'farm_inputs',
    items: [{ itemName: 'Storage bags', quantity: 20, unit: 'bag', unitPriceTzs: 5000, sortOrder: 0 }],
  });
}

export const labourDemo = defineDemo({
  name: 'farming-labour',
  needs: [farmsDemo],
  async fill(company) {
    const post = poster(company);
    // Read before the permanent staff are added, so that salaried people do not end up in the
    // piece-work group or its settlements.
    const { workers } = await company.api.get<{ workers: FarmWorker[] }>('/api/contract-farming/workers');
    const vibarua = workers.map(({ workerId }) => workerId);
    for (const [fullName, role, phoneNumber, baseSalaryTzs] of STAFF) {
      const pay = { paymentBasis: 'salary', baseSalaryTzs, customFields: { paymentFrequency: 'monthly' } };
      await post('workers', { workerType: 'permanent', fullName, role, phoneNumber, region: 'Morogoro', ...pay });
    }
    const { group } = await post<{ group: WorkerGroup }>('worker-groups', {
      groupName: 'Kikundi cha Juhudi',
      leaderWorkerId: vibarua[1],
      formedAt: daysAgo(60),
    });
    // Equal weights give every member the same share of the group's pay.
    const members = vibarua.map((workerId) => ({ workerId, role: 'member', shareWeight: 1 }));
    await post(`worker-groups/${group.groupId}/members`, { members });

    const projectId = await planSeason(post);
    await workAndPay(post, vibarua, group.groupId, projectId);
    await buyInputs(post, projectId);
  },
});
