import type { TenantContext } from '#server/platform/context.ts';

type Check = (context: TenantContext, projectId: string | null | undefined) => void;

const checks: Check[] = [];

/** Asks a module about each cost that a person records. It refuses what does not fit. */
export function checkCosts(check: Check): void {
  checks.push(check);
}

export const requireFitCost: Check = (context, projectId) => {
  for (const check of checks) check(context, projectId);
};
