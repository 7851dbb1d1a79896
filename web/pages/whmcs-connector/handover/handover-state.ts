import { signal } from '@preact/signals';
import type { HostingService } from '#contract/hosting/records.ts';
import { INSTALLER_FILES, MIRROR_PATH, mirrorAddress, type MirrorManifest } from '#contract/releases/installers.ts';
import { lang } from '#core/language.ts';
import { publicOrigin } from '#documents/output/addresses.ts';
import { fieldsOf } from '#ui/form/field.ts';
import { act, tell, warn } from '../frame/act.ts';
import { connectionStatus, connector } from '../frame/connector.ts';
import { MIN_PASSWORD_LENGTH, serviceIdOf } from '../frame/rules.ts';
import type { Handover } from './messages.ts';

export interface HandoverClient {
  clientId: string;
  email?: string;
  services: HostingService[];
}

export type MessageKind = 'hosting' | 'mail' | 'apps';

function appLinks(manifest?: MirrorManifest) {
  const linkOf = (file = '') => publicOrigin() + mirrorAddress(file, manifest?.files?.[file]?.sha256);
  return { androidUrl: linkOf(INSTALLER_FILES['mail-android']), windowsUrl: linkOf(INSTALLER_FILES['mail-win']) };
}

function factsOf({ domain = '', username = '', password = '', ...service }: HostingService) {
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

/** One for each opening, so that no reply can reach another client's message. */
export function createHandover({ clientId, email = '', services }: HandoverClient) {
  const facts = signal<Handover>({
    ...factsOf({}),
    ...appLinks(),
    portalUrl: '',
    portalUser: email,
    portalPassword: '',
    mailLoginUrl: `${publicOrigin()}/mail/`,
  });
  const picked = signal('');
  const edited = signal<Partial<Record<MessageKind, string>>>({});
  const set = (changes: Partial<Handover>) => (facts.value = { ...facts.value, ...changes });
  let passwordOnServer = '';

  async function fetchPanelPassword({ quietly = false } = {}) {
    const serviceId = picked.value;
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
      set({
        ...(domain && factsOf({ domain })),
        panelUser: username || facts.value.panelUser,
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
    set(factsOf(service));
    edited.value = {};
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

  async function fetchPortalPassword() {
    const reply = await act({
      request: () => connector.call('GET /whmcs-connector/clients/:clientId/password', { params: { clientId } }),
      done: ({ password }) =>
        password
          ? lang('Loaded the last client password Vexla set.', 'Nenosiri la mwisho lililowekwa na Vexla limepatikana.')
          : {
              isWarning: true,
              text: lang(
                "No vaulted client password yet. Suggest one and Set as client's WHMCS password first.",
                'Bado hakuna nenosiri lililohifadhiwa. Pendekeza moja na uliweke kwanza.',
              ),
            },
      failed: lang('Could not fetch the client password', 'Imeshindwa kupata nenosiri la mteja'),
    });
    if (reply?.password) set({ portalPassword: reply.password });
  }

  function setPortalPassword() {
    const newPassword = facts.value.portalPassword;
    if (newPassword.length < MIN_PASSWORD_LENGTH)
      return warn(
        lang(
          'Type or suggest a password of at least 6 characters first.',
          'Kwanza andika au pendekeza nenosiri la angalau herufi 6.',
        ),
      );
    return act({
      ask: {
        title: lang('Set the client-area password?', 'Weka nenosiri la eneo la mteja?'),
        message: lang(
          `This becomes the WHMCS client-area password for client #${clientId}.`,
          `Hili litakuwa nenosiri la WHMCS la mteja #${clientId}.`,
        ),
        detail: lang(
          'The customer’s current password stops working immediately.',
          'Nenosiri lake la sasa litaacha kufanya kazi mara moja.',
        ),
        okText: lang('Set password', 'Weka nenosiri'),
        danger: true,
      },
      running: lang(
        `Setting the client-area password for client #${clientId}…`,
        `Inaweka nenosiri la mteja #${clientId}…`,
      ),
      request: () =>
        connector.call('POST /whmcs-connector/clients/:clientId/password', {
          params: { clientId },
          body: { newPassword },
        }),
      done: () =>
        lang(`Client-area password set for client #${clientId}.`, `Nenosiri la mteja #${clientId} limewekwa.`),
      failed: lang('Could not set the password', 'Imeshindwa kuweka nenosiri'),
    });
  }

  async function fillLinks() {
    const status = await connectionStatus.load();
    const baseUrl = status.ok && status.data.connection?.baseUrl;
    if (baseUrl) set({ portalUrl: `${baseUrl.replace(/\/$/, '')}/clientarea.php` });
    const manifest: MirrorManifest | undefined = await fetch(`${MIRROR_PATH}manifest.json`, {
      cache: 'no-cache',
      credentials: 'omit',
    })
      .then((reply) => reply.json())
      .catch(() => undefined);
    if (manifest?.files) set(appLinks(manifest));
  }

  pick(serviceIdOf(services[0] ?? {}));
  void fillLinks();
  return {
    services,
    facts,
    fields: fieldsOf(facts),
    picked,
    edited,
    pick,
    fetchPanelPassword,
    resetPanelPassword,
    fetchPortalPassword,
    setPortalPassword,
  };
}

export type HandoverState = ReturnType<typeof createHandover>;
