/*
 * Draws the organization chart as a flat list whose indentation comes from a level number on each
 * item. The employees resource supplies the staff, chartRows puts them in order, and Chart renders
 * one item per row.
 */
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { employees, titleOf } from '#features/hr/people.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { chartRows } from './hierarchy.ts';
import './org-chart.css';

/**
 * One tone per depth, starting over when the list runs out: level 5 gives 5 % 5 = 0, the accent
 * tone again.
 */
const LEVEL_TONES: Tone[] = ['accent', 'success', 'warning', 'highlight', 'danger'];

/**
 * Someone without reports gets an empty string, so no "0 reports" is written beside their title.
 */
function reportsText(count: number): string {
  if (count === 0) return '';
  return count === 1 ? lang('1 report', 'anasimamia 1') : lang(counted(count, 'report'), `anasimamia ${count}`);
}

/**
 * The level is handed to the stylesheet as a custom property, since the list itself is not nested.
 * An empty name shows "?" as its initial and a dash in place of the name.
 */
function Chart({ staff }: { staff: Employee[] }) {
  const rows = chartRows(staff);
  // Also reached when there are employees but all of them have left, because chartRows leaves
  // those out.
  if (rows.length === 0)
    return <EmptyState>{lang('No employees to chart.', 'Hakuna wafanyakazi wa kuonyesha.')}</EmptyState>;
  const topLevel = rows.filter(({ level }) => level === 0).length;
  return (
    <>
      <p class="muted">
        {lang(
          `Set "Reports To" on an employee to build the hierarchy. ${topLevel} top-level, ${rows.length} total.`,
          `Weka "Anaripoti Kwa" kwa mfanyakazi ili kujenga muundo. Ngazi ya juu ${topLevel}, jumla ${rows.length}.`,
        )}
      </p>
      <ul class="org-chart plain-list">
        {rows.map(({ employee, level, reports }) => (
          <li key={employee.employeeId} style={{ '--level': level }}>
            <span class="org-initial" data-tone={LEVEL_TONES[level % LEVEL_TONES.length]} aria-hidden="true">
              {employee.fullName.charAt(0).toUpperCase() || '?'}
            </span>
            <div>
              <strong>{employee.fullName || '—'}</strong>
              <div class="muted">{dotted(titleOf(employee) || employee.department || '—', reportsText(reports))}</div>
            </div>
          </li>
        ))}
      </ul>
    </>
  );
}

export function OrgChart() {
  return <Loaded resource={employees}>{(staff) => <Chart staff={staff} />}</Loaded>;
}
