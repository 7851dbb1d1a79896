import { language } from './language.ts';
import type { Language } from './storage/language-storage.ts';

/**
 * Texts by dotted key, for what a shell or an embedded script asks for by name. Screens use `lang`,
 * which keeps each text in the page that shows it. A page may add its own keys here.
 */
export const _VexlaI18n: Record<Language, Record<string, string>> = {
  en: {
    'common.save': 'Save',
    'common.cancel': 'Cancel',
    'common.close': 'Close',
    'common.search': 'Search',
    'common.export': 'Export',
    'nav.account.menu': 'Account menu',
  },
  sw: {
    'common.save': 'Hifadhi',
    'common.cancel': 'Ghairi',
    'common.close': 'Funga',
    'common.search': 'Tafuta',
    'common.export': 'Hamisha',
    'nav.account.menu': 'Menyu ya akaunti',
  },
};

function lookUp(wanted: string, key: string): string | undefined {
  const tables = wanted === 'sw' ? [_VexlaI18n.sw, _VexlaI18n.en] : [_VexlaI18n.en];
  return tables.find((table) => Object.hasOwn(table, key) && table[key])?.[key];
}

/** The text in the given language, else in English, else the fallback, else the key. */
export function tIn(wanted: string, key: string, fallback?: string): string {
  return lookUp(wanted, key) ?? (fallback || key);
}

export function _t(key: string, fallback?: string): string {
  return tIn(language.value, key, fallback);
}

/** Each marker, and the attribute that it fills; null fills the element's text. A text is never markup. */
const MARKERS = {
  'data-i18n': null,
  'data-i18n-placeholder': 'placeholder',
  'data-i18n-title': 'title',
  'data-i18n-aria': 'aria-label',
  'data-i18n-html': null,
};

/** Fills the marked elements of static markup. One whose key is unknown keeps its own words. */
export function renderI18n(wanted: string = language.peek()): void {
  for (const [marker, attribute] of Object.entries(MARKERS)) {
    for (const element of document.querySelectorAll(`[${marker}]`)) {
      const text = lookUp(wanted, element.getAttribute(marker) ?? '');
      if (text && attribute) element.setAttribute(attribute, text);
      else if (text) element.textContent = text;
    }
  }
}
