/*
 * Compares clearing agents by jobs, completion and revenue. `performance` derives one row per
 * agent from the clearing job records, and the cards, the table and the workload bars all read
 * from it, so they agree with each other. While there is no data the cards get undefined values
 * and the workload card is left out.
 */
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Card } from '#ui/display/card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { Bars, Kpis } from '../../register/panels.tsx';
import { fromRecords, rowsOf } from '../../register/records.ts';
import { TRADE } from '../../register/trade-words.ts';
import { clearingAgents } from './account-rows.ts';

/**
 * Follows what `clearingAgents` returns, so a field added there is at once known to the columns.
 */
type Agent = ReturnType<typeof clearingAgents>[number];

const performance = fromRecords(['clearing_job'], () => clearingAgents(rowsOf('clearing_job')));

export function View() {
  const agents = performance.data;
  // Adds up one field over the agents. The completion card divides two such totals instead of
  // averaging the agents' percentages: 1 of 1 and 0 of 3 make 25%, not 50%.
  const total = (field: 'jobs' | 'completed' | 'charge') => sumBy(agents ?? [], (agent) => agent[field]);
  // Open work is what is not completed: 5 jobs with 3 completed leave a bar of 2. Agents with
  // nothing open are left out, and an empty list shows the note instead of bars.
  const workload = agents
    ?.map(({ name, jobs, completed }) => ({ label: name, amount: jobs - completed }))
    .filter(({ amount }) => amount > 0);
  return (
    <Screen title={lang('Clearing agent performance', 'Utendaji wa mawakala')}>
      <Kpis
        cards={[
          { label: lang('Agents', 'Mawakala'), value: agents?.length },
          { label: lang('Assigned jobs', 'Kazi walizopewa'), value: agents && total('jobs') },
          {
            label: lang('Completion', 'Ukamilishaji'),
            value: agents && `${wholePercentOf(total('completed'), total('jobs'))}%`,
          },
          {
            label: lang('Agent revenue', 'Mapato ya mawakala'),
            value: agents && formatMoney(total('charge')),
            tone: 'success',
          },
        ]}
      />
      <RecordList<Agent>
        source={performance}
        rowKey={(agent) => agent.name}
        search={lang('Search agent…', 'Tafuta wakala…')}
        empty={lang(
          'Assign a clearing agent / officer on jobs to track agent performance.',
          'Mpangie wakala kila kazi ili kufuatilia utendaji wake.',
        )}
        columns={[
          textColumn(lang('Agent', 'Wakala'), (agent) => agent.name, { strong: true }),
          numberColumn(lang('Jobs', 'Kazi'), (agent) => agent.jobs),
          numberColumn(TRADE.completed(), (agent) => agent.completed),
          numberColumn(lang('Completion %', 'Ukamilishaji %'), (agent) => wholePercentOf(agent.completed, agent.jobs), {
            // The column's value stays a number; the percent sign is added only for display.
            format: (share) => `${share}%`,
          }),
          amountColumn(lang('Avg charge', 'Wastani wa tozo'), (agent) => agent.avgCharge),
          amountColumn(TRADE.revenue(), (agent) => agent.charge),
        ]}
      />
      {workload && (
        <Card title={lang('Agent workload (open jobs)', 'Mzigo wa kazi (kazi zilizo wazi)')}>
          {workload.length > 0 ? (
            <Bars rows={workload} />
          ) : (
            <p class="muted">{lang('No active agent workload.', 'Hakuna kazi zilizo wazi.')}</p>
          )}
        </Card>
      )}
    </Screen>
  );
}
