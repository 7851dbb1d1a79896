import type { Backend } from './backend.ts';
import { addBranch, branches, warehouses } from './company/locations.ts';
import { members } from './company/members.ts';
import { loadModules } from './load-modules.ts';
import { foundCompany, signIn, type SignedIn } from './signed-in.ts';
import { defineCompanyValue } from './store/company-value.ts';

const OWNER = { fullName: 'Neema Mushi', email: 'owner@demo.test', phone: '+255754100200' };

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

interface Demo {
  /** Each demo runs once for a data folder, remembered by this name. */
  name: string;
  /** Lower runs first: 10 settings and team, 20 items, 30 customers and suppliers, 40 documents, 50 and up the rest. */
  order: number;
  fill(company: DemoCompany): Promise<void> | void;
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

/** Signs the demo owner in, after making whatever the demo company still lacks. */
export async function openDemoCompany(backend: Backend): Promise<SignedIn> {
  const [known] = members.acrossTenants(backend.services, { email: OWNER.email });
  const owner = known ? signIn(backend, known.tenantId, known.userId) : foundDemoCompany(backend);

  await loadModules('-demo.ts');
  for (const demo of demos.toSorted((first, second) => first.order - second.order)) {
    const { filled } = progress.read(owner.context);
    if (filled.includes(demo.name)) continue;
    // Noted first: a demo that fails half-way must not double its records at the next start.
    progress.merge(owner.context, { filled: [...filled, demo.name] });
    const arusha = branches.findBy(owner.context, { isHq: false }) ?? owner;
    await demo.fill({ ...owner, arushaBranchId: arusha.branchId });
  }
  return owner;
}
