/*
 * Adds two branch writes to the shared `Requests` map, both with the same three required text
 * fields.
 */
import type { OfTenant } from '#contract/requests.ts';

interface BranchWrite {
  query: OfTenant;
  body: { name: string; location: string; managerEmail: string };
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /tenants/branches': BranchWrite;
    'PUT /tenants/branches/:branchId': BranchWrite;
  }
}
