/*
 * Starts the bulk SMS page by declaring its sections, actions and home layout to the shared module
 * shell. Before that it notes whether the address marks a return from connecting Google, then
 * cleans the address. Once the page is ready, the open section is remembered for the next visit,
 * and a return from Google continues straight into the contact import.
 */
import {
  ChartColumn,
  FileText,
  LayoutDashboard,
  Megaphone,
  Send,
  Settings,
  Trash2,
  Users,
  UsersRound,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { hasDashboard } from '#core/session/landing/access.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { VexlaSolvaneAi } from '#features/assistant/host-page.ts';
import { askForMode, ModeSwitcher } from '#features/events-mode/events-mode.tsx';
import { isEventsProduct } from '#features/events-mode/events-product.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { BULK_ACTIONS, canUseAssistant, openCompose, openGoogle } from './page-actions.ts';
import { BULK_WORDS } from './words.ts';

const TAB_KEY = 'bulksms.tab';
/**
 * Must be read before the address is rewritten below, which removes the query. The Google import
 * sets this parameter in the path it passes when connecting.
 */
const isBackFromGoogle = new URLSearchParams(location.search).get('google') === '1';

// Replaces the current entry, so a reload does not open the import again and the back button gains
// no extra step.
if (isBackFromGoogle) history.replaceState(history.state, '', location.pathname);
// Hands over the function, not its result, so access is worked out from the actor at the time it
// is asked.
VexlaSolvaneAi.value = { canUse: canUseAssistant };

// The section ids are also used as keys elsewhere: showSection calls name them, and soloTabs and
// the phone tiles list them. Renaming one means changing those places too, and a stored tab may
// still hold the old id.
startModulePage({
  module: 'solvane',
  title: () => 'Bulk SMS',
  defaultSection: readStored(TAB_KEY) ?? 'dashboard',
  sections: [
    {
      id: 'dashboard',
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      group: () => lang('Home', 'Nyumbani'),
      // Importing inside the function delays loading a section's code until its view is asked for.
      view: () => import('./dashboard/dashboard.tsx'),
    },
    { id: 'compose', label: BULK_WORDS.compose, icon: Send, onSelect: () => openCompose() },
    {
      id: 'campaigns',
      label: BULK_WORDS.campaigns,
      icon: Megaphone,
      isMainList: true,
      firstReads: ['/solvane/bulk/campaigns?tenantId=:tenant'],
      view: () => import('./campaigns/campaign-list.tsx'),
    },
    {
      id: 'contacts',
      label: BULK_WORDS.contacts,
      icon: Users,
      group: () => lang('Manage', 'Usimamizi'),
      view: () => import('./contacts/contact-list.tsx'),
    },
    { id: 'groups', label: BULK_WORDS.groups, icon: UsersRound, view: () => import('./groups/group-list.tsx') },
    {
      id: 'templates',
      label: BULK_WORDS.templates,
      icon: FileText,
      view: () => import('./templates/template-list.tsx'),
    },
    { id: 'trash', label: WORDS.trash, icon: Trash2, view: () => import('./trash/trash-screen.tsx') },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports/reports-screen.tsx') },
    { id: 'settings', label: WORDS.settings, icon: Settings, view: () => import('./settings/settings-screen.tsx') },
  ],
  actions: BULK_ACTIONS,
  plainIcons: true,
  solo: () => true,
  // People with a dashboard go back to it, unless this is the events product; everyone else goes
  // to the module's own home.
  soloHome: () => (hasDashboard() && !isEventsProduct() ? '/dashboard/' : '/solvane/'),
  soloTabs: ['dashboard', 'compose', 'campaigns', 'contacts'],
  TopBarControl: ModeSwitcher,
  searchScope: 'module',
  phoneHome: {
    section: 'dashboard',
    // Loads the module of figures, which is separate from the dashboard screen and so does not
    // pull in its components.
    load: () => import('./dashboard/home-figures.ts'),
    rail: [
      'go-compose',
      'import',
      'add-contact',
      { action: 'birthdays', noPlus: true },
      { action: 'buy', noPlus: true },
    ],
    tiles: ['campaigns', 'contacts', 'groups', 'templates', 'trash', 'reports', 'settings'],
  },
  published: () => import('./published.ts'),
  onReady() {
    // Stored under the key that defaultSection reads at the next start.
    activeSection.subscribe((id) => writeStored(TAB_KEY, id));
    // The mode question is skipped after a return from Google, so it does not come up together
    // with the import form.
    if (!isBackFromGoogle) return askForMode();
    showSection('contacts');
    return openGoogle();
  },
});
