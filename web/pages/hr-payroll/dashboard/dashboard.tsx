/*
 * Builds the payroll home screen: a suggested next step, four key figures, two charts and two
 * short lists. The figures and the next step are worked out in neighbouring modules, and this code
 * places them and links them to their sections. Cards and lists that need loaded data sit inside
 * Loaded, so each waits or fails by itself without holding back the rest of the screen.
 */
import { Banknote, Palmtree, Settings, UserPlus, Users, Wallet } from 'lucide-preact';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { distinctName, employees } from '#features/hr/people.ts';
import { leaveTypes } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { isPending, leaveDates, leaveRequests } from '../leave/leave-data.ts';
import { payrollRuns, runLook, runName } from '../payroll/payroll-data.ts';
import { nextStep } from './home-figures.ts';
import { keyFigures } from './key-figures.ts';
import { DepartmentChart, PayrollBreakdown } from './staff-charts.tsx';

/**
 * Passed to both short lists as their limit, so the two cards stay about the same height.
 */
const SHORT_LIST_LENGTH = 4;

/**
 * Shows payroll runs in the order the resource holds them; no sorting is done here, so the limit
 * keeps whichever come first. Clicking a run imports the detail code on demand and opens that run
 * by its id, and nothing happens if forDialog gives nothing back.
 */
function RecentRuns() {
  return (
    <Loaded resource={payrollRuns}>
      {(runs) => (
        <ShortList
          most={SHORT_LIST_LENGTH}
          empty={lang('No payroll has been run yet.', 'Bado mishahara haijaandaliwa.')}
        >
          {runs.map((run) => (
            <Item
              key={run.payrollRunId}
              title={runName(run)}
              detail={dotted(run.payrollRunNumber, formatMoney(run.totalNetPay))}
              trailing={<Badge tone={runLook(run).tone}>{runLook(run).label}</Badge>}
              onClick={async () =>
                (await forDialog(import('../payroll/run-detail.tsx')))?.viewPayrollRun(run.payrollRunId)
              }
            />
          ))}
        </ShortList>
      )}
    </Loaded>
  );
}

/**
 * Filters to pending requests before the list receives them, so the limit counts only those: with
 * nine requests of which two are pending, two items are passed. When none are pending the empty
 * text shows, even if other requests exist. A click leads to the leave section as a whole, not to
 * the single request.
 */
function PendingLeave() {
  return (
    <Loaded resource={leaveRequests}>
      {(requests) => (
        <ShortList
          most={SHORT_LIST_LENGTH}
          empty={lang('No pending leave requests', 'Hakuna maombi ya likizo yanayosubiri')}
        >
          {requests.filter(isPending).map((request) => (
            <Item
              key={request.leaveRequestId}
              leading={<Avatar name={request.employeeName} />}
              title={distinctName(request)}
              detail={dotted(leaveTypes.label(request.leaveType), leaveDates(request.startDate, request.endDate))}
              onClick={() => showSection('leave')}
            />
          ))}
        </ShortList>
      )}
    </Loaded>
  );
}

/**
 * Lays out the screen from shared resources and takes no props. Sections are opened by name
 * through showSection, so the names used here must match those the page knows.
 */
export function View() {
  // Leave requests feed the pending list below, so they are the resource this component itself
  // asks to have fresh.
  useFresh(leaveRequests);
  // Each figure is a set of card props that is spread first in its KpiCard. Props written after
  // the spread, such as icon, tone or the runs card's id, replace a key of the same name coming
  // from here.
  const { active, payroll, leave, runs } = keyFigures();
  return (
    <Screen
      id="tab-dashboard"
      title={WORDS.dashboard()}
      mainAction={{
        label: lang('Run Payroll', 'Andaa Mishahara'),
        icon: Banknote,
        // Starts a page action by its name instead of importing the payroll code. The string is
        // the only link between the two, so a rename has to be made on both sides.
        run: () => runPageAction('run-payroll'),
      }}
      moreActions={[
        { label: WORDS.settings(), icon: Settings, run: () => showSection('settings') },
        {
          label: lang('Add Employee', 'Ongeza Mfanyakazi'),
          icon: UserPlus,
          // Same name-based link as for running payroll, so this string has to stay equal to the
          // registered action name.
          run: () => runPageAction('openNewEmployeeModal'),
        },
      ]}
    >
      <ScreenNextStep step={nextStep()} />
      <div class="vxmh-repeat">
        <KpiStrip>
          <KpiCard {...active} icon={Users} onClick={() => showSection('employees')} />
          <KpiCard {...payroll} icon={Wallet} tone="success" />
          <KpiCard {...leave} icon={Palmtree} tone="warning" onClick={() => showSection('leave')} />
          <KpiCard
            {...runs}
            id="kpi-payroll-runs"
            icon={Banknote}
            tone="highlight"
            onClick={() => showSection('payroll')}
          />
        </KpiStrip>
      </div>
      <Grid>
        <Card
          title={lang('Payroll breakdown', 'Mchanganuo wa mishahara')}
          description={lang(
            'A month of base salaries, at the legal rates',
            'Mishahara ya msingi ya mwezi, kwa viwango vya kisheria',
          )}
        >
          <Loaded resource={employees}>{(staff) => <PayrollBreakdown staff={staff} />}</Loaded>
        </Card>
        <Card title={lang('Headcount by department', 'Wafanyakazi kwa idara')}>
          <Loaded resource={employees}>{(staff) => <DepartmentChart staff={staff} />}</Loaded>
        </Card>
        <Card title={lang('Recent payroll runs', 'Mishahara ya karibuni')}>
          <RecentRuns />
        </Card>
        <Card title={lang('Waiting for approval', 'Zinasubiri idhini')}>
          <PendingLeave />
        </Card>
      </Grid>
    </Screen>
  );
}
