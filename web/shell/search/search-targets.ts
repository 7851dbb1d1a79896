/*
 * Gathers what the search can offer from state that the browser already holds: the page's actions
 * and sections, the create forms of other modules, and the modules themselves. Each source is
 * turned into a `SearchTarget`, whose `Searchable` half is scored by `rankCandidates` and whose
 * `SearchRow` half is shown and opened by the dialog. The list is built afresh on each call from
 * signals, so a call made while rendering follows a change of page. `searchesOtherModules` decides
 * whether other modules are offered.
 */
import { FileText, type LucideIcon, Zap } from 'lucide-preact';
import { isCashierInBooks } from '#contract/auth/role-access.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { modulePath } from '#core/session/landing/module-paths.ts';
import { actor } from '#core/session/session-store.ts';
import { appLabel } from '../apps/app-catalogue.ts';
import { type MemberApp, ownsPath } from '../apps/app-rules.ts';
import { hasPage, memberApps, openApp } from '../apps/member-apps.ts';
import { moduleLook } from '../apps/module-icons.ts';
import { currentPage, hasSectionRail, isSoloProduct, offeredModes, pageActions, sectionTree } from '../current-page.ts';
import { askAndGoTo } from '../links/leaving.ts';
import { runAction } from '../links/page-actions.ts';
import type { PageMode } from '../page-declaration.ts';
import { chooseSection } from '../sections/section-navigation.ts';
import { flattenSections, listedSections, type SectionNode, sectionPath } from '../sections/section-tree.ts';
import { knownModules } from './module-keywords.ts';
import type { Searchable } from './search-ranking.ts';

export interface SearchRow {
  label: string;
  sub?: string | undefined;
  badge: string;
  icon: LucideIcon | string;
  accent?: string;
  open: () => unknown;
}

export type SearchTarget = Searchable & SearchRow;

/**
 * `createRecordSearch` asks this too, so a page whose scope is 'module' also goes without the
 * shared record lists and searches only its own records.
 */
export const searchesOtherModules = () => currentPage.value.searchScope !== 'module' && !isSoloProduct.value;

type CreateForm = [module: ModuleKey, action: string, label: string];

/** The create forms that are wanted from anywhere, by the names that the dashboard gives them. */
const createForms = (): Record<string, CreateForm> => ({
  newInvoice: ['accounting', 'openNewInvoiceModal', lang('New Invoice', 'Ankara Mpya')],
  newSalesReceipt: ['accounting', 'openNewSalesReceiptModal', lang('New Sales Receipt', 'Risiti Mpya ya Mauzo')],
  ...(!isCashierInBooks(actor.value) && {
    newExpense: ['accounting', 'openNewExpenseModal', lang('New Expense', 'Matumizi Mapya')],
  }),
  newCustomer: ['accounting', 'openNewCustomerModal', lang('New Customer', 'Mteja Mpya')],
  newItem: ['inventory', 'add-product', lang('New Item', 'Bidhaa Mpya')],
  newEmployee: ['hr_payroll', 'openNewEmployeeModal', lang('New Employee', 'Mfanyakazi Mpya')],
});

/**
 * The form is on another page, so `isCurrentModule` is false and it scores 30 less than an action
 * of this page with the same words. Opening it goes there with the action in the link.
 */
function formTarget(name: string, [module, action, label]: CreateForm): SearchTarget {
  const app = memberApps.value.find(({ appKey }) => appKey === module);
  return {
    kind: 'action',
    name,
    label,
    keywords: [],
    isCurrentModule: false,
    badge: app ? appLabel(app) : lang('Action', 'Kitendo'),
    icon: Zap,
    open: () => askAndGoTo(moduleLink(modulePath(module), { action })),
  };
}

function actionTargets(): SearchTarget[] {
  const isElsewhere = (path: string) => path !== `/${currentPage.value.module}/` && hasPage(path);
  // Keyed by name, so that the page's own actions can be checked against it. A form whose path is
  // the current module's drops out, as that page offers its own actions.
  const forms = new Map(
    Object.entries(searchesOtherModules() ? createForms() : {}).filter(
      ([, [module]]) => isElsewhere(modulePath(module)) && hasAppAccess(module),
    ),
  );
  // A name that is also in `forms` is left to the form, so that it is not listed twice.
  const own = [...pageActions.value].filter(([name]) => !forms.has(name));
  return [
    ...own.map(([name, action]): SearchTarget => ({
      kind: 'action',
      name,
      label: action.label(),
      keywords: action.keywords ?? [],
      isCurrentModule: true,
      badge: lang('Action', 'Kitendo'),
      icon: action.icon ?? Zap,
      open: () => runAction(name),
    })),
    ...[...forms].map(([name, form]) => formTarget(name, form)),
  ];
}

