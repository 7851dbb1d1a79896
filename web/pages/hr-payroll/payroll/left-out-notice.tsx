/*
 * Compares the staff with the people on a month's payroll and writes up to four notices about
 * those who are missing or whose pay may need attention. The first two groups are drawn from the
 * people not paid, the last two from those who are. The contract's own rules decide who belongs in
 * a group; this code only sorts the names and words the advice.
 */
import { isHeldBack, lacksLastDay, outlastsContract } from '#contract/hr-payroll/earned-salary.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { employeeStatuses } from '#features/hr/terms.ts';
import { Notice } from '#ui/feedback/notice.tsx';

interface LeftOutNoticeProps {
  staff: readonly Employee[];
  month: string;
  /**
   * Only the ids are needed, so any list of records with an employeeId will do.
   */
  paid: readonly Pick<Employee, 'employeeId'>[];
  /** What is owed no longer comes into it by itself. */
  isProcessed?: boolean;
}

/** Names whom a month's payroll leaves out, or pays nothing or only up to the end of a contract, and what to do about it. */
export function LeftOutNotice({ staff, month, paid, isProcessed }: LeftOutNoticeProps) {
  // With staff A, B and C and a payroll of A and B, the set holds A and B, which leaves C as
  // unpaid. The set also keeps the repeated lookups below cheap.
  const paidIds = new Set(paid.map(({ employeeId }) => employeeId));
  const unpaid = staff.filter(({ employeeId }) => !paidIds.has(employeeId));
  // These people lack a last day for the month, so the advice is to enter one. The test is
  // separate from the one for held pay, and nothing here stops a person from meeting both.
  const undated = unpaid.filter((employee) => lacksLastDay(employee, month)).map(({ fullName }) => fullName);
  // The status is added to each name because it is what the notice suggests changing when the
  // whole month is owed.
  const held = unpaid
    .filter((employee) => isHeldBack(employee, month))
    .map(({ fullName, status }) => `${fullName} (${employeeStatuses.label(status)})`);
  // Concerns only people who are paid. The contract's end date stands beside each name, so HR can
  // see which date to move if the person is still at work.
  const outlasting = staff
    .filter((employee) => paidIds.has(employee.employeeId) && outlastsContract(employee, month))
    .map(({ fullName, contractEndDate }) => `${fullName} (${formatCalendarDate(contractEndDate)})`);
  // A hire without an accepted offer has none yet, and some directors never have.
  const withoutPay = staff
    .filter(({ employeeId, baseSalary }) => paidIds.has(employeeId) && !baseSalary)
    .map(({ fullName }) => fullName);
  // Each notice depends on its own list, and with four empty lists nothing is drawn. Some texts
  // stop without a full stop because the ending depends on isProcessed: a processed run adds the
  // advice to cancel and prepare it again, and otherwise the sentence is simply closed. The notice
  // about a missing base salary has no warning tone, since that can be in order.
  return (
    <>
      {undated.length > 0 && (
        <Notice tone="warning">
          {lang(
            `Not paid: ${undated.join(', ')}. Work ended before the Contract End: put the last day at work there, and the month is paid up to it.`,
            `Bila malipo: ${undated.join(', ')}. Kazi iliisha kabla ya Mwisho wa Mkataba: weka hapo siku ya mwisho kazini, na mwezi utalipwa hadi siku hiyo.`,
          )}
        </Notice>
      )}
      {held.length > 0 && (
        <Notice tone="warning">
          {lang(
            `Not paid: ${held.join(', ')}. If part of the month is owed, put its last paid day under Contract End. If all of it is, set the status to “Active”`,
            `Bila malipo: ${held.join(', ')}. Kama wanadai sehemu ya mwezi, weka siku yake ya mwisho yenye malipo kwenye Mwisho wa Mkataba. Kama wanadai mwezi wote, weka hali “Yupo kazini”`,
          )}
          {isProcessed
            ? lang('. Then cancel this run and prepare it again.', '. Kisha ghairi mzunguko huu na uuandae upya.')
            : '.'}
        </Notice>
      )}
      {outlasting.length > 0 && (
        <Notice tone="warning">
          {lang(
            `Paid up to the Contract End: ${outlasting.join(', ')}. Still at work? Move the date`,
            `Malipo hadi Mwisho wa Mkataba: ${outlasting.join(', ')}. Bado yupo kazini? Sogeza tarehe`,
          )}
          {isProcessed &&
            lang(', then cancel this run and prepare it again', ', kisha ghairi mzunguko huu na uuandae upya')}
          {lang('. Left? Set the status to Terminated.', '. Ameondoka? Weka hali “Ameacha kazi”.')}
        </Notice>
      )}
      {withoutPay.length > 0 && (
        <Notice>
          {lang(
            `No Base Salary: ${withoutPay.join(', ')}. If they are paid, enter it on the employee`,
            `Hawana Mshahara wa Msingi: ${withoutPay.join(', ')}. Kama wanalipwa, uweke kwenye taarifa za mfanyakazi`,
          )}
          {isProcessed
            ? lang(', then cancel this run and prepare it again.', ', kisha ghairi mzunguko huu na uuandae upya.')
            : '.'}
        </Notice>
      )}
    </>
  );
}
