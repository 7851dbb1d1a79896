/*
 * Prints a loan statement as a branded PDF: heading, facts about the loan, then the repayment
 * schedule with a totals row. It makes no request for the loan, so the caller must pass one that
 * already carries its schedule; only the branding is loaded here. Facts and columns come from the
 * same helpers as the loan's screen, so a change to those shows on paper too.
 */
import { today } from '#contract/calendar-day.ts';
import type { Loan, ScheduleLine } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { loadBranding } from '#features/microfinance/papers/branding.ts';
import { printPaper } from '#features/microfinance/papers/paper-output.ts';
import { letterPaper } from '#features/microfinance/papers/paper.tsx';
import { statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { clientName } from '../../names.ts';
import { balanceFacts, termFacts } from '../loan-facts.ts';
import { LOAN_WORDS } from '../loan-words.ts';
import { scheduleColumns } from '../schedule-columns.ts';
import styles from './loan-statement.css?inline';

/**
 * Draws the screen's column definitions as a bare HTML table. Badge columns print their plain
 * `value` instead of calling `cell`, and columns without a `footer` leave their total blank. An
 * empty schedule still gives the headings and the totals row. Headers serve as keys, so two
 * columns must not share one.
 */
function ScheduleTable({ schedule }: { schedule: ScheduleLine[] }) {
  const columns = scheduleColumns(schedule);
  return (
    <table>
      <thead>
        <tr>
          {columns.map(({ header, align }) => (
            <th key={header} class={align}>
              {header}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {schedule.map((line, index) => (
          <tr key={index}>
            {columns.map(({ header, align, isBadge, value, cell }) => (
              <td key={header} class={align}>
                {isBadge ? value?.(line) : cell(line, index)}
              </td>
            ))}
          </tr>
        ))}
        <tr class="totals">
          {columns.map(({ header, align, footer }) => (
            <td key={header} class={align}>
              {footer?.(schedule)}
            </td>
          ))}
        </tr>
      </tbody>
    </table>
  );
}

export async function printStatement(loan: Loan & { schedule: ScheduleLine[] }): Promise<void> {
  const title = lang('Loan Statement', 'Taarifa ya Mkopo');
  // The phone falls back from `clientPhone` to `phoneNumber`, and to a dash when neither formats
  // to anything. Labels are the keys of the list below, so facts added here need a label that is
  // not yet used by the balance or term facts.
  const facts = [
    { label: LOAN_WORDS.client(), value: clientName(loan) },
    { label: WORDS.phone(), value: formatPhone(loan.clientPhone ?? loan.phoneNumber) || '—' },
    { label: WORDS.status(), value: statusLook(loan.status).label },
    ...balanceFacts(loan),
    ...termFacts(loan),
  ];
  const content = (
    <>
      <h1>{title}</h1>
      <p class="lead">{dotted(loan.loanNumber, formatCalendarDate(today()))}</p>
      <dl>
        {facts.map(({ label, value }) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <ScheduleTable schedule={loan.schedule} />
    </>
  );
  // Used for both the paper's name and the file name, so the two cannot drift apart.
  const name = `${title} ${loan.loanNumber}`;
  await printPaper(letterPaper(name, await loadBranding(), content, styles), `${name}.pdf`);
}