function pageTarget(node: SectionNode, otherMode?: PageMode): SearchTarget {
  // The set drops a repeated label, such as a mode named like the first section of the path. The
  // text is shown below the label, and also earns 5 points when it holds the query.
  const path = [...new Set([...(otherMode ? [otherMode.label()] : []), ...sectionPath(node)])].join(' › ');
  return {
    kind: 'page',
    tab: node.id,
    path,
    label: node.section.label(),
    sub: path,
    keywords: node.section.keywords ?? [],
    isCurrentModule: true,
    badge: lang('Page', 'Ukurasa'),
    icon: node.section.icon ?? FileText,
    open: () => chooseSection(node.id, otherMode?.id),
  };
}

/** The sections of the mode on show, then those that only another mode has. */
function pageTargets(): SearchTarget[] {
  if (!hasSectionRail.value) return [];
  const here = listedSections(flattenSections(sectionTree.value));
  // An id that the mode on show already lists is skipped, so its sections are not offered a second
  // time under a mode's name.
  const elsewhere = offeredModes.value.flatMap(({ mode, tree }) =>
    listedSections(flattenSections(tree))
      .filter((node) => node.view && !here.some(({ id }) => id === node.id))
      .map((node) => pageTarget(node, mode)),
  );
  // The arrow function matters: a bare `map(pageTarget)` would pass the index as `otherMode`.
  return [...here.map((node) => pageTarget(node)), ...elsewhere];
}

/**
 * Only an address that is exactly `/slug/` finds its keywords. Another gives an empty list.
 */
const keywordsOf = (href: string) => knownModules.find(({ slug }) => href === `/${slug}/`)?.keywords ?? [];

function moduleTarget(
  key: string,
  target: Pick<SearchTarget, 'label' | 'keywords' | 'isCurrentModule' | 'open'>,
): SearchTarget {
  // `target` is spread last, so its label and `open` win over whatever the look carries.
  return { kind: 'module', badge: lang('Module', 'Moduli'), ...moduleLook(key), ...target };
}

function appTarget(app: MemberApp): SearchTarget {
  // These are lower-cased below, since `wordScore` compares keywords as they stand with a
  // lower-case query. The key 'hr_payroll' is found as 'hr payroll'.
  const names = [app.name, app.swahiliName, app.group, app.appKey.replaceAll('_', ' ')];
  return moduleTarget(app.appKey, {
    label: appLabel(app),
    keywords: [...keywordsOf(app.effectiveHref), ...names.map((name) => name.toLowerCase())],
    isCurrentModule: ownsPath(app, location.pathname),
    open: () => openApp(app),
  });
}

/** The pages that no app's entry leads to: the settings, and the second half of an entry that covers two modules. */
function furtherModuleTargets(): SearchTarget[] {
  // The other half counts only when the entry does not lead to it already and the member has
  // access to it.
  const halves = memberApps.value.flatMap(({ otherHalf, effectiveHref }) =>
    otherHalf && otherHalf.href !== effectiveHref && hasAppAccess(otherHalf.appKey) ? [otherHalf.href] : [],
  );
  // Goes through the modules and not the halves, so that a half named by two entries still gives
  // one row.
  return knownModules
    .filter(({ slug }) => [...halves, '/settings/'].includes(`/${slug}/`) && hasPage(`/${slug}/`))
    .map(({ label, slug, keywords }) =>
      moduleTarget(slug, {
        label,
        keywords,
        isCurrentModule: slug === currentPage.value.module,
        open: () => askAndGoTo(moduleLink(slug)),
      }),
    );
}

/** All that the search can offer without asking the server: actions, then pages, then modules. */
export function searchTargets(): SearchTarget[] {
  const modules = searchesOtherModules() ? [...memberApps.value.map(appTarget), ...furtherModuleTargets()] : [];
  return [...actionTargets(), ...pageTargets(), ...modules];
}
