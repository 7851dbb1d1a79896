import type { Signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { act, warn } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { MIN_PASSWORD_LENGTH } from '../frame/rules.ts';
import type { Handover } from './messages.ts';
import { fillIn } from './panel-login.ts';

/** The client's own password to the client area. */
export function createPortalLogin(clientId: string, facts: Signal<Handover>) {
  let passwordInUse = '';

  async function fetchPortalPassword() {
    const before = facts.value;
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
    if (!reply?.password) return;
    passwordInUse = reply.password;
    fillIn(facts, before, { portalPassword: reply.password });
  }

  async function setPortalPassword() {
    const newPassword = facts.value.portalPassword;
    if (newPassword.length < MIN_PASSWORD_LENGTH)
      return warn(
        lang(
          'Type or suggest a password of at least 6 characters first.',
          'Kwanza andika au pendekeza nenosiri la angalau herufi 6.',
        ),
      );
    const outcome = await act({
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
    if (outcome) passwordInUse = newPassword;
  }

  return { fetchPortalPassword, setPortalPassword, portalPasswordInUse: () => passwordInUse };
}
