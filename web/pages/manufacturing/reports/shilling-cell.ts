import type { StyledCell } from '#documents/reports/report.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';

/** Reads as the page's money text, and stays a number in a workbook. */
export const shillingCell = (amount: number): StyledCell => ({ text: moneyText(amount), value: Math.round(amount) });

export const shillingKpi = (label: string, amount: number) => ({ label, value: shillingCell(amount) });
