import '#ui/theme/base.css';
import { render, type ComponentType } from 'preact';
import { MAX_FILE } from '#contract/recruiting/application.ts';
import { applyLang, language } from '#core/language.ts';
import { careersSite } from '#features/job-posting/careers-site.ts';
import { sanitizeHtml } from '#features/job-posting/sanitise-description.ts';
import * as formats from './job-formats.ts';
import * as requests from './public-jobs.ts';

/** Unlike the other public pages, the careers site never loads or touches a session. */
export function startCareersPage(Page: ComponentType): void {
  const VexlaCareers = {
    ...formats,
    ...requests,
    lang: () => language.peek(),
    setLang: applyLang,
    sanitizeHtml,
    MAX_FILE,
    SITE_ORIGIN: careersSite(),
  };
  Object.assign(globalThis, { VexlaCareers });
  render(<Page />, document.body.appendChild(document.createElement('div')));
}
