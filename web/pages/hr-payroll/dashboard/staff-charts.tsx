/*
 * Draws two charts from a staff list: how estimated gross pay splits into net pay and deductions,
 * and how many people each department has. Both take their numbers from staff-figures, so here
 * amounts only become widths, labels and colours. The pay estimate counts active staff alone,
 * while the headcount takes the list as given.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { estimatePayroll, headcounts } from './staff-figures.ts';
import './staff-charts.css';

/**
 * The floors apply to drawn widths only: a 1% share is drawn 3% wide but still reads 1%.
 */
const NARROWEST_SEGMENT = 3;
const NARROWEST_BAR = 10;
/**
 * Colours repeat after the eighth row: index 7 takes --series-8 and index 8 takes --series-1
 * again.
 */
const SERIES_COLOURS = 8;

export function PayrollBreakdown({ staff }: { staff: Employee[] }) {
  const totals = estimatePayroll(staff);
  const gross = { label: lang('Gross', 'Ghafi'), amount: totals.totalGrossPay, tone: 'accent' };
  const paye = { label: 'PAYE', amount: totals.totalPaye, tone: 'danger' };
  const nssf = { label: 'NSSF', amount: totals.totalNssf, tone: 'info' };
  const sdl = { label: 'SDL', amount: totals.totalSdl, tone: 'warning' };
  const wcf = { label: 'WCF', amount: totals.totalWcf, tone: 'highlight' };
  const net = { label: lang('Net', 'Halisi'), amount: totals.totalNetPay, tone: 'success' };

  return (
    <>
      {gross.amount > 0 && (
        <div id="hr-payroll-bar" class="payroll-bar">
          {[net, paye, nssf, sdl].map(({ label, amount, tone }) => {
            // The bar is drawn only when gross is above zero, so this divisor is never zero.
            const percent = wholePercentOf(amount, gross.amount);
            return (
              <span
                key={tone}
                title={label}
                data-tone={tone}
                style={{ width: `${Math.max(NARROWEST_SEGMENT, percent)}%` }}
              >
                {percent}%
              </span>
            );
          })}
        </div>
      )}
      <dl id="hr-payroll-legend" class="payroll-legend">
        {[gross, paye, nssf, sdl, wcf, net].map(({ label, amount, tone }) => (
          <div key={tone} class="payroll-breakdown-legend-item" data-tone={tone}>
            <dt>{label}</dt>
            <dd class="val">{formatMoney(amount)}</dd>
          </div>
        ))}
      </dl>
    </>
  );
}

export function DepartmentChart({ staff }: { staff: Employee[] }) {
  const rows = headcounts(staff);
  // Rows come largest first, so the first one sets the scale. With counts of 20, 5 and 1 the bars
  // are 100%, 25% and 10% wide, the last raised from 5%. An empty list leaves this undefined and
  // shows the empty state.
  const largest = rows[0]?.count;
  if (!largest)
    return <EmptyState compact>{lang('No employee data yet', 'Bado hakuna taarifa za wafanyakazi')}</EmptyState>;
  return (
    <dl id="hr-dept-chart" class="headcount-chart">
      {rows.map(({ name, count }, index) => (
        <div key={name}>
          <dt class="truncate" title={name}>
            {name || lang('Unassigned', 'Bila idara')}
          </dt>
          <dd>
            <span
              style={{
                width: `${Math.max(NARROWEST_BAR, wholePercentOf(count, largest))}%`,
                '--bar': `var(--series-${(index % SERIES_COLOURS) + 1})`,
              }}
            >
              {count}
            </span>
          </dd>
        </div>
      ))}
    </dl>
  );
}
