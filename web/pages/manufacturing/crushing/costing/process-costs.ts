import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { ServedPayslip, ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { isFuelPurchase, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { type CrushingSettings, processNamed } from '#contract/manufacturing/crushing/settings.ts';
import { inShillings, sumBy, toAmount } from '#contract/money.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { type Records, totalOf } from '../frame/figures.ts';

type Figure = 'expenses' | 'po' | 'fuelL' | 'fuelCost' | 'hours' | 'labour';

/** `name` is empty for what names no process. */
export interface ProcessCost extends Record<Figure, number> {
  id: string;
  name: string;
  group: 'direct' | 'overhead';
}

/** What other modules hold. One that could not be read is absent. */
export interface Books {
  expenses?: AccountingDocument[] | undefined;
  orders?: PurchaseOrder[] | undefined;
  runs?: ServedRun[] | undefined;
  employees?: Employee[] | undefined;
  /** What a litre costs in the fleet's tank of that name, or in its usual one. */
  tankPrice?: ((name?: string) => number) | undefined;
}

type Charge = [process: string, figure: Figure, amount: number];

export const costOf = ({ expenses, po, fuelCost, labour }: ProcessCost) => expenses + po + fuelCost + labour;

/** Whoever may use only some branches reads neither what the others spent nor their part of the cost of a tonne. */
export const ofOwnBranches = (records: Records) => records.filter(({ isElsewhere }) => !isElsewhere);

function ownPrice(records: Records): number {
  const priced = records.filter(
    ({ details }) =>
      isFuelPurchase(details) && ['Litres', 'Amount (TZS)'].every((key) => detailNumber(details, key) > 0),
  );
  return priced.length > 0 ? totalOf(priced, 'Amount (TZS)') / totalOf(priced, 'Litres') : 0;
}

/** Without purchases of its own, the quarry's fuel is the fleet's, and costs what that paid. */
export const pricePerLitre = (records: Records, { tankPrice }: Books): number =>
  ownPrice(records) || (tankPrice?.() ?? 0);

function ownCharges(records: Records, { tankPrice }: Books): Charge[] {
  const price = ownPrice(records);
  return ofOwnBranches(records).flatMap(({ actionType, details }): Charge[] => {
    const process = detailText(details, 'Process');
    const litres = detailNumber(details, 'Litres');
    if (actionType === TYPE.cost) return [[process, 'expenses', detailNumber(details, 'Amount (TZS)', 'Amount')]];
    if (actionType !== TYPE.fuel) return [[process, 'hours', detailNumber(details, 'Hours used', 'Hours')]];
    if (isFuelPurchase(details)) return [];
    return [
      [process, 'fuelL', litres],
      [process, 'fuelCost', litres * (price || (tankPrice?.(detailText(details, 'Fuel tank')) ?? 0))],
    ];
  });
}

/** Fuel counts by the litres issued, and a cost record by itself, so their expenses are not counted again. */
const isCountedElsewhere = ({ notes = '', sourceModule }: AccountingDocument) =>
  notes.startsWith('[TV-TANK-') || sourceModule === 'manufacturing';

function purchaseCharges({ expenses = [], orders = [] }: Books): Charge[] {
  const tagged =
    (figure: Figure) =>
    (bought: AccountingDocument | PurchaseOrder): Charge[] =>
      bought.crushingProcessId ? [[bought.crushingProcessId, figure, inShillings(bought.totalAmount, bought)]] : [];
  return [
    ...expenses.filter((expense) => isInForce(expense) && !isCountedElsewhere(expense)).flatMap(tagged('expenses')),
    ...orders.filter(({ status }) => status !== 'draft' && status !== 'cancelled').flatMap(tagged('po')),
  ];
}

/** A run that is listed without its payslips is shared among the staff by their salaries. */
function payrollCharges({ runs = [], employees = [] }: Books, allocation: Record<string, string>): Charge[] {
  const staff = employees.filter(({ status }) => status === 'active');
  const salaries = sumBy(staff, ({ baseSalary }) => baseSalary) || 1;
  return runs
    .filter(({ status }) => status !== 'draft' && status !== 'cancelled')
    .flatMap((run): ServedPayslip[] => {
      const totalGrossPay = toAmount(run.totalNetPay) + toAmount(run.totalDeductions);
      return (
        run.payslips ??
        staff.map((employee) => ({
          employeeId: employee.employeeId,
          employeeName: employee.fullName,
          department: employee.department,
          grossPay: (totalGrossPay * employee.baseSalary) / salaries,
        }))
      );
    })
    .flatMap(({ department = '', grossPay = 0 }): Charge[] => {
      const process = allocation[department.trim()];
      return process ? [[process, 'labour', grossPay]] : [];
    });
}

/** `records` are the costs, the fuel entries, the equipment cards and the quarry's activity. */
export function processCosts(records: Records, books: Books, settings: CrushingSettings): ProcessCost[] {
  const charges = [
    ...ownCharges(records, books),
    ...purchaseCharges(books),
    ...payrollCharges(books, settings.departmentProcessMap ?? {}),
  ];
  const buckets = new Map<string, ProcessCost>();
  for (const [named, figure, amount] of charges) {
    if (!amount) continue;
    const { id = named, name = named, costGroup } = processNamed(settings.processes, named) ?? {};
    const group = costGroup === 'overhead' ? 'overhead' : 'direct';
    const bucket = buckets.get(id) ?? {
      id,
      name,
      group,
      expenses: 0,
      po: 0,
      fuelL: 0,
      fuelCost: 0,
      hours: 0,
      labour: 0,
    };
    bucket[figure] += amount;
    buckets.set(id, bucket);
  }
  return [...buckets.values()].toSorted(
    (one, other) => one.group.localeCompare(other.group) || costOf(other) - costOf(one),
  );
}
