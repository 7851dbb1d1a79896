import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { plannedActivity } from '#contract/farming/manage/activity-flow.ts';
import { farmBlobFrom } from '#contract/farming/manage/farm-blob.ts';
import {
  activityDocument,
  expenseDocument,
  type FarmDocument,
  saleDocument,
} from '#contract/farming/manage/farm-documents.ts';
import { idsOf, indexFarms, namesOf, placeOf } from '#contract/farming/manage/farm-index.ts';
import {
  type Activity,
  type FarmBlob,
  type Kibarua,
  type Plot,
  type Posted,
  stepsOf,
} from '#contract/farming/manage/farm-records.ts';
import { type DemoCompany, defineDemo } from '#server/platform/demo.ts';

const LAND = {
  farms: [
    { id: 'farm-dakawa', name: 'Shamba la Dakawa', location: 'Morogoro', totalSize: 12 },
    { id: 'farm-kiwangwa', name: 'Kiwangwa Farm', location: 'Pwani', totalSize: 6 },
  ],
  plots: [
    { id: 'plot-a1', farmId: 'farm-dakawa', name: 'Plot A1', sizeAcres: 2.5, plantId: 'maize' },
    { id: 'plot-mtoni', farmId: 'farm-dakawa', name: 'Mtoni', sizeAcres: 2, plantId: 'rice' },
    { id: 'plot-bustani', farmId: 'farm-dakawa', name: 'Bustani', sizeAcres: 1, plantId: '' },
    { id: 'plot-kilimani', farmId: 'farm-kiwangwa', name: 'Kilimani', sizeAcres: 1.5, plantId: 'beans' },
    { id: 'plot-barabarani', farmId: 'farm-kiwangwa', name: 'Barabarani', sizeAcres: 3, plantId: 'sesame' },
  ],
  subPlots: [
    { id: 'sub-kaskazini', plotId: 'plot-bustani', name: 'Kaskazini', sizeAcres: 0.5, plantId: 'tomato' },
    { id: 'sub-kusini', plotId: 'plot-bustani', name: 'Kusini', sizeAcres: 0.5, plantId: 'onion' },
  ],
};

/** How many days ago each plot was planted. */
const PLANTED: Partial<Record<string, number>> = { 'plot-a1': 32, 'plot-mtoni': 2, 'plot-kilimani': 97 };

const VIBARUA = [
  ['Hamisi Mrisho', '+255713440218', 8000],
  ['Zainabu Kibwana', '+255754902317', 8000],
  ['Yohana Magesa', '+255685117743', 10_000],
] as const;

const daysAgo = (days: number) => addDays(today(), -days);

const TRASHED: Activity = {
  id: 'act-trashed',
  plotId: 'plot-a1',
  action: 'First weeding (entered twice)',
  kind: 'Labour',
  totalCost: 100_000,
  status: 'pending',
  deleted: true,
  deletedAt: `${daysAgo(4)}T08:20:00.000Z`,
};

async function hireVibarua({ api }: DemoCompany): Promise<Kibarua[]> {
  const vibarua = [];
  for (const [name, phone, dailyRate] of VIBARUA) {
    const body = { fullName: name, phoneNumber: phone, dailyRateTzs: dailyRate };
    const { worker } = await api.post<{ worker: FarmWorker }>('/api/contract-farming/workers', body);
    vibarua.push({ id: worker.workerId, backendWorkerId: worker.workerId, name, phone, dailyRate });
  }
  return vibarua;
}

/** Steps whose day has come are done, and paid once they are twelve days old. */
function seasonOf({ plants, vibarua }: FarmBlob, plot: Plot): Activity[] {
  const planted = PLANTED[plot.id];
  if (planted === undefined) return [];
  return stepsOf(plants.find(({ id }) => id === plot.plantId)).map((step, position) => {
    const planned = { id: `act-${plot.id.slice('plot-'.length)}-${position + 1}`, ...plannedActivity(plot, step) };
    const age = planted - (step.day ?? 0);
    const worker = vibarua[position % vibarua.length];
    if (age < 0 || !worker) return planned;
    return {
      ...planned,
      workerId: `vibarua:${worker.id}`,
      workerName: worker.name,
      activityDate: daysAgo(age),
      status: age < 3 ? 'in-progress' : 'done',
      ...(age >= 12 && { paid: true, paidBy: 'Mobile money' }),
    };
  });
}

function addTrade(blob: FarmBlob): void {
  const index = indexFarms(blob);
  function at(id: string) {
    const place = placeOf(index, { farmId: id, plotId: id });
    return { ...idsOf(place), ...namesOf(place) };
  }
  const beans = { ...at('plot-kilimani'), unit: 'kg' };
  const paid = { paid: true, paymentStatus: 'paid', paidBy: 'Cash' };

  blob.revenues.push(
    { id: 'rev-1', ...beans, qtySold: 450, buyer: 'Tandale Grain Traders', totalAmount: 1_215_000, date: daysAgo(8) },
    {
      id: 'rev-2',
      ...beans,
      qtySold: 200,
      buyer: 'Shule ya Sekondari Kiwangwa',
      totalAmount: 560_000,
      date: daysAgo(3),
    },
  );
  blob.expenses.push(
    {
      id: 'exp-1',
      ...at('plot-mtoni'),
      description: 'Diesel for the water pump',
      category: 'fuel',
      amount: 96_000,
      date: daysAgo(10),
      ...paid,
    },
    {
      id: 'exp-2',
      ...at('farm-kiwangwa'),
      description: 'Lorry to Tandale market',
      category: 'transport',
      amount: 120_000,
      date: daysAgo(8),
    },
  );
}

async function postToAccounting({ api }: DemoCompany, blob: FarmBlob): Promise<void> {
  async function post(record: Posted, document: FarmDocument) {
    const stored = await api.post<AccountingDocument>('/api/accounting/invoices', document);
    record.accountingInvoiceId = stored.invoiceId;
    record.accountingReferenceNumber = stored.referenceNumber;
  }

  const index = indexFarms(blob);
  for (const activity of blob.activities.filter(({ paid }) => paid)) {
    await post(activity, activityDocument(activity, placeOf(index, activity)));
  }
  for (const expense of blob.expenses.filter(({ paid }) => paid)) await post(expense, expenseDocument(expense));
  for (const sale of blob.revenues) await post(sale, saleDocument(sale));
}

export const farmsDemo = defineDemo({
  name: 'farming-farms',
  async fill(company) {
    const blob = farmBlobFrom({ ...LAND, vibarua: await hireVibarua(company) });
    blob.activities = [...blob.plots.flatMap((plot) => seasonOf(blob, plot)), TRASHED];
    addTrade(blob);
    await postToAccounting(company, blob);
    await company.api.put('/api/contract-farming/fm-blob', { data: blob });
  },
});
