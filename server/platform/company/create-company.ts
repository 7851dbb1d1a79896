/*
 * Sets up a new tenant from a draft, all in one transaction, so that an error in any step, an
 * area's hook included, leaves no half-made company. The order matters: the tenant id scopes every
 * later insert, and the areas are called last because their context needs the owner's id and the
 * head office's branch id.
 */
import type { Company } from '#contract/company/company.ts';
import type { Member } from '#contract/company/member.ts';
import { definedAreas } from '../area.ts';
import { forTenant, type Services, type TenantContext } from '../context.ts';
import type { Stored } from '../store/collection.ts';
import { newId } from '../store/ids.ts';
import { addBranch } from './locations.ts';
import { addMember, companies } from './members.ts';

export interface NewCompany {
  company: Omit<Company, 'tenantId' | 'tenantKey'>;
  owner: Pick<Member, 'fullName' | 'email'> & Partial<Member>;
}

export interface CreatedCompany {
  context: TenantContext;
  company: Stored<Company>;
  owner: Stored<Member>;
}

/**
 * `Kilimanjaro Hardware Ltd` with an id ending in `a1b2c3` gives
 * `kilimanjaro-hardware-ltd-a1b2c3`. A name without Latin letters or digits leaves just the id's
 * ending.
 */
function keyFor(name: string, tenantId: string): string {
  const words = name.toLowerCase().match(/[a-z0-9]+/g) ?? [];
  return [...words.slice(0, 3), tenantId.slice(-6)].join('-');
}

/** Founds a company with its owner, head office and shop, and lets every area prepare its part. */
export function createCompany(services: Services, draft: NewCompany): CreatedCompany {
  return services.db.transaction(() => {
    const tenantId = newId('tenant');
    const tenant = forTenant(services, tenantId);
    const tenantKey = keyFor(draft.company.displayName, tenantId);
    const company = companies.insert(tenant, { ...draft.company, tenantId, tenantKey });
    // The draft is spread last, so roles given there replace `company_admin`.
    const owner = addMember(tenant, { roles: ['company_admin'], ...draft.owner });
    const { branchId } = addBranch(tenant, { name: 'Head Office', isHq: true }, 'Main Shop');

    const context = { ...tenant, userId: owner.userId, homeBranchId: branchId };
    for (const area of definedAreas()) area.onCompanyCreated?.(context);
    return { context, company, owner };
  });
}
