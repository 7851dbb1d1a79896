/*
 * Starts the accounting page. It collects what each folder declares, joins that with the sidebar,
 * narrows sections and actions to what the member may use, and hands the result to
 * `startModulePage`. The shared wording and screen tools are set before that call.
 */
import { currentRates } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { type FolderNavigation, joinNavigation } from '#shell/sections/join-navigation.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { discardWording } from '#ui/overlay/unsaved-guard.ts';
import { screenTools } from '#ui/screen/screen.tsx';
import { announceBooksChanged } from './accounting-api.ts';
import { ActionRow, sectionTools } from './frame/action-row.tsx';
import { actionsForMember, isCashierHere, sectionsForMember } from './frame/cashier-view.ts';
import { SIDEBAR } from './frame/sidebar.ts';

// Each folder declares its own sections and actions in a `navigation.ts`.
const folders = import.meta.glob<FolderNavigation>('./**/navigation.ts', { eager: true, import: 'navigation' });

// A function, so the words are chosen when the question is asked and not when the module loads.
discardWording.value = () => ({
  title: lang('Unsaved Changes', 'Mabadiliko Hayajahifadhiwa'),
  message: lang(
    'You have unsaved changes. What would you like to do?',
    'Una mabadiliko ambayo hayajahifadhiwa. Ungependa kufanya nini?',
  ),
  cancelText: WORDS.cancel(),
});

screenTools.value = sectionTools;

/**
 * Waits for the page's first reads before it even fetches the watcher's code, so that neither gets
 * in the way of the first screen.
 */
async function followLedger(): Promise<void> {
  await afterFirstReads();
  const { watchLedger } = await import('./overview/watch-ledger.ts');
  watchLedger(announceBooksChanged);
}

const declared = joinNavigation(SIDEBAR, Object.values(folders));

startModulePage({
  module: 'accounting',
  ...declared,
  sections: () => sectionsForMember(declared.sections),
  actions: actionsForMember(declared.actions),
  // The search code is fetched with the first search.
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  Banner: ActionRow,
  published: () => import('./published.ts'),
  onReady() {
    // Cashiers get no ledger watcher. For others it is started without waiting, so it doesn't hold
    // up the page.
    if (!isCashierHere()) void followLedger();
    // Ready once both the settings and the rates are loaded; if either fails, so does this
    // promise.
    return Promise.all([tenantSettings.load(), currentRates.load()]);
  },
  // Every list of the page is a resource, and those follow a switch of branch by themselves.
  reloadData: () => undefined,
});
