import { type Signal, signal } from '@preact/signals';
import type { HostingService } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { act, tell, warn } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { changedFields, MIN_PASSWORD_LENGTH, serviceIdOf } from '../frame/rules.ts';
import type { Handover } from './messages.ts';

/** What a service tells of itself. */
export function factsOf({ domain = '', username = '', password = '', ...service }: HostingService) {
  const host = domain || service.serverhostname || service.serverHostname;
  return {
    domain,
    panelUrl: host ? `https://${host}/cpanel` : '',
    panelUser: username,
    panelPassword: password,
    webmailUrl: domain && `https://${domain}/webmail`,
    sampleEmail: domain && `info@${domain}`,
  };
}

/** What was typed while the reply was on its way stays. */
export function fillIn(facts: Signal<Handover>, before: Handover, found: Partial<Handover>): void {
  facts.value = { ...facts.value, ...found, ...changedFields(before, facts.value) };
}

/** The service that the message is about, and the password of its panel. */
export function createPanelLogin(services: HostingService[], facts: Signal<Handover>) {
  const picked = signal('');
  let passwordOnServer = '';

  async function fetchPanelPassword({ quietly = false } = {}) {
    const [serviceId, before] = [picked.value, facts.value];
    const request = () => connector.call('GET /whmcs-connector/services/:serviceId', { params: { serviceId } });
    const reply = quietly
      ? await request().then((result) => (result.ok ? result.data : undefined))
      : await act({
          request,
          failed: lang('Could not fetch the cPanel password', 'Imeshindwa kupata nenosiri la cPanel'),
        });
    if (!reply || serviceId !== picked.value) return;
    const { password, username, domain } = reply.service ?? reply;
    if (password) {
      passwordOnServer = password;
      const { panelUrl, webmailUrl } = factsOf({ domain });
      fillIn(facts, before, {
        ...(domain && { domain, panelUrl, webmailUrl }),
        ...(username && { panelUser: username }),
        panelPassword: password,
      });
    }
    if (quietly) return;
    if (password) tell(lang('cPanel password loaded from WHMCS.', 'Nenosiri la cPanel limepatikana WHMCS.'));
    else
      warn(
        lang(
          'WHMCS has no password on this service. Suggest one and click Reset on server.',
          'WHMCS haina nenosiri la huduma hii. Pendekeza moja kisha ubadilishe kwenye seva.',
        ),
      );
  }

  function pick(serviceId: string) {
    const service = services.find((listed) => serviceIdOf(listed) === serviceId);
    if (!service) return;
    picked.value = serviceId;
    passwordOnServer = service.password ?? '';
    facts.value = { ...facts.value, ...factsOf(service) };
    void fetchPanelPassword({ quietly: true });
  }

  async function resetPanelPassword() {
    const [serviceId, newPassword] = [picked.value, facts.value.panelPassword];
    if (newPassword.length < MIN_PASSWORD_LENGTH)
      return warn(
        lang(
          'Type or suggest a cPanel password of at least 6 characters first.',
          'Kwanza andika au pendekeza nenosiri la cPanel la angalau herufi 6.',
        ),
      );
    const body = { action: 'changepassword', newPassword, currentPassword: passwordOnServer || newPassword };
    const outcome = await act({
      key: `svc:${serviceId}:changepassword`,
      ask: {
        title: lang('Reset cPanel password on the server?', 'Badilisha nenosiri la cPanel kwenye seva?'),
        message: lang(
          `This pushes the password above to the hosting account for service #${serviceId}.`,
          `Nenosiri hili linawekwa kwenye akaunti ya huduma #${serviceId}.`,
        ),
        detail: lang(
          'Uses ModuleChangePw, then the WHM fallback when the provisioning module refuses.',
          'Inatumia ModuleChangePw, kisha WHM moduli ikikataa.',
        ),
        okText: lang('Reset on server', 'Badilisha kwenye seva'),
        danger: true,
      },
      running: lang(`Pushing cPanel password for service #${serviceId}…`, `Inaweka nenosiri la huduma #${serviceId}…`),
      request: () =>
        connector.call('POST /whmcs-connector/services/:serviceId/action', { params: { serviceId }, body }),
      done: ({ pushedVia }) =>
        lang(
          `cPanel password reset on the server${pushedVia ? ` via ${pushedVia}` : ''}.`,
          'Nenosiri la cPanel limebadilishwa kwenye seva.',
        ),
      failed: lang('Could not reset cPanel password', 'Imeshindwa kubadilisha nenosiri la cPanel'),
    });
    if (outcome && serviceId === picked.value) passwordOnServer = newPassword;
  }

  return { picked, pick, fetchPanelPassword, resetPanelPassword, panelPasswordInUse: () => passwordOnServer };
}
