/*
 * Works out what a farm, plot or sub-plot has cost, earned and may still earn, and sums that up
 * for the whole portfolio. Figures for one place come through the index, while what awaits payment
 * is read from the blob itself. Nothing is stored: each call adds up afresh. `activityCost` and
 * `expenseAmount` also decide in `permitted-copy.ts` whether a paid amount was altered, so a
 * change to them reaches further than the totals.
 */
import { sumBy, toAmount } from '../../money.ts';
import type { FarmIndex } from './farm-index.ts';
import {
  type Activity,
  type Farm,
  type FarmBlob,
  type FarmExpense,
  isExpensePaid,
  type Land,
  live,
  type Plant,
  type Plot,
  type SubPlot,
} from './farm-records.ts';

/**
 * `expected` stands apart from `net`, which counts only actual sales.
 */
export interface FarmLedger {
  invested: number;
  revenue: number;
  expected: number;
  net: number;
}

export function activityCost({ totalCost, inputCost, labourCost }: Activity): number {
  // A total of 0 falls through to the two parts, so whoever sets a cost to 0 must clear those as
  // well. Without a total, 300 of input and 200 of labour make 500; a negative result counts as 0.
  return Math.max(0, toAmount(totalCost) || toAmount(inputCost) + toAmount(labourCost));
}

export function expenseAmount(expense: FarmExpense): number {
  return toAmount(expense.amount);
}

/** 2.5 acres at 1,500 kg an acre and 600 a kilo are 2,250,000. */
function harvestValue(land: Land, plant: Plant | undefined): number {
  return toAmount(plant?.yieldPerAcre) * toAmount(land.sizeAcres) * toAmount(plant?.pricePerUnit);
}

/** A sub-plot without a plant of its own grows that of its plot. */
export function plantOn(index: FarmIndex, land: Plot | SubPlot): Plant | undefined {
  // Only a sub-plot has a `plotId`, which tells the two kinds of land apart.
  const inherited = 'plotId' in land ? index.plots.get(land.plotId)?.plantId : undefined;
  return index.plants.get(land.plantId || inherited);
}

/** Those of the plot and of its sub-plots, each once. */
export function plotPlants(index: FarmIndex, plotId: string): Plant[] {
  const lands = [index.plots.get(plotId), ...index.subPlotsOf(plotId)];
  // The set compares plants as objects, not by id. Land whose plant isn't found adds nothing.
  return [...new Set(lands.flatMap((land) => index.plants.get(land?.plantId) ?? []))];
}

export function farmPlants(index: FarmIndex, farmId: string): Plant[] {
  return [...new Set(index.plotsOf(farmId).flatMap((plot) => plotPlants(index, plot.id)))];
}

export function landsGrowing({ plots, subPlots }: FarmBlob, plantId: string): (Plot | SubPlot)[] {
  // Sub-plots that merely inherit the plant from their plot are not among these.
  return live([...plots, ...subPlots]).filter((land) => land.plantId === plantId);
}

function expectedRevenue(index: FarmIndex, placeId: string): number {
  const subPlot = index.subPlots.get(placeId);
  if (subPlot) return harvestValue(subPlot, plantOn(index, subPlot));
  const plot = index.plots.get(placeId);
  // An id that is neither a sub-plot nor a plot is taken for a farm, whose plots are then valued
  // one by one.
  if (!plot) return sumBy(index.plotsOf(placeId), ({ id }) => expectedRevenue(index, id));
  // This uses each land's own plant, not `plantOn`: a sub-plot that inherits would otherwise count
  // acres already in its plot's. Two acres of maize at 1,800 kg and 700 a kilo give 2,520,000, and
  // an inheriting half acre inside adds nothing to it.
  return sumBy([plot, ...index.subPlotsOf(placeId)], (land) => harvestValue(land, index.plants.get(land.plantId)));
}

export function costsOf(index: FarmIndex, placeId: string) {
  return {
    activities: sumBy(index.activitiesIn(placeId), activityCost),
    workLogs: sumBy(index.workLogsIn(placeId), (entry) => toAmount(entry.computedAmountTzs)),
    expenses: sumBy(index.expensesIn(placeId), expenseAmount),
  };
}

/** Of a farm, a plot or a sub-plot, with all that lies inside it. */
export function ledgerOf(index: FarmIndex, placeId: string): FarmLedger {
  const { activities, workLogs, expenses } = costsOf(index, placeId);
  const invested = activities + workLogs + expenses;
  const revenue = sumBy(index.salesIn(placeId), (sale) => toAmount(sale.totalAmount));
  // With 600 invested and 1,000 sold, `net` is 400; before the first sale it is -600.
  return { invested, revenue, expected: expectedRevenue(index, placeId), net: revenue - invested };
}

/** Finished work and expenses that cost something and are not paid yet. */
export function awaitingPayment(blob: FarmBlob) {
  const activities = live(blob.activities).filter(
    (activity) => !activity.paid && activity.status === 'done' && activityCost(activity) > 0,
  );
  const expenses = live(blob.expenses).filter((expense) => !isExpensePaid(expense) && expenseAmount(expense) > 0);
  return { activities, expenses };
}

/** Its own size, or else that of its plots. */
export function acresOf(index: FarmIndex, farm: Farm): number {
  return toAmount(farm.totalSize) || sumBy(index.plotsOf(farm.id), (plot) => toAmount(plot.sizeAcres));
}

export function portfolioFigures(index: FarmIndex) {
  const farms = live(index.blob.farms);
  const ledgers = farms.map(({ id }) => ledgerOf(index, id));
  const { activities, expenses } = awaitingPayment(index.blob);
  // The waiting figures come from the whole blob, not from the farms' ledgers. Their amounts are
  // part of what is invested too, since a ledger counts costs whether paid or not.
  return {
    farms: farms.length,
    plots: live(index.blob.plots).length,
    acres: sumBy(farms, (farm) => acresOf(index, farm)),
    invested: sumBy(ledgers, (ledger) => ledger.invested),
    revenue: sumBy(ledgers, (ledger) => ledger.revenue),
    expected: sumBy(ledgers, (ledger) => ledger.expected),
    waiting: activities.length + expenses.length,
    waitingAmount: sumBy(activities, activityCost) + sumBy(expenses, expenseAmount),
  };
}
