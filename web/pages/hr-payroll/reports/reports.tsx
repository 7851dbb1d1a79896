import { useSignal } from '@preact/signals';
import { Banknote, CalendarClock, MessageSquareHeart, Network } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Tile } from '#ui/card.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Grid, Stack } from '#ui/layout.tsx';
import { Screen } from '#ui/screen.tsx';
import { OrgChart } from './org-chart.tsx';
import { PayrollSummary } from './payroll-summary.tsx';
import { RemittanceCalendar } from './remittance-calendar.tsx';
import { Surveys } from './surveys.tsx';

const TOOLS = [
  { icon: Banknote, Panel: PayrollSummary, title: () => lang('Payroll Summary', 'Muhtasari wa Mishahara') },
  {
    icon: CalendarClock,
    Panel: RemittanceCalendar,
    title: () => lang('Statutory Remittance Calendar', 'Kalenda ya Michango ya Kisheria'),
  },
  { icon: Network, Panel: OrgChart, title: () => lang('Organization Chart', 'Muundo wa Kampuni') },
  { icon: MessageSquareHeart, Panel: Surveys, title: () => lang('Engagement Surveys', 'Tafiti za Wafanyakazi') },
] as const;

export function View() {
  const open = useSignal<(typeof TOOLS)[number]>(TOOLS[0]);
  const { Panel, title } = open.value;
  return (
    <Screen id="tab-reports" title={WORDS.reports()}>
      <Grid columns={4}>
        {TOOLS.map((tool) => (
          <Tile
            key={tool.icon}
            icon={tool.icon}
            title={tool.title()}
            selected={tool === open.value}
            onClick={() => (open.value = tool)}
          />
        ))}
      </Grid>
      <Stack id="reportOutputPanel">
        <h2 id="reportOutputTitle">{title()}</h2>
        <Panel />
      </Stack>
    </Screen>
  );
}
