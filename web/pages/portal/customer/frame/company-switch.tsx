/*
 * Draws the select that moves a person to another of their companies or to another provider. Both
 * kinds become options with their own open function, so pick needs no knowledge of which kind was
 * chosen. Each open function asks the server for a new session and then replaces the page through
 * moveTo; if that fails, it shows an alert and the person stays where they are.
 */
import { useSignal } from '@preact/signals';
import { STAFF_VIEW } from '#contract/customer-portal/session-requests.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { writeStored } from '#core/storage/storage.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { addressOf, noteSignedOut, portal, SESSION_KEY, TENANT_KEY } from '../session/visit.ts';
import { access, openMode } from './modes.ts';

const companies = portal.list('GET /portals/customer/companies', 'companies?');

/** The session that is left behind could be reached through the history after a later sign-out. */
function moveTo(address: string): void {
  // Comes before the page is replaced, while this page can still run code. The unsaved-work
  // question is skipped here because pick has already asked it through mayLeaveForms.
  noteSignedOut();
  void leaveUnasked(() => location.replace(address));
}

async function switchProvider(tenantId: string, switchToken: string): Promise<void> {
  const result = await portal.call('POST /portals/customer/sessions/switch-provider', {
    body: { switchToken, tenantId },
  });
  const failed = lang('Could not switch company.', 'Imeshindwa kubadilisha kampuni.');
  if (!result.ok) return vxAlert(failureText(result, { fallback: failed, unreachable: failed }));
  // The id is accepted under either name. An answer with neither is treated as a failure, before
  // anything stored is touched.
  const sessionId = result.data.session?.sessionId ?? result.data.session?.id;
  if (!sessionId) return vxAlert(failed);
  // Session and tenant are written as a pair, and before moveTo, so the next page does not start
  // with one new and one old value.
  writeStored(SESSION_KEY, sessionId);
  writeStored(TENANT_KEY, tenantId);
  moveTo(addressOf(sessionId));
}

async function openCompany(clientId: string): Promise<void> {
  const result = await portal.call('POST /portals/customer/companies/switch', { body: { clientId } });
  if (!result.ok || !result.data.sessionId)
    return vxAlert(
      lang(
        'Could not open that company. Please try again.',
        'Imeshindwa kufungua kampuni hiyo. Tafadhali jaribu tena.',
      ),
    );
  // A staff view session is not stored; it travels only in the address.
  if (result.data.authMode !== STAFF_VIEW) writeStored(SESSION_KEY, result.data.sessionId);
  // Keeps the open mode and tab across the switch. The mode is joined with &, so addressOf must
  // return an address that already has a query.
  moveTo(`${addressOf(result.data.sessionId)}&mode=${openMode.value}${location.hash}`);
}

/** The person's own companies at this provider, and under them the other providers that know the person. */
export function CompanySwitch() {
  const picked = useSignal('');
  const { memberships = [], switchToken } = access.data ?? {};
  // A single company offers no choice, so it is left out and the provider's own entry stands for
  // it.
  const own = companies.data && companies.data.length > 1 ? companies.data : [];
  // The prefixes keep a client id and a tenant id from clashing as values. The current provider is
  // dropped when own companies are listed, since one of them already marks the present place. Two
  // own companies and two providers, one current, give three options; without a switchToken no
  // provider is offered.
  const options = [
    ...own.map(({ clientId, displayName, current }) => ({
      value: `co:${clientId}`,
      label: displayName || clientId,
      current,
      open: () => openCompany(clientId),
    })),
    ...memberships.flatMap(({ tenantId, businessName, current }) =>
      switchToken && !(current && own.length > 0)
        ? {
            value: `t:${tenantId}`,
            label: businessName || tenantId,
            current,
            open: () => switchProvider(tenantId, switchToken),
          }
        : [],
    ),
  ];
  if (options.length < 2) return null;

  // Nothing changes until the person agrees to leave open forms. While picked is set, the select
  // shows the choice and is disabled, which prevents a second switch; clearing it after a failure
  // brings the current company back.
  async function pick(value: string) {
    if (!(await mayLeaveForms())) return;
    picked.value = value;
    await options.find((option) => option.value === value && !option.current)?.open();
    picked.value = '';
  }

  return (
    <div class="portal-company">
      <SelectField<string>
        id="portal-company-select"
        aria-label={lang('Switch company', 'Badilisha kampuni')}
        options={options}
        value={picked.value || (options.find(({ current }) => current)?.value ?? '')}
        disabled={Boolean(picked.value)}
        onChange={(value) => void pick(value)}
      />
    </div>
  );
}
