/*
 * Renders the settings screen: a row of tabs taken from the navigation entry, and below it the
 * pane for the active section. The pane is drawn inside Loaded, which hands it the firm settings.
 * Choosing a tab first awaits mayLeaveForms, and the section changes only if that gives a truthy
 * answer.
 */
import type { ComponentType } from 'preact';
import type { FirmSettings } from '#contract/attorneys/firm.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { firmSettings } from '../firm-data.ts';
import { roleScopeAction } from '../role-scope/navigation.ts';
import { CustomRolesPanel } from '../role-scope/role-scope-dialog.tsx';
import { ScopePanel } from '../role-scope/scope-panel.tsx';
import { Integrations } from './integrations.tsx';
import { navigation } from './navigation.ts';
import { ServiceTypeList } from './service-types.tsx';
import { FirmForm, NotificationsForm } from './settings-forms.tsx';

/**
 * There is no entry for 'settings:firm', because View falls back to FirmForm. Partial keeps that
 * possible miss visible to the type checker.
 */
const PANES: Partial<Record<string, ComponentType<{ settings: FirmSettings }>>> = {
  'settings:notifications': NotificationsForm,
  'settings:integrations': Integrations,
  'settings:scope': ScopePanel,
  'settings:roles': CustomRolesPanel,
  'settings:services': ServiceTypeList,
};

export function View() {
  useFresh(firmSettings);
  const tab = activeSection.value;
  // Any id without a pane lands here, so opening plain 'settings' shows the firm form as well.
  const Pane = PANES[tab] ?? FirmForm;
  const tabs = navigation.sections?.flatMap(({ children = [] }) => children) ?? [];
  return (
    <Screen narrow title={WORDS.settings()} moreActions={[roleScopeAction()]}>
      <Tabs
        label={WORDS.settings()}
        options={tabs.map(({ id, label }) => ({ value: id, label: label() }))}
        value={tab}
        onChange={async (id) => (await mayLeaveForms()) && showSection(id)}
      />
      <Loaded resource={firmSettings}>{(settings) => <Pane settings={settings} />}</Loaded>
    </Screen>
  );
}
