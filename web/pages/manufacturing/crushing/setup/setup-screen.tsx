/*
 * Draws the crushing setup screen as tabs with one panel below. The active section of the page
 * decides the panel: choosing a tab calls showSection, which changes activeSection, and the screen
 * then looks the panel up again. The stored section carries SETUP_PREFIX, while the tabs and
 * PANELS use the bare id.
 */
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { openFlow } from '../../forms/open-flow.ts';
import { TeamRoles } from '../../shared-mode/team-roles.tsx';
import { ROLE_SWITCH, SETUP_PREFIX, setupSections, tabs } from '../frame/names.ts';
import { roles, settingsStore } from '../frame/quarry.ts';
import { Controls } from './controls.tsx';
import { Processes } from './processes.tsx';
import { Products } from './products.tsx';
import { Site } from './site.tsx';

function People() {
  const words = {
    empty: lang('No team members found.', 'Hakuna wanachama.'),
    saved: lang(
      'Role updated. Takes effect next time they log in.',
      'Jukumu limesasishwa. Litaanza kazi atakapoingia tena.',
    ),
    failed: lang(
      'Could not update role — only an account owner/admin can change this.',
      'Imeshindikana — mmiliki/msimamizi pekee anaweza.',
    ),
  };
  return <TeamRoles roles={roles} words={words} />;
}

/**
 * The keys have to cover every id in setupSections, since the lookup in View has no fallback of
 * its own.
 */
const PANELS = { products: Products, processes: Processes, site: Site, rules: Controls, people: People };

export function View() {
  useFresh(settingsStore.resource, 30_000);
  const title = tabs.label('crushing-setup');
  // A section that matches no prefixed id, such as one left from another page, opens products.
  const section = setupSections.values.find((id) => SETUP_PREFIX + id === activeSection.value) ?? 'products';
  const Panel = PANELS[section];
  // Opens the role sheet at the given tab; only the people and rules sections offer it.
  const sheet = (tab: string, label: string) => ({ label, run: () => openFlow(ROLE_SWITCH, { tab }) });
  // The tab changes only after mayLeaveForms agrees, so a refusal leaves the section and its open
  // form in place. Loaded calls its child once the settings are there, which the panels rely on
  // because they read settings() directly.
  return (
    <Screen
      title={title}
      moreActions={[
        section === 'people' && sheet('roles', lang('Custom roles', 'Majukumu maalum')),
        section === 'rules' && sheet('scope', lang('Value-chain scope', 'Upeo wa mnyororo')),
      ]}
    >
      <Tabs
        label={title}
        value={section}
        options={setupSections.options()}
        onChange={async (id) => (await mayLeaveForms()) && showSection(SETUP_PREFIX + id)}
      />
      <Loaded resource={settingsStore.resource}>{() => <Panel />}</Loaded>
    </Screen>
  );
}
