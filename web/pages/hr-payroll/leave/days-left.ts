import { addDays, today } from '#contract/calendar-day.ts';
import type { LeaveBalance, LeaveRequest } from '#contract/hr-payroll/leave.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { leaveTypes } from '#features/hr/terms.ts';
import { processedText } from '../payroll/payroll-data.ts';
import { leaveBalances, leaveRequests } from './leave-data.ts';

type Asked = Pick<LeaveRequest, 'leaveRequestId' | 'employeeId' | 'leaveType' | 'startDate' | 'days'>;

/** The days of this kind that the employee has left in the year of the leave, without this request. */
function daysLeft(asked: Asked, balance: LeaveBalance, requests: readonly LeaveRequest[]): number | undefined {
  const { leaveRequestId, employeeId, leaveType, startDate } = asked;
  if (leaveType !== 'annual' && leaveType !== 'sick') return undefined;
  const year = startDate.slice(0, 4);
  const others = requests.filter(
    (other) =>
      other.employeeId === employeeId &&
      other.status === 'approved' &&
      other.leaveType === leaveType &&
      other.startDate.startsWith(year),
  );
  const own = sumBy(others, (other) => (other.leaveRequestId === leaveRequestId ? other.days : 0));
  if (year !== today().slice(0, 4)) return balance[leaveType] - sumBy(others, ({ days }) => days) + own;
  return (leaveType === 'annual' ? balance.remainingAnnual : balance.remainingSick) + own;
}

/** Says of a leave that it takes more days than are left; nothing where it fits, or where the balance is not known. */
function overdrawnText(asked: Asked): string {
  const balance = leaveBalances.data?.find(({ employeeId }) => employeeId === asked.employeeId);
  const left = balance && daysLeft(asked, balance, leaveRequests.data ?? []);
  if (left === undefined || asked.days <= left) return '';
  const kind = leaveTypes.label(asked.leaveType).toLowerCase();
  return lang(
    `${counted(asked.days, 'day')} of ${kind} leave, where ${Math.max(left, 0)} are left.`,
    `Siku ${asked.days} za likizo ya ${kind.replace(/^ya /, '')}, wakati zimebaki ${Math.max(left, 0)}.`,
  );
}

/** Unpaid days of a month whose payroll is processed already are kept back from nobody, nor given back. */
export const lateUnpaidText = ({ leaveType, startDate, days }: Asked) =>
  leaveType === 'unpaid' && startDate && days > 0 ? processedText(startDate, addDays(startDate, days - 1)) : '';

const isSamePay = (before: Asked, after: Asked) =>
  before.leaveType === after.leaveType && before.startDate === after.startDate && before.days === after.days;

/** What to consider before a leave is granted, or corrected after it was. */
export function concernsText(asked: Asked, granted?: Asked): string {
  const late =
    granted && isSamePay(granted, asked) ? '' : lateUnpaidText(asked) || (granted && lateUnpaidText(granted));
  return [overdrawnText(asked), late].filter(Boolean).join(' ');
}
