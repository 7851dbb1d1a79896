import { roundMoney, sumBy } from '../money.ts';
import type { ContractItem, ContractStatus, InstalmentSettings } from './instalment-sale.ts';

const CLOSED = new Set<ContractStatus>(['returned', 'cancelled', 'completed', 'settled']);

/** Payments can be received on an open contract. */
export function isOpen({ status }: { status: ContractStatus }): boolean {
  return !CLOSED.has(status);
}

/** Ended without being paid off, so that its receipts can no longer change. */
export function isCalledOff({ status }: { status: ContractStatus }): boolean {
  return status === 'returned' || status === 'cancelled';
}

export function cashTotal(items: readonly ContractItem[]): number {
  return roundMoney(sumBy(items, (item) => item.quantity * item.unitCashPrice));
}

export function minimumDeposit(cashPrice: number, percent: number): number {
  return Math.round((cashPrice * percent) / 100);
}

export const DEFAULT_SETTINGS: InstalmentSettings = {
  requireGuarantor: false,
  minimumDepositPercent: 0,
  processingFee: 0,
  lateFeePercent: 0,
  lateFeeGraceDays: 7,
  defaultAfterDays: 90,
  remindBeforeDue: false,
  reminderDaysBefore: 2,
  remindOnDueDate: false,
  remindWhenOverdue: false,
  paymentInstructions: '',
};
