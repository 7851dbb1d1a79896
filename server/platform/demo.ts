import { addDays, instantOf, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import type { Backend } from './backend.ts';
import { addBranch, branches, warehouses } from './company/locations.ts';
import { members } from './company/members.ts';
import type { TenantContext } from './context.ts';
import { loadModules } from './load-modules.ts';
import { foundCompany, signIn, type SignedIn } from './signed-in.ts';
import { defineCompanyValue } from './store/company-value.ts';

export const OWNER = { fullName: 'Neema Mushi', email: 'owner@demo.test', phone: '+255754100200' };

const COMPANY = {
  displayName: 'Kilimanjaro Hardware Ltd',
  email: 'info@kilimanjarohardware.test',
  phone: '+255 22 218 4400',
  address: 'Plot 14, Nyerere Road, Dar es Salaam',
  tin: '128-456-789',
  vrn: '40-031245-K',
};

/** The demo company's owner. `branchId` is the head office in Dar es Salaam. */
export interface DemoCompany extends SignedIn {
  arushaBranchId: string;
}

export interface Demo {
  /** Each demo runs once for a data folder, remembered by this name. */
  name: string;
  /** The demos whose records this one uses. They run before it. */
  needs?: readonly Demo[];
  /** The company's set-up is `opening`, and runs before all others. What sums up the others' work is `closing`. */
  stage?: 'opening' | 'closing';
  fill(company: DemoCompany): Promise<void> | void;
}

/** Dates a record back to the day that its story tells of: whatever the API stores is made now. */
export function backdate({ db, tenantId }: TenantContext, id: string, createdAt: string): void {
  const sql = `UPDATE records SET data = json_set(data, '$.createdAt', ?) WHERE tenant_id = ? AND id = ?`;
  db.run(sql, createdAt, tenantId, id);
}

/** Does each piece of work on the day that it belongs to, from eight in the morning and three minutes apart. Today's is done now. */
export function workingDays() {
  let minutes = 0;
  return <Result>(daysAgo: number, work: () => Result): Result => {
    minutes += 3;
    const morning = Date.parse(instantOf(`${addDays(today(), -daysAgo)}T08:00`));
    return daysAgo > 0 ? asOf(new Date(morning + minutes * MINUTE_MS), work) : work();
  };
}

const demos: Demo[] = [];
const progress = defineCompanyValue<{ filled: string[] }>('demo-progress', { filled: [] }, { inBackups: false });

/** Call this in a file named `*-demo.ts`: the server finds and loads those by itself. */
export function defineDemo(demo: Demo): Demo {
  demos.push(demo);
  return demo;
}

function foundDemoCompany(backend: Backend): SignedIn {
  const owner = foundCompany(backend, { company: COMPANY, owner: OWNER });
  const { context, branchId } = owner;
  branches.update(context, branchId, { name: 'Dar es Salaam', location: 'Nyerere Road' });
  warehouses.insert(context, {
    name: 'Vingunguti Yard',
    kind: 'warehouse',
    code: 'YARD',
    branchId,
    isDefault: false,
    status: 'active',
  });
  addBranch(context, { name: 'Arusha', location: 'Sokoine Road' });
  return owner;
}

function inOrder(all: readonly Demo[]): Demo[] {
  const withNeeds = (demo: Demo): Demo[] => [...(demo.needs ?? []).flatMap(withNeeds), demo];
  const byStage = ['opening', undefined, 'closing'].flatMap((stage) => all.filter((demo) => demo.stage === stage));
  return [...new Set(byStage.flatMap(withNeeds))];
}

/** Runs the demos that this company has not had. One that fails leaves nothing behind, and runs again next time. */
export async function fillDemos(owner: SignedIn, all: readonly Demo[]): Promise<void> {
  const { context } = owner;
  const { filled } = progress.read(context);
  const missing = inOrder(all).filter(({ name }) => !filled.includes(name));
  if (missing.length === 0) return;

  const arushaBranchId = (branches.findBy(context, { isHq: false }) ?? owner).branchId;
  await context.outbox.quietly(async () => {
    for (const demo of missing) {
      await context.db.longTransaction(async () => {
        await demo.fill({ ...owner, arushaBranchId });
        filled.push(demo.name);
        progress.merge(context, { filled });
      });
    }
    owner.runDueWork();
  });
}

/** Signs the demo owner in, after making whatever the demo company still lacks. */
export async function openDemoCompany(backend: Backend): Promise<SignedIn> {
  const { services } = backend;
  const [known] = members.acrossTenants(services, { email: OWNER.email });
  const owner = known
    ? signIn(backend, known.tenantId, known.userId)
    : services.db.transaction(() => foundDemoCompany(backend));
  await loadModules('-demo.ts');
  await fillDemos(owner, demos);
  return owner;
}
