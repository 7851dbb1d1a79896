import { isCounted } from '#contract/fleet/fleet-rules.ts';
import type { FieldsOf, RecordOf } from '#contract/fleet/record-types.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { recordsOf } from './fleet-store.ts';

const logs = recordsOf('fuel_log');

interface Held {
  balanceLitres: number;
  avgCostPerLitre: number;
}

/** 800 L at 3,000 and 200 L more for 700,000 make 1,000 L at 3,100. */
export function afterPurchase({ balanceLitres, avgCostPerLitre }: Held, litres: number, amount: number): Held {
  const before = Math.max(balanceLitres, 0);
  return {
    balanceLitres: roundMoney(balanceLitres + litres),
    avgCostPerLitre: roundMoney((before * avgCostPerLitre + amount) / (before + litres)),
  };
}

/** Works out a tank afresh from what stands, and with it the cost of the fuel that each vehicle took. */
export function retraceTank(context: TenantContext, tankId: string, dropped: RecordOf<'fuel_tank_txn'>): void {
  const tank = recordsOf('fuel_tank').get(context, tankId);
  const signed = ({ txnType, litres = 0 }: FieldsOf<'fuel_tank_txn'>) => (txnType === 'purchase' ? litres : -litres);
  const balanceLitres = roundMoney((tank.balanceLitres ?? 0) - signed(dropped));
  if (balanceLitres < 0)
    refuse(409, 'fuel_already_used', [
      `Some of this fuel has been used: ${tank.name} holds only ${tank.balanceLitres} L. Cancel those issues first.`,
      `Sehemu ya mafuta haya imetumika: ${tank.name} lina lita ${tank.balanceLitres} tu. Ghairi kwanza utoaji huo.`,
    ]);
  const standing = recordsOf('fuel_tank_txn').list(context, { tankId }).filter(isCounted);
  let held: Held = { balanceLitres: roundMoney(balanceLitres - sumBy(standing, signed)), avgCostPerLitre: 0 };
  for (const txn of standing) {
    const { tankTxnId, txnType, litres = 0, amountTzs = 0 } = txn;
    if (txnType === 'purchase') {
      held = afterPurchase(held, litres, amountTzs);
      continue;
    }
    held = { ...held, balanceLitres: roundMoney(held.balanceLitres - litres) };
    const log = logs.findBy(context, { tankTxnId });
    const totalCost = roundMoney(litres * held.avgCostPerLitre);
    if (log && log.totalCost !== totalCost) logs.update(context, log.fuelLogId, { totalCost });
  }
  recordsOf('fuel_tank').update(context, tankId, held);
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
