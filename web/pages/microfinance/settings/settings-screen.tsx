/*
 * Shows the settings as tabs over one shared resource, the tenant settings. The chosen tab is kept
 * in a signal and picks the panel, which receives the settings once they are loaded. Two tabs also
 * get a block of connections beneath their panel, outside the loading wrapper. Switching tabs
 * first asks whether open forms may be left.
 */
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { BranchesPanel } from './branches/branches-panel.tsx';
import { ensureMainBranchExists } from './branches/main-branch.ts';
import { GatewayConnections, MessageConnections } from './connections.tsx';
import { FormFieldsPanel } from './form-fields-panel.tsx';
import { GeneralPanel } from './general-panel.tsx';
import { IntegrationsPanel, SecurityPanel } from './integration-and-security.tsx';
import { NotificationsPanel } from './notifications-panel.tsx';
import { PolicyPanel } from './policy-panel.tsx';
import { StaffPanel } from './staff/staff-panel.tsx';

/**
 * Labels are functions, so the language is read at each render and not once when the module loads.
 * The first entry is both the starting tab and the fallback. The values `notifications` and
 * `integrations` are compared again in `View` and must change together with it.
 */
const TABS = [
  { value: 'general', label: () => lang('General', 'Jumla'), Panel: GeneralPanel },
  { value: 'users', label: () => lang('Users', 'Watumiaji'), Panel: StaffPanel },
  { value: 'branches', label: () => lang('Branches', 'Matawi'), Panel: BranchesPanel },
  { value: 'loan-policies', label: () => lang('Lending Policy', 'Sera ya Mikopo'), Panel: PolicyPanel },
  { value: 'notifications', label: () => lang('Notifications', 'Arifa'), Panel: NotificationsPanel },
  { value: 'integrations', label: () => lang('Integrations', 'Miunganisho'), Panel: IntegrationsPanel },
  { value: 'security', label: () => lang('Security', 'Usalama'), Panel: SecurityPanel },
  { value: 'form-fields', label: () => lang('Form fields', 'Sehemu za fomu'), Panel: FormFieldsPanel },
] as const;

export function View() {
  useFresh(tenantSettings);
  // Runs once, when the screen mounts. `void` drops the promise, because an effect may return only
  // a cleanup function or nothing.
  useEffect(() => void ensureMainBranchExists(), []);
  // Typed as plain string because the tabs hand back a string; a value without a matching entry
  // falls back to the first panel.
  const chosen = useSignal<string>(TABS[0].value);
  const { Panel } = TABS.find(({ value }) => value === chosen.value) ?? TABS[0];
  return (
    <Screen title={WORDS.settings()}>
      <Tabs
        label={WORDS.settings()}
        options={TABS.map(({ value, label }) => ({ value, label: label() }))}
        value={chosen.value}
        onChange={async (tab) => (await mayLeaveForms()) && (chosen.value = tab)}
      />
      <Loaded resource={tenantSettings}>{(settings) => <Panel settings={settings} />}</Loaded>
      {chosen.value === 'notifications' && <MessageConnections />}
      {chosen.value === 'integrations' && <GatewayConnections />}
    </Screen>
  );
}
