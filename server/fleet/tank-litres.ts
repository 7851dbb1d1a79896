import { calendarDay } from '#contract/calendar-day.ts';
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { costsOf, type StockFact } from '#contract/inventory/stock-costs.ts';
import { fromMinorUnits, roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Changes, Stored } from '#server/platform/store/collection.ts';
import { recordsOf } from './fleet-store.ts';

type Tank = Stored<RecordOf<'fuel_tank'>>;
type Transaction = Stored<RecordOf<'fuel_tank_txn'>>;

const logs = recordsOf('fuel_log');

/** The tank is the only shop that its fuel lies in. */
const SHOP = 'tank';

function factOf({ tankTxnId: id, txnType, txnDate, createdAt, litres = 0, amountTzs = 0 }: Transaction): StockFact {
  const fact = { id, shop: SHOP, day: calendarDay(txnDate || createdAt) };
  return txnType === 'purchase'
    ? { ...fact, quantity: litres, own: toMinorUnits(amountTzs) }
    : { ...fact, quantity: -litres };
}

const litresOf = (facts: readonly StockFact[]) => sumBy(facts, ({ quantity }) => quantity);

/** What was in the tank when it was opened: the litres that no purchase or issue accounts for. */
function openingOf({ tankId, balanceLitres = 0, openingCostPerLitre = 0 }: Tank, moved: StockFact[]): StockFact {
  const quantity = Math.max(roundMoney(balanceLitres - litresOf(moved)), 0);
  return { id: tankId, shop: SHOP, day: '', quantity, own: toMinorUnits(quantity * openingCostPerLitre) };
}

/**
 * Carries the difference between two tellings of a tank's facts over to its value and to what was issued from it, but for
 * the issue of `except`. Answers the new cost of each.
 */
function retell(
  context: TenantContext,
  { tankId, balanceLitres = 0, avgCostPerLitre = 0, valueTzs = balanceLitres * avgCostPerLitre }: Tank,
  before: StockFact[],
  now: StockFact[],
  except?: string,
): Map<string, number> {
  const all = recordsOf('fuel_tank_txn').list(context, { tankId });
  const ofTank = logs.list(context, { tankTxnId: { in: all.map(({ tankTxnId }) => tankTxnId) } });
  const logOf = new Map(ofTank.map((log) => [log.tankTxnId ?? '', log]));
  const assumed = new Map(all.map(({ tankTxnId, assumedCost }) => [tankTxnId, assumedCost]));
  function knownCost({ id, quantity }: StockFact): number {
    const { totalCost = 0 } = logOf.get(id) ?? {};
    return toMinorUnits(assumed.get(id) ?? totalCost / Math.abs(quantity));
  }
  const [then, after] = [costsOf(before, knownCost), costsOf(now, knownCost)];
  const difference = (id: string) => fromMinorUnits((after.get(id) ?? 0) - (then.get(id) ?? 0));

  for (const { fuelLogId, tankTxnId = '', totalCost } of ofTank) {
    const added = -difference(tankTxnId);
    if (added !== 0 && tankTxnId !== except && totalCost !== undefined)
      logs.update(context, fuelLogId, { totalCost: roundMoney(totalCost + added) });
  }
  const litres = roundMoney(balanceLitres + litresOf(now) - litresOf(before));
  const value = roundMoney(valueTzs + difference(tankId) + sumBy(all, ({ tankTxnId }) => difference(tankTxnId)));
  recordsOf('fuel_tank').update(context, tankId, {
    balanceLitres: litres,
    valueTzs: value,
    ...(litres > 0 && value > 0 && { avgCostPerLitre: roundMoney(value / litres) }),
  });
  return after;
}

/**
 * Brings a tank and the cost of its fuel into line with a purchase or an issue that was just recorded or cancelled, as
 * though everything had been entered in the order of its days: fuel that left an empty tank costs what the next purchase
 * costs. Only the difference that this one makes is carried over, or with `was` that of its new price. Answers what an
 * issue costs.
 */
export function followTank(context: TenantContext, changed: RecordOf<'fuel_tank_txn'>, was?: Transaction): number {
  const tank = recordsOf('fuel_tank').get(context, changed.tankId ?? '');
  const all = recordsOf('fuel_tank_txn').list(context, { tankId: tank.tankId });
  const now = all.filter(isCounted);
  const before = was
    ? now.map((txn) => (txn.tankTxnId === was.tankTxnId ? was : txn))
    : all.filter((txn) => isCounted(txn) !== (txn.tankTxnId === changed.tankTxnId));
  const moved = before.map(factOf);
  const opening = openingOf(tank, moved);
  const costs = retell(context, tank, [opening, ...moved], [opening, ...now.map(factOf)], changed.tankTxnId);
  return roundMoney(0 - fromMinorUnits(costs.get(changed.tankTxnId) ?? 0));
}

export function openedTank({ balanceLitres = 0, avgCostPerLitre = 0 }: RecordOf<'fuel_tank'>): Changes<Tank> {
  if (balanceLitres <= 0) return { balanceLitres: 0 };
  return { balanceLitres, openingLitres: balanceLitres, openingCostPerLitre: avgCostPerLitre };
}

/** Its average is never typed. Litres that are corrected by hand count at it. */
export const correctedTank = (
  { balanceLitres }: RecordOf<'fuel_tank'>,
  { avgCostPerLitre, ...before }: Tank,
): Changes<Tank> => ({ avgCostPerLitre, ...(balanceLitres !== before.balanceLitres && { valueTzs: undefined }) });

/** After a correction of what the tank was opened with. */
export function followOpening(context: TenantContext, tank: Tank, before: Tank): void {
  const { openingLitres = 0, openingCostPerLitre } = tank;
  const added = openingLitres - (before.openingLitres ?? 0);
  if (added === 0 && openingCostPerLitre === before.openingCostPerLitre) return;
  const moved = recordsOf('fuel_tank_txn').list(context, { tankId: tank.tankId }).filter(isCounted).map(factOf);
  const corrected = { ...tank, balanceLitres: (tank.balanceLitres ?? 0) + added };
  const [then, now] = [openingOf(before, moved), openingOf(corrected, moved)];
  retell(context, tank, [then, ...moved], [now, ...moved]);
}

/** Fuel that was issued before issues kept their cost counts at its tank's average. */
export function withTankCost<Log extends RecordOf<'fuel_log'>>(context: TenantContext, rows: Log[]): Log[] {
  return rows.map((log) => {
    if (!log.tankTxnId || log.totalCost !== undefined) return log;
    const { tankId, litres = 0 } = recordsOf('fuel_tank_txn').find(context, log.tankTxnId) ?? {};
    const average = recordsOf('fuel_tank').find(context, tankId)?.avgCostPerLitre ?? 0;
    return { ...log, totalCost: roundMoney(litres * average) };
  });
}
