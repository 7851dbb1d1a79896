/*
 * Builds the portal entries of an employee's action menu and carries out what they start. Whether
 * the employee has a userId decides if the menu offers a new login or the password dialog. Sending
 * the link and creating a login stop at once where the email is missing, and viewing the portal
 * stops where the login is, so no request is spent on a known gap. Refusals by the server are then
 * put into words by viewFailure, passwordFailure or failureText.
 */
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, type Failure } from '#core/requests/request.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { sendThroughGate } from '../settings/notification-gate.ts';

/**
 * Serves both the check before the request and the server's portal_login_required answer, so the
 * two read alike.
 */
const needsLogin = () =>
  lang('Create a portal login for this employee first', 'Kwanza mtengenezee mfanyakazi huyu akaunti ya portal');
const needsEmail = () => lang('Add the employee email first', 'Kwanza weka barua pepe ya mfanyakazi');
const theEmployee = () => lang('the employee', 'mfanyakazi');

/**
 * Goes from the most specific cause to the least: no connection, then the missing login, then a
 * general sentence. An unfamiliar code such as "expired" is added in brackets, so that it can be
 * reported.
 */
function viewFailure(failure: Failure): string {
  const { error } = failure.data;
  if (isNetworkFailure(failure)) return failureText(failure);
  if (error === 'portal_login_required') return needsLogin();
  return lang('Could not open the portal view', 'Imeshindwa kufungua portal') + (error ? ` (${error})` : '');
}

async function viewEmployeePortal(employee: Employee): Promise<void> {
  if (!employee.userId) return toast(needsLogin(), 'error');

  // Opened before the request, or it would be blocked as a pop-up. An installed app has no tabs.
  const tab = isInstalledAppShell() ? window : window.open('', '_blank');
  const result = await hrData.call('POST /hr-payroll/employees/:employeeId/portal-session', { params: employee });
  // An answer that succeeds but brings no token opens nothing, so it takes the failure path too.
  if (!result.ok || !result.data.token) {
    // In the installed app, tab is this very window and must stay open. Elsewhere the blank tab is
    // closed, unless the browser refused it and tab is null.
    if (tab !== window) tab?.close();
    // A success without a token is recast as a failure with empty data, because viewFailure takes
    // only failures; there is then no code to show.
    return toast(viewFailure(result.ok ? { ok: false, status: result.status, data: {} } : result), 'error');
  }
  // Encoding keeps characters such as + and & in the token from being read as query syntax.
  const address = pageAddress(`/employee-portal/?viewAs=${encodeURIComponent(result.data.token)}`);
  // Using replace leaves no blank page behind in the new tab's history. In the installed app it
  // takes the place of the current page, so Back does not return here.
  if (tab) tab.location.replace(new URL(address, location.href));
  else openAnsweredPage(address);
}

async function sendPortalLink(employee: Employee): Promise<void> {
  if (!employee.email) return toast(needsEmail(), 'error');
  // The request is passed as a function, so that the gate decides whether and when it is sent.
  const result = await sendThroughGate('employee_portal_invite', () =>
    hrData.call('POST /hr-payroll/employees/:employeeId/portal-invite', { params: employee, sends: true }),
  );
  // Without a result there is no answer to report, so neither message is shown.
  if (!result) return;
  if (!result.ok) {
    // The server can still find the email missing after the check above, as the employee held here
    // may be out of date.
    const lacksEmail = result.data.error === 'employee_email_required';
    return toast(
      lacksEmail ? needsEmail() : failureText(result, lang('Could not send link', 'Imeshindwa kutuma kiungo')),
      'error',
    );
  }
  // The server's own word on SMS wins, even when it is false; the phone number is consulted only
  // where sms is absent. With sms false and a phone on record, the message names the email alone.
  const bySms = (result.data.sms ?? Boolean(employee.phone)) ? lang(' (and SMS)', ' (na SMS)') : '';
  toast(lang('Portal login link sent to ', 'Kiungo cha portal kimetumwa kwa ') + employee.email + bySms);
}

function createPortalLogin(employee: Employee) {
  if (!employee.email) return toast(needsEmail(), 'error');
  return runRequest({
    request: () => hrData.call('POST /hr-payroll/employees/:employeeId/portal-login', { params: employee }),
    success: lang(`Portal login created for ${employee.email}`, `Akaunti ya portal imeundwa kwa ${employee.email}`),
  });
}

