/*
 * Puts the employee portal together from one profile request. While it loads, a skeleton shows; a
 * failure goes to a gate that either offers a retry or explains that the login has no employee
 * behind it; a loaded profile opens the tabs. The profile is then handed to each panel as me, and
 * the tabs on offer depend on it and on a second request for legal work.
 */
import {
  Banknote,
  FileText,
  House,
  ListChecks,
  Palmtree,
  Receipt,
  Scale,
  Target,
  UserRound,
  UserRoundX,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Failure } from '#core/requests/request.ts';
import { Account } from '#features/hr/self-service/account.tsx';
import { Documents } from '#features/hr/self-service/documents.tsx';
import { Leave } from '#features/hr/self-service/leave.tsx';
import { Overview, Payslips } from '#features/hr/self-service/overview.tsx';
import { Performance } from '#features/hr/self-service/performance.tsx';
import { isReadOnly, selfService, profile, type PanelProps } from '#features/hr/self-service/portal-data.ts';
import { Tasks } from '#features/hr/self-service/tasks.tsx';
import { PortalTabs } from '#shell/portal/portal-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { Claims } from '../tabs/claims.tsx';
import { hasLegalWork, Legal } from '../tabs/legal.tsx';
import { EmployeeFrame } from './employee-frame.tsx';

/**
 * The order here is the order on screen. Labels are functions, called in EmployeeTabs at render,
 * so they aren't fixed to the language in use when the module loaded. The ids 'legal' and
 * 'account' are also tested there, so renaming one here would silently drop its condition.
 */
const TABS = [
  { id: 'overview', icon: House, Panel: Overview, label: WORDS.overview },
  { id: 'payslips', icon: Banknote, Panel: Payslips, label: () => lang('Payslips', 'Payslip') },
  { id: 'leave', icon: Palmtree, Panel: Leave, label: () => lang('Leave', 'Likizo') },
  { id: 'claims', icon: Receipt, Panel: Claims, label: () => lang('Claims', 'Madai') },
  { id: 'tasks', icon: ListChecks, Panel: Tasks, label: () => lang('Tasks', 'Kazi') },
  { id: 'legal', icon: Scale, Panel: Legal, label: () => lang('Legal work', 'Kazi za sheria') },
  { id: 'performance', icon: Target, Panel: Performance, label: () => lang('Performance', 'Utendaji') },
  { id: 'documents', icon: FileText, Panel: Documents, label: () => lang('Documents', 'Nyaraka') },
  { id: 'account', icon: UserRound, Panel: Account, label: WORDS.account },
];

function Gate({ failure }: { failure: Failure }) {
  // This one error code means that the request worked but the account has no employee profile.
  // Asking again at once would not help, so it gets instructions instead of a retry.
  if (failure.data.error !== 'employee_not_linked') {
    const title = lang(
      'Could not load your profile. Please try again.',
      'Imeshindwa kupakia wasifu wako. Tafadhali jaribu tena.',
    );
    // Reloads only the profile, whereas the Refresh button below reloads the whole page.
    return <LoadFailure failure={failure} title={title} onRetry={() => profile.reload()} />;
  }
  return (
    <EmptyState
      icon={UserRoundX}
      title={lang('Account not linked yet', 'Akaunti bado haijaunganishwa')}
      action={<Button onClick={() => location.reload()}>{lang('Refresh', 'Onyesha upya')}</Button>}
    >
      {lang(
        "Your login isn't linked to an employee profile yet. Please ask your HR administrator to link your account (HR & Payroll → your profile → Create Portal Login), then refresh this page.",
        'Akaunti yako bado haijaunganishwa na wasifu wa mfanyakazi. Mwombe msimamizi wa HR aiunganishe (Wafanyakazi na Mishahara → wasifu wako → Unda Akaunti ya Portal), kisha onyesha upya ukurasa huu.',
      )}
    </EmptyState>
  );
}

function EmployeeTabs({ me }: PanelProps) {
  const legalWork = selfService.useResource('GET /attorneys/me/work').data;
  // The legal tab stays hidden while its request is loading or if it fails, since there is no data
  // then, and it appears once the answer holds at least one item. The account tab is dropped for a
  // read-only viewer; the remaining tabs pass both tests.
  const offered = TABS.filter(({ id }) => {
    if (id === 'legal') return legalWork && hasLegalWork(legalWork);
    return id !== 'account' || !isReadOnly(me);
  });

  return (
    <PortalTabs
      label={lang('Employee portal', 'Portal ya mfanyakazi')}
      tabs={offered.map(({ id, icon, label, Panel }) => ({ id, icon, label: label(), panel: <Panel me={me} /> }))}
    />
  );
}

export function Portal() {
  const state = profile.state.value;
  // Read apart from the status, so the three conditions below are independent. If data is still
  // held when a reload fails, the gate appears above the tabs and doesn't replace them.
  const me = profile.data;
  return (
    <EmployeeFrame me={me}>
      {state.status === 'loading' && <Skeleton lines={6} />}
      {state.status === 'failed' && <Gate failure={state.failure} />}
      {me && <EmployeeTabs me={me} />}
    </EmployeeFrame>
  );
}
