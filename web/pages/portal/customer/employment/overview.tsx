/*
 * Builds the first tab of the employee's job page: a strip of figures, a chart of completed tasks
 * by month, and the employee's facts. Overview loads tasks, payslips and leave as three separate
 * resources, so one can be missing while the others show. The task rows feed three of the cards
 * and also Trend, which counts them by month in the browser.
 */
import { Banknote, CircleCheck, ListChecks, Palmtree, Percent } from 'lucide-preact';
import { addMonths, calendarDay, today } from '#contract/calendar-day.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { isOpenTask } from '#contract/teamwork/task-state.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatMonth } from '#core/time/dates.ts';
import { EmployeeFacts } from '#features/hr/employee-facts.tsx';
import { netPayText, payPeriod } from '#features/hr/payslip-model.ts';
import { loadLeave, loadPayslips, loadTasks, type PanelProps } from '#features/hr/self-service/portal-data.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { word } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';

/**
 * The chart's empty text says "six months" in words, so both translations must change with this
 * number.
 */
const MONTHS_SHOWN = 6;
const isDone = ({ status }: ListedTask) => status === 'completed';

/**
 * Kept as a function and called while drawing, once for the card and twice within the chart.
 */
const trendTitle = word('Tasks completed each month', 'Kazi zilizokamilika kila mwezi');

function Trend({ tasks }: { tasks: ListedTask[] }) {
  // Runs from the oldest month to the current one. With today in June, index 0 gives an offset of
  // -5, January, and index 5 gives 0, June. The slice keeps only year and month, so a completion
  // day belongs to a month when it starts with that text.
  const months = Array.from({ length: MONTHS_SHOWN }, (_, index) =>
    addMonths(today(), index + 1 - MONTHS_SHOWN).slice(0, 7),
  );
  return (
    <BarChart
      label={trendTitle()}
      labels={months.map((month) => formatMonth(month).slice(0, 3))}
      fullLabels={months.map((month) => formatMonth(month))}
      series={[
        {
          name: trendTitle(),
          values: months.map(
            (month) => tasks.filter((task) => isDone(task) && calendarDay(task.completedAt).startsWith(month)).length,
          ),
        },
      ]}
      format={String}
      formatAxis={String}
      height={160}
      empty={lang('No task completed in the last six months.', 'Hakuna kazi iliyokamilika miezi sita iliyopita.')}
    />
  );
}

/**
 * The figures use optional chaining, so a card gets undefined until its data is there.
 */
export function Overview({ me }: PanelProps) {
  const tasks = useResource(() => loadTasks(me));
  const payslips = useResource(loadPayslips);
  // Takes the first row as the latest payslip, so the card depends on the list arriving newest
  // first. It is undefined both while loading and when the list is empty; the caption tells these
  // apart by checking payslips.data.
  const newest = payslips.data?.[0];
  const leave = useResource(loadLeave).data?.balance;
  // Undefined means not loaded, while 0 means loaded with nothing done. The completion card needs
  // that difference: 3 done of 4 shows 75%, 0 of 4 shows 0%, and an empty list shows no
  // percentage, which avoids dividing by zero.
  const done = tasks.data?.filter(isDone).length;
  return (
    <>
      <KpiStrip>
        <KpiCard label={lang('Tasks done', 'Kazi zilizokamilika')} icon={CircleCheck} tone="success" value={done} />
        <KpiCard
          label={lang('Tasks pending', 'Kazi zilizobaki')}
          icon={ListChecks}
          tone="warning"
          value={tasks.data?.filter(isOpenTask).length}
        />
        <KpiCard
          label={lang('Completion', 'Ukamilishaji')}
          icon={Percent}
          value={done !== undefined && tasks.data?.length ? `${wholePercentOf(done, tasks.data.length)}%` : undefined}
        />
        <KpiCard
          label={lang('Latest net pay', 'Mshahara wa karibuni')}
          icon={Banknote}
          tone="success"
          value={netPayText(newest)}
          caption={newest ? payPeriod(newest) : payslips.data && lang('No payslips yet.', 'Bado hakuna payslip.')}
        />
        <KpiCard
          label={lang('Annual days left', 'Siku za likizo zilizobaki')}
          icon={Palmtree}
          value={leave?.remainingAnnual}
        />
      </KpiStrip>
      <Card title={trendTitle()}>
        <Loaded resource={tasks} failed={lang('Could not load trend.', 'Imeshindwa kupakia mwenendo.')}>
          {(rows) => <Trend tasks={rows} />}
        </Loaded>
      </Card>
      <EmployeeFacts employee={me.employee} managerName={me.managerName} />
    </>
  );
}
