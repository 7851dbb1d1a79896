import type { PageSnapshot } from '../host-page.ts';

const MAX_FRONTEND_ACTIONS = 40;
const MAX_FRONTEND_NAVS = 60;

const anyWordOf = (...lists: string[]) => new RegExp(String.raw`\b(${lists.join(', ').replaceAll(', ', '|')})\b`, 'i');

const WRITE_WORDS = anyWordOf(
  'import, bulk, add, create, new, update, edit, change, delete, remove, record, save, pay, mark paid, approve, reject',
  'void, quote, quotation, invoice, customer, vendor, supplier, product, item, stock, contact, lead, employee',
  'purchase order, mwalikwa, waalikwa, ahadi, mchango, matumizi',
  'ingiza, ongeza, unda, sasisha, hariri, badilisha, futa, ondoa, hifadhi, lipa, ankara, nukuu, bidhaa, mteja, muuzaji',
  'stoo, rekodi, malipo',
);
const NAVIGATION_WORDS = anyWordOf('open, navigate, go to, switch, click, tap, scroll, modal, popup, dialog, form');

function looksLikeBackendWriteIntent(text: string): boolean {
  return WRITE_WORDS.test(text) && !NAVIGATION_WORDS.test(text);
}

/** A request to change records is offered no page actions, so that the model uses its tools rather than an empty form. */
export function buildAugmentedMessage(text: string, page: PageSnapshot): string {
  const actions = (looksLikeBackendWriteIntent(text) ? [] : page.actions)
    .slice(0, MAX_FRONTEND_ACTIONS)
    .map(({ actionKey, label, module }) => `- ${actionKey} | label=${label} | module=${module}`);
  const tabs = page.navs
    .slice(0, MAX_FRONTEND_NAVS)
    .map(({ key, label, module, tab }) => `- ${key} | label=${label} | module=${module} | tab=${tab}`);
  const block = [
    '[INTERNAL_FRONTEND_CONTEXT]',
    `Current module: ${page.currentModule}`,
    `Current path: ${page.currentPath}`,
    actions.length > 0 ? 'Use frontend.trigger_action only with an exact actionKey from this list.' : [],
    'Use frontend.navigate for module/tab navigation.',
    actions.length > 0 ? ['Available actions:', ...actions] : [],
    tabs.length > 0 ? ['Available tabs:', ...tabs] : [],
    '[/INTERNAL_FRONTEND_CONTEXT]',
  ];
  return `${text}\n\n${block.flat().join('\n')}`.trimStart();
}
