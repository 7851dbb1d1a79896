import { calendarDay } from '#contract/calendar-day.ts';
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { costsOf, type StockFact } from '#contract/inventory/stock-costs.ts';
import { fromMinorUnits, roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { recordsOf } from './fleet-store.ts';
import { changeRecord } from './register.ts';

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

/**
 * Brings a tank and the cost of its fuel into line with a purchase or an issue that was just recorded or cancelled, as
 * though everything had been entered in the order of its days: fuel that left an empty tank costs what the next purchase
 * costs. Only the difference that this one makes is carried over, or with `was` that of its new price. Answers what an
 * issue costs.
 */
export function followTank(context: TenantContext, changed: RecordOf<'fuel_tank_txn'>, was?: Transaction): number {
  const tank = recordsOf('fuel_tank').get(context, changed.tankId ?? '');
  const { tankId, balanceLitres = 0, avgCostPerLitre = 0 } = tank;
  const { valueTzs = balanceLitres * avgCostPerLitre } = tank;
  const all = recordsOf('fuel_tank_txn').list(context, { tankId });
  const now = all.filter(isCounted);
  const before = was
    ? now.map((txn) => (txn.tankTxnId === was.tankTxnId ? was : txn))
    : all.filter((txn) => isCounted(txn) !== (txn.tankTxnId === changed.tankTxnId));
  const litresOf = (some: readonly Transaction[]) => sumBy(some.map(factOf), ({ quantity }) => quantity);

  const ofTank = logs.list(context, { tankTxnId: { in: all.map(({ tankTxnId }) => tankTxnId) } });
  const logOf = new Map(ofTank.map((log) => [log.tankTxnId ?? '', log]));
  const assumed = new Map(all.map(({ tankTxnId, assumedCost }) => [tankTxnId, assumedCost]));
  function knownCost({ id, quantity }: StockFact): number {
    const { totalCost = 0 } = logOf.get(id) ?? {};
    return toMinorUnits(assumed.get(id) ?? totalCost / Math.abs(quantity));
  }
  const opening: StockFact = {
    id: tankId,
    shop: SHOP,
    day: '',
    quantity: Math.max(roundMoney(balanceLitres - litresOf(before)), 0),
    own: 0,
  };
  const [then, after] = [before, now].map((some) => costsOf([opening, ...some.map(factOf)], knownCost));
  const difference = (id: string) => fromMinorUnits((after?.get(id) ?? 0) - (then?.get(id) ?? 0));

  for (const { fuelLogId, tankTxnId = '', totalCost } of ofTank) {
    const added = -difference(tankTxnId);
    const isOwn = tankTxnId === changed.tankTxnId;
    if (added !== 0 && !isOwn && totalCost !== undefined)
      logs.update(context, fuelLogId, { totalCost: roundMoney(totalCost + added) });
  }
  const litres = roundMoney(balanceLitres + litresOf(now) - litresOf(before));
  const value = roundMoney(valueTzs + sumBy(all, ({ tankTxnId }) => difference(tankTxnId)));
  changeRecord(context, 'fuel_tank', tankId, {
    balanceLitres: litres,
    valueTzs: value,
    ...(litres > 0 && value > 0 && { avgCostPerLitre: roundMoney(value / litres) }),
  });
  return roundMoney(0 - fromMinorUnits(after?.get(changed.tankTxnId) ?? 0));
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
