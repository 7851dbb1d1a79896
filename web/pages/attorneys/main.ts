import { lang } from '#core/language.ts';
import type { PageAction } from '#shell/page-declaration.ts';
import { type FolderNavigation, joinNavigation, type Sidebar } from '#shell/sections/join-navigation.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { mayOpen, roleView } from './access.ts';
import { followCaseLinks } from './open-case.ts';
import { ViewAsBanner } from './role-scope/view-as.tsx';
import { ctaAllowed, PAGE_CALLS } from './roles/calls-to-action.ts';

const SIDEBAR: Sidebar = [
  [() => lang('Attorneys', 'Mawakili'), 'dashboard matters fieldlog calendar tasks new'],
  [() => lang('People', 'Watu'), 'clients parties conflict referrals'],
  [() => lang('Growth', 'Ukuaji'), 'diy website blog'],
  [() => lang('Reports', 'Ripoti'), 'reports create-report'],
  [() => lang('Administration', 'Utawala'), 'settings'],
];

// Each folder declares its own sections and actions in a `navigation.ts`.
const folders = import.meta.glob<FolderNavigation>('./**/navigation.ts', { eager: true, import: 'navigation' });
const { sections, actions, ...navigation } = joinNavigation(SIDEBAR, Object.values(folders));

/** An action that is named after a call to action is offered to the roles that may start it. */
function forRole([name, action]: [string, PageAction]): [string, PageAction] {
  const cta = PAGE_CALLS[name];
  return [name, cta ? { ...action, visible: () => ctaAllowed(roleView.value, cta) } : action];
}

startModulePage({
  module: 'attorneys',
  ...navigation,
  sections: sections.map((section) => ({ ...section, visible: () => mayOpen(section.id) })),
  actions: Object.fromEntries(Object.entries(actions).map(forRole)),
  searchRecords: async (text) => (await import('./search/firm-hits.ts')).searchFirmRecords(text),
  published: () => import('./published.ts'),
  Banner: ViewAsBanner,
  onReady: followCaseLinks,
  // Every list of the page is a resource, and those follow a switch of branch by themselves.
  reloadData: () => undefined,
});
