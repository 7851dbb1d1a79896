/*
 * Draws the employee's own HR tabs inside the customer portal. The work runs in two steps: start
 * takes the token from the portal's hand-over, stores it and loads the profile, then View draws
 * from that same shared profile resource. View takes no props, so whatever start left in the
 * profile is what the tabs receive as me.
 */
import { Banknote, Clock, FileText, House, Inbox, ListChecks, Palmtree, Target, UserRound } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { fail, type Result } from '#core/requests/request.ts';
import { Account } from '#features/hr/self-service/account.tsx';
import { Documents } from '#features/hr/self-service/documents.tsx';
import { Leave } from '#features/hr/self-service/leave.tsx';
import { Payslips } from '#features/hr/self-service/overview.tsx';
import { Performance } from '#features/hr/self-service/performance.tsx';
import { ownToken, profile } from '#features/hr/self-service/portal-data.ts';
import { Tasks } from '#features/hr/self-service/tasks.tsx';
import { PortalTabs } from '#shell/portal/portal-frame.tsx';
import { sendPortalToken } from '#shell/portal/portal-requests.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { EMPLOYEE_TOKEN_KEY } from '../session/visit.ts';
import { Arrival, AttendanceMonth } from './attendance.tsx';
import { Overview } from './overview.tsx';
import { ProfileRequests } from './profile-requests.tsx';

/**
 * Created when the module loads, so the session is already tied to the listed request paths by the
 * time start puts a token in it.
 */
const employeeSession = createPortalSession({ key: EMPLOYEE_TOKEN_KEY, keptFor: 'tab' });
sendPortalToken(employeeSession, { paths: ['/api/hr-payroll/me', '/api/teamwork/tasks', '/api/auth/change-password'] });

export async function start(token: string | undefined): Promise<Result> {
  // Without a token nothing is stored and no request goes out. The failed Result goes back to
  // enterMode, which then returns it in place of the panel.
  if (!token) return fail(lang('Could not start HR session.', 'Imeshindwa kufungua taarifa zako za HR.'));
  // The token goes into both the session and ownToken before the reload, so the profile request is
  // made with it already in place.
  employeeSession.keep(token);
  ownToken.value = token;
  // The reload's Result is held and returned after the update, so a failed load still reaches the
  // caller.
  const result = await profile.reload();
  // This token is the employee's own, and may write.
  profile.update((me) => ({ ...me, readOnly: false }));
  return result;
}

/**
 * Loaded hands me to the tabs only once there is a profile. Arrival sits beside the tabs as their
 * action, not inside one of them.
 */
export function View() {
  return (
    <Loaded resource={profile} failed={lang('HR profile unavailable.', 'Wasifu wa HR haupatikani.')}>
      {(me) => (
        <PortalTabs
          label={lang('My job', 'Ajira yangu')}
          action={<Arrival />}
          tabs={[
            { id: 'overview', icon: House, label: WORDS.overview(), panel: <Overview me={me} /> },
            { id: 'payslips', icon: Banknote, label: lang('Payslips', 'Payslip'), panel: <Payslips me={me} /> },
            { id: 'attendance', icon: Clock, label: lang('Attendance', 'Mahudhurio'), panel: <AttendanceMonth /> },
            { id: 'leave', icon: Palmtree, label: lang('Leave', 'Likizo'), panel: <Leave me={me} /> },
            { id: 'tasks', icon: ListChecks, label: lang('Tasks', 'Kazi'), panel: <Tasks me={me} listOnly /> },
            {
              id: 'performance',
              icon: Target,
              label: lang('Performance', 'Utendaji'),
              panel: <Performance me={me} />,
            },
            { id: 'requests', icon: Inbox, label: lang('Requests', 'Maombi'), panel: <ProfileRequests /> },
            { id: 'documents', icon: FileText, label: lang('Documents', 'Nyaraka'), panel: <Documents me={me} /> },
            { id: 'account', icon: UserRound, label: WORDS.account(), panel: <Account me={me} /> },
          ]}
        />
      )}
    </Loaded>
  );
}