/**
 * Recognises a refusal by status 403, or by "forbidden" in any letter case within the error or
 * message, so a 400 with "Forbidden_role" counts as well. Absent fields turn into the text
 * "undefined", which does not match.
 */
function passwordFailure(failure: Failure, forAdminsOnly: string, opening: string): string {
  const isForbidden = failure.status === 403 || /forbidden/i.test(`${failure.data.error} ${failure.data.message}`);
  return isForbidden
    ? forAdminsOnly
    : failureText(failure, {
        opening,
        fallback: lang('error', 'hitilafu'),
        unreachable: lang('Network error', 'Hitilafu ya mtandao'),
      });
}

function PasswordDialog({ employee, close }: { employee: Employee; close: () => void }) {
  // Both requests below use these params. The empty fallback only satisfies the type, since
  // portalActions opens the dialog only for an employee with a userId.
  const params = { userId: employee.userId ?? '' };
  const name = employee.fullName || theEmployee();

  const form = useForm({
    initial: { password: '' },
    // A password that is long enough yields false, which stands for no error.
    validate: ({ password }) => ({
      password:
        password.length < SHORTEST_PASSWORD &&
        lang('Password must be at least 8 characters', 'Nenosiri liwe na angalau herufi 8'),
    }),
    // Gives back the result on success and a text on failure, so the two outcomes are told apart
    // by their type.
    async submit({ password }) {
      const result = await hrData.call('POST /auth/team/members/:userId/set-password', {
        params,
        body: { mode: 'set', password },
        bare: true,
      });
      if (result.ok) return result;
      const forAdminsOnly = lang(
        'Only a company admin can set passwords.',
        'Msimamizi wa kampuni pekee anaweza kuweka manenosiri.',
      );
      return passwordFailure(result, forAdminsOnly, lang('Could not set password: ', 'Imeshindwa kuweka nenosiri: '));
    },
    onSaved() {
      close();
      toast(
        lang(
          `Password set for ${name}. Share it with them securely.`,
          `Nenosiri la ${name} limewekwa. Mpe kwa njia salama.`,
        ),
      );
    },
  });

  // Bypasses the form: whatever was typed is neither checked nor sent. The dialog closes only once
  // the request has succeeded, so after a failure the user can try again or type a password
  // instead.
  async function generate() {
    const recipient = employee.email || theEmployee();
    const forAdminsOnly = lang(
      'Only a company admin can reset passwords.',
      'Msimamizi wa kampuni pekee anaweza kubadili manenosiri.',
    );
    const isDone = await runRequest({
      request: () =>
        hrData.call('POST /auth/team/members/:userId/set-password', {
          params,
          body: { mode: 'generate' },
          bare: true,
        }),
      success: lang(
        `New password generated and emailed to ${recipient}.`,
        `Nenosiri jipya limetengenezwa na kutumwa kwa ${recipient}.`,
      ),
      failure: (failure) =>
        passwordFailure(failure, forAdminsOnly, lang('Could not reset password: ', 'Imeshindwa kubadili nenosiri: ')),
    });
    if (isDone) close();
  }

  return (
    <FormDialog
      id="pwModal"
      form={form}
      columns={1}
      title={lang('Portal Password', 'Nenosiri la Portal')}
      description={name}
      submitLabel={lang('Set Password', 'Weka Nenosiri')}
      footer={<Button onClick={generate}>{lang('Generate and email', 'Tengeneza na utume')}</Button>}
    >
      <PasswordField id="pw-input" label={lang('New password', 'Nenosiri jipya')} field={form.fields.password} />
    </FormDialog>
  );
}

/**
 * The first entry has three outcomes. Without a userId it creates a login; with one,
 * administrators and the employee in person get the password dialog; for other users it is false,
 * which OptionalItems leaves room for in the list.
 */
export function portalActions(employee: Employee): OptionalItems<Action> {
  return [
    employee.userId
      ? (isAdministrator(actor.value) || employee.userId === actingUserId()) && {
          label: lang('Portal Password', 'Nenosiri la Portal'),
          run: () => void openDialog((close) => <PasswordDialog employee={employee} close={close} />),
        }
      : { label: lang('Create Portal Login', 'Unda Akaunti ya Portal'), run: () => createPortalLogin(employee) },
    { label: lang('Send Portal Link', 'Tuma Kiungo cha Portal'), run: () => sendPortalLink(employee) },
    { label: lang('View Portal', 'Angalia Portal'), run: () => viewEmployeePortal(employee) },
  ];
}
