/*
 * Holds the words for an order's status, quality and faults, and reads raw orders into them.
 * statusOf and qualityOf turn stored text into a known value, on which isOpen and the lists build.
 * countOrders works on the stored text instead, as it accepts more spellings.
 */
import { HOUR_MS } from '#contract/durations.ts';
import type { ProductionOrder } from '#contract/manufacturing/order.ts';
import { formatQuantity } from '#core/money.ts';
import { vocabulary } from '#ui/vocabulary.ts';

const DUE_SOON_HOURS = 12;
const ACTIVE = new Set(['planned', 'in progress', 'in-progress', 'in_progress', 'open', 'running']);
const BLOCKED = new Set(['hold', 'blocked', 'on-hold', 'on_hold']);

export const orderStatuses = vocabulary({
  planned: ['Planned', 'Imepangwa'],
  in_progress: ['In Progress', 'Inaendelea', 'info'],
  hold: ['Hold', 'Imesimamishwa', 'warning'],
  closed: ['Closed', 'Imefungwa', 'success'],
});

export const qualityResults = vocabulary({
  pass: ['Pass', 'Imepita', 'success'],
  hold: ['Hold', 'Imesimamishwa', 'danger'],
  reject: ['Reject', 'Imekataliwa', 'danger'],
  pending: ['Pending', 'Inasubiri', 'warning'],
});

/** What becomes of a faulty product. */
export const faultOutcomes = vocabulary({
  Scrap: ['Scrap', 'Kutupa'],
  Rework: ['Rework', 'Kurudia'],
});

/**
 * An unknown or missing status reads as planned, so such an order counts as open.
 */
export const statusOf = ({ status = '' }: ProductionOrder) =>
  orderStatuses.values.find((value) => value === status.toLowerCase()) ?? 'planned';

export const qualityOf = ({ qcStatus }: ProductionOrder) =>
  qualityResults.values.find((value) => value === qcStatus) ?? 'pending';

export const isOpen = (order: ProductionOrder) => statusOf(order) !== 'closed';

/** "78 / 80 pcs" once something is made, else "80 pcs". */
export function quantityText({ actualQuantity = 0, plannedQuantity, unitLabel = '' }: ProductionOrder): string {
  const made = actualQuantity > 0 ? `${formatQuantity(actualQuantity)} / ` : '';
  // Empty when nothing is made and nothing is planned; the trim removes the space left by a
  // missing unit.
  return made || plannedQuantity ? `${made}${formatQuantity(plannedQuantity)} ${unitLabel}`.trim() : '';
}

export function countOrders(orders: readonly ProductionOrder[], now: number) {
  // An order without a status is counted in neither group.
  const having = (statuses: Set<string>) =>
    orders.filter(({ status = '' }) => statuses.has(status.toLowerCase())).length;
  // A missing date parses to NaN, which fails both comparisons below and so is not counted. An
  // overdue order has negative hours and is left out too, while one due in exactly 12 hours is in.
  const hoursLeft = orders.map(({ dueAt, targetDate }) => (Date.parse(dueAt || targetDate || '') - now) / HOUR_MS);
  return {
    active: having(ACTIVE),
    blocked: having(BLOCKED),
    dueSoon: hoursLeft.filter((hours) => hours >= 0 && hours <= DUE_SOON_HOURS).length,
  };
}
