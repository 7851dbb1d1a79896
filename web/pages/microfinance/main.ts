import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { type FolderNavigation, joinNavigation, type Sidebar } from '#shell/sections/join-navigation.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { mayOpen, warnIfClosed } from './access.ts';
import { CapitalBanner } from './capital/capital-banner.tsx';

const SIDEBAR: Sidebar = [
  [undefined, 'dashboard'],
  [() => lang('Client Management', 'Usimamizi wa Wateja'), 'clients groups'],
  [() => lang('Loan Operations', 'Shughuli za Mikopo'), 'products applications loans calculator'],
  [() => lang('Collections', 'Ukusanyaji'), 'payments arrears collections reminders'],
  [() => lang('Savings & Reports', 'Akiba na Ripoti'), 'savings'],
  [
    () => lang('Compliance & Analytics', 'Uzingatiaji na Uchambuzi'),
    'credit-reports reports bot-returns documents complaints',
  ],
  [() => lang('Administration', 'Utawala'), 'eod audit trash settings'],
];

// Each folder declares its own sections and actions in a `navigation.ts`.
const folders = import.meta.glob<FolderNavigation>('./**/navigation.ts', { eager: true, import: 'navigation' });
const { sections, ...navigation } = joinNavigation(SIDEBAR, Object.values(folders));
const linkedSection = new URLSearchParams(location.search).get('tab');

/** What creates one is needed once in a company's life, and read only then. */
async function ensureBranch(): Promise<void> {
  const listed = await branches.load();
  if (!listed.ok || listed.data.length > 0) return;
  await (await import('./settings/branches/main-branch.ts')).ensureMainBranchExists();
}

startModulePage({
  module: 'microfinance',
  ...navigation,
  sections: sections.map((section) => ({ ...section, visible: () => mayOpen(section.id) })),
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  Notices: CapitalBanner,
  published: () => import('./published.ts'),
  onReady() {
    warnIfClosed(linkedSection);
    void ensureBranch();
    return tenantSettings.load();
  },
  // Every list of the page is a resource, and those follow a switch of branch by themselves.
  reloadData: () => undefined,
});
