/*
 * Draws the security settings page: the password, two-factor sign-in, the Google account, access
 * to the company, and the sessions. The switches share one pattern: a loaded resource supplies the
 * stored value, ServerSwitch shows the requested value while its save is pending, and the save
 * reports success or failure through runRequest. The company card is added just for those who
 * manage the workspace.
 */
import { useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { serverData } from '#core/requests/server-data.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { refusedOrRetry } from '../frame/network-wording.ts';
import { managesWorkspace } from '../frame/visibility.ts';
import { startGoogleLink } from '../team/sign-in/link-google.ts';
import { generateApiKey } from './api-keys.tsx';
import { ChangePasswordCard } from './change-password.tsx';
import { SessionsCard } from './sessions.tsx';

/**
 * The caller owns the stored value and the saving; the switch holds nothing but the pending wish.
 * The other props go straight to SwitchField.
 */
interface ServerSwitchProps {
  id: string;
  stored: boolean;
  label: string;
  hint?: string;
  /**
   * The promise must not settle before the request is over, because the switch goes back to the
   * stored value at that moment. Its result is ignored.
   */
  save: (isOn: boolean) => Promise<unknown>;
}

/** Shows the wish while it is being saved, and the server's value again afterwards. */
function ServerSwitch({ stored, save, ...field }: ServerSwitchProps) {
  // Undefined means that no save is pending, which is different from a pending wish of false.
  const wish = useSignal<boolean>();
  async function flip(isOn: boolean) {
    wish.value = isOn;
    await save(isOn);
    // After a refused save the stored value has not moved, so clearing the wish flips the switch
    // back. After a successful one the stored value should already be new by now, or the switch
    // would jump back for a moment.
    wish.value = undefined;
  }
  // The ?? matters when switching off: with stored true and a wish of false it shows false,
  // whereas || would fall through to true and the switch would seem stuck.
  return <SwitchField {...field} value={wish.value ?? stored} onChange={(isOn) => void flip(isOn)} />;
}

/**
 * Reads the setting and saves it through the same resource object, so an accepted change shows
 * without loading the setting again.
 */
function TwoFactorSwitch() {
  const setting = companyInQuery.useResource('GET /auth/2fa');

  async function toggle2fa(enabled: boolean) {
    const saved = await runRequest({
      request: () => companyInQuery.call('PATCH /auth/2fa', { body: { enabled } }),
      success: enabled
        ? lang('2FA has been enabled.', 'Uthibitisho wa hatua mbili umewashwa.')
        : lang('2FA has been disabled.', 'Uthibitisho wa hatua mbili umezimwa.'),
      failure: refusedOrRetry(
        lang('Failed to update 2FA setting.', 'Imeshindwa kubadilisha uthibitisho wa hatua mbili.'),
      ),
    });
    // Runs inside the save that ServerSwitch awaits, so the stored value changes before the wish
    // is cleared. A falsy result leaves the resource alone, and the switch and its hint keep the
    // old state.
    if (saved) setting.update(() => ({ enabled }));
  }

  return (
    <Loaded resource={setting}>
      {({ enabled }) => (
        <ServerSwitch
          id="toggle-2fa"
          stored={enabled}
          save={toggle2fa}
          label={lang('Two-factor sign-in', 'Kuingia kwa hatua mbili')}
          hint={
            enabled
              ? lang('SMS OTP enabled', 'Msimbo wa SMS umewashwa')
              : lang('SMS OTP disabled', 'Msimbo wa SMS umezimwa')
          }
        />
      )}
    </Loaded>
  );
}

/**
 * Looks up the sign-in methods of the acting user and offers to connect Google. The button stays
 * in place whether or not an account is linked already.
 */
function GoogleAccount() {
  const methods = serverData.useResource('GET /auth/team/members/:userId/login-emails', {
    params: { userId: actingUserId() },
  });
  // The first link alone is shown. This stays undefined while the data is absent and also when the
  // list of links is empty.
  const linked = methods.data?.googleLinks[0]?.email;
  // Tells a loaded answer without a link from an answer that is not there yet. Without the check
  // on the data, the invitation to use Google would also appear during loading, even to somebody
  // who is linked.
  const isUnlinked = methods.data && !linked;
  const connect = () =>
    startGoogleLink(lang('Could not start Google connect.', 'Imeshindwa kuanza kuunganisha Google.'));
  return (
    <ItemList>
      <Item
        title={lang('Google account', 'Akaunti ya Google')}
        detail={
          linked
            ? lang(`Linked: ${linked}`, `Imeunganishwa: ${linked}`)
            : isUnlinked && lang('Sign in with Google too.', 'Ingia pia kwa Google.')
        }
        trailing={
          <Button id="connect-google-btn" size="small" onClick={connect}>
            {lang('Connect Google', 'Unganisha Google')}
          </Button>
        }
      />
    </ItemList>
  );
}

/**
 * Returns the promise of runRequest so that ServerSwitch can wait for it. The argument is the new
 * state: true grants access and picks the 30-minute message, false revokes it.
 */
function toggleSupportAccess(supportAccessEnabled: boolean) {
  return runRequest({
    request: () => saveTenantSettings({ supportAccessEnabled }),
    success: supportAccessEnabled
      ? lang('Support access granted for 30 minutes.', 'Timu ya msaada imeruhusiwa kwa dakika 30.')
      : lang('Support access revoked.', 'Ruhusa ya timu ya msaada imeondolewa.'),
    failure: lang('Failed to update support access.', 'Imeshindwa kubadilisha ruhusa ya timu ya msaada.'),
  });
}

/**
 * Takes both controls from different places: the support switch needs the tenant settings and
 * waits for them in Loaded, while the API key row stands outside and shows regardless.
 */
function CompanyAccess() {
  return (
    <Card title={lang('Access to the company', 'Ufikiaji wa kampuni')}>
      <Loaded resource={tenantSettings}>
        {(settings) => (
          <ServerSwitch
            id="toggle-support-access"
            stored={settings.supportAccessEnabled === true}
            save={toggleSupportAccess}
            label={lang('Support access', 'Ruhusa ya timu ya msaada')}
            hint={lang(
              'Lets Vexla support into your workspace for 30 minutes.',
              'Huiruhusu timu ya msaada ya Vexla kuingia kwa dakika 30.',
            )}
          />
        )}
      </Loaded>
      <ItemList>
        <Item
          title={lang('API keys', 'Funguo za API')}
          detail={lang(
            'For your own programs. A key can do whatever you can.',
            'Kwa programu zako. Ufunguo unaweza kufanya yote uwezayo.',
          )}
          trailing={
            <Button size="small" onClick={generateApiKey}>
              {lang('Generate key', 'Tengeneza ufunguo')}
            </Button>
          }
        />
      </ItemList>
    </Card>
  );
}

/**
 * The check on managesWorkspace hides the company card from other members; the remaining cards
 * concern the person's own account and show for everybody who opens the page.
 */
export function View() {
  return (
    <Screen narrow title={lang('Security', 'Usalama')}>
      <ChangePasswordCard />
      <Card title={lang('Signing in', 'Kuingia')}>
        <TwoFactorSwitch />
        <GoogleAccount />
      </Card>
      {managesWorkspace() && <CompanyAccess />}
      <SessionsCard />
    </Screen>
  );
}
