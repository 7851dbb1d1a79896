import { roundMoney, sumBy, toAmount } from '#contract/money.ts';

/** Fractions: 0.1 is 10%. */
export interface StatutoryRates {
  nssfEmployeeRate: number;
  nssfEmployerRate: number;
  sdlRate: number;
  wcfRate: number;
}

export interface StatutoryDefaults extends StatutoryRates {
  /** `not_withheld`: nothing comes off salaries, and the employer remits its own share only. */
  nssfEmployeeShare: 'withheld' | 'not_withheld';
}

export interface StatutoryPack {
  country: string;
  countryName: string;
  defaults: Partial<StatutoryRates>;
}

export const LEGAL_DEFAULTS: StatutoryDefaults = {
  nssfEmployeeRate: 0.1,
  nssfEmployerRate: 0.1,
  sdlRate: 0.035,
  wcfRate: 0.005,
  nssfEmployeeShare: 'withheld',
};

/** Both are shares of the basic salary that was earned. */
const NHIF_RATE = 0.03;
const HESLB_RATE = 0.15;

/** Monthly. `taxBelow` is the tax of the full lower bands. */
const PAYE_BANDS = [
  { above: 1_000_000, taxBelow: 128_000, rate: 0.3 },
  { above: 760_000, taxBelow: 68_000, rate: 0.25 },
  { above: 520_000, taxBelow: 20_000, rate: 0.2 },
  { above: 270_000, taxBelow: 0, rate: 0.08 },
];

/** Whole shillings with halves up, whatever binary fractions make of the product. */
export function shareOf(amount: number, rate: number): number {
  return Math.round(Number((amount * rate).toPrecision(15)));
}

export function hrCalcPaye(monthlyTaxable: number | undefined): number {
  const taxable = Math.round(toAmount(monthlyTaxable));
  const band = PAYE_BANDS.find(({ above }) => taxable > above);
  return band ? band.taxBelow + shareOf(taxable - band.above, band.rate) : 0;
}

/** What one month adds to, or takes from, an employee's salary. Allowances below zero are days that were not worked. */
export interface PayAdjustments {
  allowanceAmount: number;
  overtimeAmount: number;
  deductionAmount: number;
}

export interface PayFigures extends PayAdjustments {
  baseSalary: number;
  grossPay: number;
  payeAmount: number;
  nssfAmount: number;
  nssfEmployerAmount: number;
  nhifAmount: number;
  heslbAmount: number;
  netPay: number;
}

interface PayTerms extends Partial<PayAdjustments> {
  baseSalary?: number;
  nhifMember?: boolean;
  heslbBeneficiary?: boolean;
}

export function totalDeductions(pay: Partial<PayFigures>): number {
  return sumBy([pay.payeAmount, pay.nssfAmount, pay.nhifAmount, pay.heslbAmount, pay.deductionAmount], toAmount);
}

/** The basic salary less the days that were not worked. */
export const earnedBasic = ({ baseSalary, allowanceAmount }: Pick<PayFigures, 'baseSalary' | 'allowanceAmount'>) =>
  Math.max(0, roundMoney(baseSalary + Math.min(0, allowanceAmount)));

/** 600,000 gives NSSF 60,000, PAYE 24,000 on the remaining 540,000, and a net of 516,000. */
export function computePay(terms: PayTerms, rates: StatutoryDefaults): PayFigures {
  const { allowanceAmount = 0, overtimeAmount = 0, deductionAmount = 0 } = terms;
  const baseSalary = toAmount(terms.baseSalary);
  const grossPay = roundMoney(baseSalary + allowanceAmount + overtimeAmount);
  const basic = earnedBasic({ baseSalary, allowanceAmount });
  const nssfAmount = rates.nssfEmployeeShare === 'not_withheld' ? 0 : shareOf(grossPay, rates.nssfEmployeeRate);
  const deductions = {
    nssfAmount,
    payeAmount: hrCalcPaye(grossPay - nssfAmount),
    nhifAmount: terms.nhifMember ? shareOf(basic, NHIF_RATE) : 0,
    heslbAmount: terms.heslbBeneficiary ? shareOf(basic, HESLB_RATE) : 0,
    deductionAmount,
  };
  return {
    baseSalary,
    allowanceAmount,
    overtimeAmount,
    grossPay,
    ...deductions,
    nssfEmployerAmount: shareOf(grossPay, rates.nssfEmployerRate),
    netPay: roundMoney(grossPay - totalDeductions(deductions)),
  };
}

/** SDL and WCF are the employer's levies on the whole payroll, each rounded once. */
export function payrollTotals(payslips: readonly PayFigures[], rates: StatutoryRates) {
  const sum = (amountOf: (pay: PayFigures) => number) => roundMoney(sumBy(payslips, amountOf));
  const totalGrossPay = sum((pay) => pay.grossPay);
  return {
    totalBaseSalary: sum((pay) => pay.baseSalary),
    totalGrossPay,
    totalPaye: sum((pay) => pay.payeAmount),
    totalNssf: sum((pay) => pay.nssfAmount),
    totalNssfEmployer: sum((pay) => pay.nssfEmployerAmount),
    totalNhif: sum((pay) => pay.nhifAmount),
    totalHeslb: sum((pay) => pay.heslbAmount),
    totalDeductions: sum(totalDeductions),
    totalNetPay: sum((pay) => pay.netPay),
    totalSdl: shareOf(totalGrossPay, rates.sdlRate),
    totalWcf: shareOf(totalGrossPay, rates.wcfRate),
  };
}

export type PayrollTotals = ReturnType<typeof payrollTotals>;
