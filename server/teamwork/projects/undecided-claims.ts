/*
 * Works out what a claim comes to while it still awaits a decision. `withPrevious` brings its
 * quantities up to date from the certified claims of the project, and `asItStands` builds on that,
 * values the lines at present rates and lets `figuresFor` total them. A claim that no longer
 * awaits a decision is returned as stored. Results are copies, and nothing is written.
 */
import { sumBy } from '#contract/money.ts';
import {
  awaitsDecision,
  type Claim,
  claimFigures,
  type ClaimFigures,
  type ClaimLine,
  valueOfWork,
} from '#contract/teamwork/project-money.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { vatRateOf } from '#server/accounting/documents/vat-included.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { boqItems, claims, projects } from './project-records.ts';

/**
 * Sums of fractions drift in floating point: 0.1 + 0.2 comes back as 0.3 after rounding to six
 * decimals.
 */
const roundQuantity = (quantity: number) => Math.round(quantity * 1e6) / 1e6;

/** Until a claim is decided, what went before it is whatever has been certified so far. */
export function withPrevious<Row extends Claim>(context: TenantContext, claim: Row): Row {
  if (!awaitsDecision(claim)) return claim;
  const certified = claims
    .list(context, { projectId: claim.projectId, status: 'certified' })
    .flatMap(({ lines = [] }) => lines);
  const lines = (claim.lines ?? []).map((line) => {
    // With 10 and 5 of an item certified earlier and 4 claimed now, the previous quantity is 15
    // and the quantity to date 19.
    const earlier = certified.filter(({ boqItemId }) => boqItemId === line.boqItemId);
    const quantityPrevious = roundQuantity(sumBy(earlier, ({ quantityThisPeriod }) => quantityThisPeriod));
    const quantityToDate = roundQuantity(quantityPrevious + line.quantityThisPeriod);
    return { ...line, quantityPrevious, quantityToDate };
  });
  return { ...claim, lines };
}

export function figuresFor(
  context: TenantContext,
  { retentionPercent, whtPercent }: Project,
  lines: readonly ClaimLine[] = [],
): ClaimFigures {
  const values = lines.map(({ valueThisPeriod }) => valueThisPeriod);
  return claimFigures(values, { retentionPercent, whtPercent, vatRate: vatRateOf(context) });
}

/** Its prices and rates too are those of the day on which it is decided. */
export function asItStands<Row extends Claim>(context: TenantContext, claim: Row): Row {
  if (!awaitsDecision(claim)) return claim;
  const lines = (withPrevious(context, claim).lines ?? []).map((line) => {
    // A line whose item cannot be found keeps its stored value and still counts in the totals.
    const item = boqItems.find(context, line.boqItemId);
    return item
      ? { ...line, valueThisPeriod: valueOfWork({ quantity: line.quantityThisPeriod, rate: item.rate }) }
      : line;
  });
  // The totals are taken from the revalued lines, and are spread last so that they replace the
  // stored ones.
  return { ...claim, lines, ...figuresFor(context, projects.get(context, claim.projectId), lines) };
}
