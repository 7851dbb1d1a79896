/*
 * Gathers functions from the core modules and puts them on the window under fixed names when
 * publish runs. Values that change are exposed through functions or a getter, so that a reader
 * gets the present one and not the one from the time of publishing. The last steps install the
 * document viewer and tie the dictionary to the language.
 */
import { calendarDay, parseDayFirst, startOfWeek } from '#contract/calendar-day.ts';
import { fxSettlement } from '#contract/currencies.ts';
import { applyBrandColors } from '#core/brand/paint-brand.ts';
import { generatePalette } from '#core/brand/palette.ts';
import { _t, _VexlaI18n, renderI18n, tIn } from '#core/dictionary.ts';
import { applyRates, platformRates, rateFor } from '#core/exchange-rates.ts';
import { applyLang, language, toggleLang } from '#core/language.ts';
import { VexlaSafe } from '#core/outside-text/escape-html.ts';
import { createRequest, isNetworkFailure, type Method } from '#core/requests/request.ts';
import { token } from '#core/session/session-store.ts';
import { VexlaBlobSync } from '#core/storage/blob-sync.ts';
import { markLanguage } from '#core/storage/language-storage.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { installDocumentViewer } from '#documents/document-viewer.ts';
import { VexlaProjects } from '#features/projects/project-source.ts';

const request = createRequest();

/**
 * A network failure is reduced to status 0 with null data. Other results, refusals by the server
 * included, pass through as they are.
 */
async function _vexlaFetch(path: string, method: Method = 'GET', body?: object) {
  const result = await request(method, path, { body: body ?? undefined });
  return !result.ok && isNetworkFailure(result) ? { ok: false, status: 0, data: null } : result;
}

/** Puts the foundations on the window, for the shells and the console. Our own code imports them. */
export function publish(): void {
  // Object.assign would store the rates of this moment, while the getter reads the signal at each
  // access. Being configurable, it can be defined again if publish runs twice.
  Object.defineProperty(globalThis, '_platformRates', { get: () => platformRates.value, configurable: true });
  Object.assign(globalThis, {
    _vexlaFetch,
    _freshToken: () => token.value,
    _t,
    _VexlaI18n,
    renderI18n,
    applyLang,
    toggleLang,
    resolveVexlaLang: () => language.value,
    VexlaLang: { install: () => markLanguage(language.value), apply: applyLang, toggle: toggleLang },
    VexlaI18n: { t: _t, tIn },
    VexlaDates: { calendarDay, startOfWeek, parseDayFirst, formatCalendarDate },
    VexlaCurrencies: { applyRates, rateFor, fxSettlement },
    VexlaBrand: { apply: applyBrandColors, generate: generatePalette },
    VexlaSafe,
    VexlaBlobSync,
    VexlaProjects,
  });
  installDocumentViewer();
  // A signal calls its subscriber at once and then on each change, so renderI18n also runs during
  // publish, after the names are in place.
  language.subscribe((current) => renderI18n(current));
}
