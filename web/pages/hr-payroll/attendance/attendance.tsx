/*
 * Shows the attendance screen with two tabs, the register of a day and the summary of a month.
 * Only the chosen tab's component is mounted, so switching tabs discards the local state of the
 * one that is left.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { DayRegister } from './day-register.tsx';
import { MonthSummary } from './month-summary.tsx';

const tabs = vocabulary({
  day: ['Daily register', 'Rejista ya siku'],
  month: ['Monthly summary', 'Muhtasari wa mwezi'],
});

export function View() {
  // The choice belongs to this mount, so the screen opens on the daily register each time.
  const tab = useSignal('day');
  const title = lang('Attendance', 'Mahudhurio');
  return (
    <Screen id="tab-attendance" title={title}>
      <Tabs label={title} options={tabs.options()} value={tab.value} onChange={(key) => (tab.value = key)} />
      {tab.value === 'day' ? <DayRegister /> : <MonthSummary />}
    </Screen>
  );
}
