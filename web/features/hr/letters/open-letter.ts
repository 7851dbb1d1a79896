/*
 * Opens a confirmation letter in a new window. The window is claimed first, then the data is
 * fetched, rendered and shown there; if the payslips cannot be read, the window is closed again
 * and a toast tells why.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { IssuedPayslip } from '#contract/hr-payroll/payroll-run.ts';
import { toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { failureText, succeed, type Result } from '#core/requests/request.ts';
import { openDocumentWindow, presentHtmlInWindow } from '#documents/output/document-window.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import type { Employer } from '../payslip-model.ts';

export type LetterKind = 'employment' | 'salary';

export const letterKinds = vocabulary<LetterKind>({
  employment: ['Employment Confirmation Letter', 'Barua ya Uthibitisho wa Ajira'],
  salary: ['Salary Confirmation Letter', 'Barua ya Uthibitisho wa Mshahara'],
});

interface LetterFacts {
  employee: Employee;
  employer?: Employer;
  /** A salary letter quotes the newest. */
  loadPayslips: () => Promise<Result<IssuedPayslip[]>>;
}

/** What a whole month earns, also after a month that was paid in part. */
export function monthlyGross({ baseSalary }: Employee, newest: IssuedPayslip | undefined): number | undefined {
  const { grossPay, baseSalary: earned, allowanceAmount } = newest?.payslip ?? {};
  // Without the base pay that was earned, the shortfall cannot be worked out, so the gross is
  // quoted as it came.
  if (grossPay === undefined || earned === undefined) return grossPay;
  // A negative allowance is time taken off and is added back: -60,000 turns a gross of 560,000
  // into 620,000.
  const notWorked = Math.max(0, -toAmount(allowanceAmount));
  // Base pay of 400,000 against a salary of 620,000 adds 220,000, so 480,000 becomes 700,000. A
  // salary below what was earned adds nothing.
  return grossPay + notWorked + Math.max(0, toAmount(baseSalary) - earned);
}

/** Call it inside the click, so that the window is not taken for a pop-up. */
export async function openLetter(
  kind: LetterKind,
  { employee, employer = {}, loadPayslips }: LetterFacts,
): Promise<void> {
  const target = openDocumentWindow();
  if (target.closed) return toast(lang('Allow pop-ups to view the letter', 'Ruhusu pop-ups ili kuona barua'), 'error');

  // An employment letter quotes no pay, so it gets an empty list instead of a request.
  const [{ renderLetterHtml }, payslips] = await Promise.all([
    import('./letter-page.tsx'),
    kind === 'salary' ? loadPayslips() : succeed<IssuedPayslip[]>([]),
  ]);
  if (!payslips.ok) {
    target.close();
    return toast(failureText(payslips), 'error');
  }
  // The first payslip is taken as the newest, so `loadPayslips` has to answer in that order.
  const html = await renderLetterHtml({ kind, employee, employer, grossPay: monthlyGross(employee, payslips.data[0]) });
  presentHtmlInWindow(target, html, () => target.focus());
}
