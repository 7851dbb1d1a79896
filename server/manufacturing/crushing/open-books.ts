import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { detailText, nameKey } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { fillsHaulageForms, keepsFleetRecords } from '#server/fleet/form-keepers.ts';
import { memberContext, requireGrant } from '#server/platform/company/authenticate.ts';
import { holdsModule, requireModule } from '#server/platform/company/rights.ts';
import { SESSION } from '#server/platform/company/tokens.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { Route } from '#server/platform/route.ts';
import { liveActions } from '../action-records.ts';
import { requireRole } from '../shared-mode/mode-rights.ts';
import { crushingAccess, usesCrushing } from './crushing-rights.ts';

/**
 * Opens some routes of another module to the member of a quarry who records `flow`, whose form picks from them.
 * `holders` gives, for each such address, the modules that it is open to anyway. Whoever keeps a fleet's records may
 * call `fleetAddress` too.
 */
export function alsoForQuarry(
  flow: string,
  holders: Partial<Record<string, readonly ModuleKey[]>>,
  routes: readonly Route[],
  fleetAddress?: Route['address'],
): Route[] {
  return routes.map((route) => {
    const modules = holders[route.address];
    if (!modules) return route;
    return {
      ...route,
      modules: [...modules, 'manufacturing', 'tarvolt360'],
      admit(services, request) {
        const context = memberContext(services, requireGrant(services, request, SESSION), request.headers);
        const mayPick = () =>
          (usesCrushing(context) && crushingAccess(context).records(flow)) ||
          (route.address === fleetAddress && keepsFleetRecords(context));
        if (!holdsModule(context, modules) && !mayPick()) requireModule(context, modules);
        return route.admit(services, request);
      },
    };
  });
}

/** All that a quarry's member may read of the documents: the invoices that gate passes name, for the commission. */
export function invoicesAtTheGate(context: MemberContext, documentType: string | undefined) {
  if (documentType !== 'invoice' || !usesCrushing(context)) requireModule(context, ['accounting']);
  requireRole(crushingAccess(context).runs('salesperson-commission'));
  const named = new Set(
    liveActions(context, TYPE.pass).map(({ details }) => nameKey(detailText(details, 'Invoice ref'))),
  );
  return ({ invoiceId, referenceNumber }: Pick<AccountingDocument, 'invoiceId' | 'referenceNumber'>) =>
    named.has(nameKey(referenceNumber)) || named.has(nameKey(invoiceId));
}

/** Whether someone who reaches the fleet only through a plant may write this: its tanks and costs belong to two forms. */
export function keepsInFleet(context: MemberContext, recordType: string): boolean {
  const { records } = crushingAccess(context);
  if (recordType === 'maintenance') return records(TYPE.cost);
  return recordType.startsWith('fuel_tank') ? records(TYPE.fuel) : fillsHaulageForms(context);
}

const isMoney = (key: string) => /amount|cost|(daily|weekly|monthly)Rate/i.test(key);

/** The fleet's records, as someone who reaches them only through a plant may see them. */
export function fleetRowsFor(context: MemberContext, rows: object[]): object[] {
  if (holdsModule(context, ['tarvolt360']) || crushingAccess(context).seesPrices) return rows;
  return rows.map((row) => Object.fromEntries(Object.entries(row).filter(([key]) => !isMoney(key))));
}
