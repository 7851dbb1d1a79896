/*
 * Shows the HR reports as tabs with one panel below them. A single table of tools supplies the tab
 * options, the heading and the panel, and a signal holds the id of the open one.
 */
import { useSignal } from '@preact/signals';
import { Banknote, CalendarClock, MessageSquareHeart, Network } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { OrgChart } from './org-chart.tsx';
import { PayrollSummary } from './payroll-summary.tsx';
import { RemittanceCalendar } from './remittance-calendar.tsx';
import { Surveys } from './surveys.tsx';

/**
 * The first entry is the tab that opens at the start. Being a constant tuple, the table is known
 * to have that entry, so TOOLS[0] needs no check for undefined.
 */
const TOOLS = [
  {
    id: 'payroll',
    icon: Banknote,
    Panel: PayrollSummary,
    // A function, so that the language is looked up while rendering and not once when the module
    // loads.
    title: () => lang('Payroll Summary', 'Muhtasari wa Mishahara'),
  },
  {
    id: 'remittances',
    icon: CalendarClock,
    Panel: RemittanceCalendar,
    title: () => lang('Statutory Remittance Calendar', 'Kalenda ya Michango ya Kisheria'),
  },
  { id: 'org-chart', icon: Network, Panel: OrgChart, title: () => lang('Organization Chart', 'Muundo wa Kampuni') },
  {
    id: 'surveys',
    icon: MessageSquareHeart,
    Panel: Surveys,
    title: () => lang('Engagement Surveys', 'Tafiti za Wafanyakazi'),
  },
] as const;

export function View() {
  const open = useSignal<string>(TOOLS[0].id);
  // Only the chosen panel is rendered, so changing tabs unmounts the previous one along with its
  // local state. An id that matches no tool falls back to the first.
  const { Panel, title } = TOOLS.find(({ id }) => id === open.value) ?? TOOLS[0];
  return (
    <Screen id="tab-reports" title={WORDS.reports()}>
      <Tabs
        label={WORDS.reports()}
        options={TOOLS.map((tool) => ({ value: tool.id, label: tool.title(), icon: tool.icon }))}
        value={open.value}
        onChange={(id) => (open.value = id)}
      />
      <Stack id="reportOutputPanel">
        <h2 id="reportOutputTitle">{title()}</h2>
        <Panel />
      </Stack>
    </Screen>
  );
}
