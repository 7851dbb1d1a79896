/*
 * Puts the leave page together from three tabs: requests, balances and calendar. The page itself
 * keeps the two shared lists fresh, so the tabs only read them. Approving all pending requests is
 * the main action and is offered on each tab.
 */
import { useSignal } from '@preact/signals';
import { CheckCheck } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { approveAllLeave } from './leave-actions.tsx';
import { BookingsBoard, LeaveGrid } from './leave-calendars.tsx';
import { leaveBalances, leaveRequests } from './leave-data.ts';
import { AllRequests, Balances, PendingRequests } from './leave-tables.tsx';

/**
 * The keys are compared as plain text in View, so renaming one here means renaming it there too.
 */
const tabs = vocabulary({
  requests: ['Requests', 'Maombi'],
  balances: ['Balances', 'Salio'],
  calendar: ['Calendar', 'Kalenda'],
});

export function View() {
  useFresh(leaveRequests);
  useFresh(leaveBalances);
  // Lives with the component, so a newly opened page starts on the requests.
  const tab = useSignal('requests');
  const title = lang('Leave', 'Likizo');
  // The hint about portal access appears only once the list has loaded and is empty; while
  // loading, the length is undefined and does not equal 0. The main action waits for the list as
  // well, but stays enabled when it is empty, and approveAllLeave then says that nothing is
  // pending.
  return (
    <Screen
      id="tab-leave"
      title={title}
      description={
        leaveRequests.data?.length === 0 &&
        lang(
          'Staff ask for leave in the employee portal. Give them access on their page under Employees.',
          'Wafanyakazi huomba likizo kwenye portal yao. Wape ruhusa kwenye ukurasa wao chini ya Wafanyakazi.',
        )
      }
      mainAction={{
        label: lang('Approve All', 'Idhinisha Yote'),
        icon: CheckCheck,
        disabled: !leaveRequests.data,
        run: approveAllLeave,
      }}
    >
      <Tabs label={title} options={tabs.options()} value={tab.value} onChange={(key) => (tab.value = key)} />
      {tab.value === 'requests' && (
        <>
          <h2>{lang('Waiting for approval', 'Zinasubiri idhini')}</h2>
          <PendingRequests />
          <h2>{lang('All requests', 'Maombi yote')}</h2>
          <AllRequests />
        </>
      )}
      {tab.value === 'balances' && (
        <Grid columns="main-side" align="start">
          <Balances />
          <LeaveGrid />
        </Grid>
      )}
      {tab.value === 'calendar' && <BookingsBoard />}
    </Screen>
  );
}
