/*
 * Gathers what `start-careers-page.tsx` puts on the page as `VexlaCareers` once it has loaded.
 * Formatting, file and theme helpers are passed on from other modules, some under shorter names.
 * The job calls go through `dataOf`, which turns a `Result` into a promise of the data alone.
 */
import { MAX_FILE } from '#contract/recruiting/application.ts';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { applyLang, language } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { careersSite } from '#features/job-posting/careers-site.ts';
import { fmtSalary } from './job-formats.ts';
import * as requests from './public-jobs.ts';

export { escapeHtml as esc } from '#contract/escape-html.ts';
export { formatCalendarDate as fmtDate } from '#core/time/dates.ts';
export { blobToBase64 as fileToBase64 } from '#core/files/base64.ts';
export { formatFileSize as fmtBytes } from '#core/files/file-size.ts';
export { sanitizeHtml } from '#features/job-posting/sanitise-description.ts';
export { initials } from '#ui/display/avatar.tsx';
export {
  daysUntil,
  empTypeLabel,
  fmtNumber,
  fmtSalary,
  isNew,
  salarySortValue,
  timeAgo,
  workTypeLabel,
} from './job-formats.ts';
export { wireThemeToggle } from './theme-toggle.tsx';
export { MAX_FILE };

export const SITE_ORIGIN = careersSite();
/**
 * `peek` reads the language without subscribing, so an effect that calls this does not run again
 * when the language changes.
 */
export const lang = () => language.peek();
export const setLang = applyLang;

export const hasSalary = (job: PublicJob) => fmtSalary(job) !== '';
export const workTypeKey = (type = '') => type.trim().toLowerCase();
/**
 * An empty address stays empty instead of turning into the page's own; `logo.png` on
 * `/careers/index.html` becomes `/careers/logo.png` on the same host.
 */
export const mediaUrl = (address = '') => address && new URL(address, location.href).href;

/** Scripts of the page's host expect a plain promise, which a failure rejects. */
async function dataOf<Data>(request: Promise<Result<Data>>): Promise<Data> {
  const result = await request;
  if (result.ok) return result.data;
  // The whole reply goes along as `body`, for callers that need more than the message. A reply
  // without a message gives a text such as `HTTP 404`.
  throw Object.assign(new Error(result.data.message ?? `HTTP ${result.status}`), { body: result.data });
}

export const listJobs = (...query: Parameters<typeof requests.listJobs>) => dataOf(requests.listJobs(...query));
export const getJob = (slug: string) => dataOf(requests.getJob(slug));
export const applyToJob = (...application: Parameters<typeof requests.applyToJob>) =>
  dataOf(requests.applyToJob(...application));
