// Lists a company's open jobs on its own web site:
//   <div id="vexla-jobs" data-tenant="…"></div>
//   <script src="https://…/careers/vexla-careers-embed.js" async></script>
import { PUBLIC_JOBS_PATH, type PublicJob } from '#contract/recruiting/public-job.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { ENGLISH, jobAge, SWAHILI } from './embed-texts.ts';
import styles from './embed.css?inline';

type Texts = typeof ENGLISH;

const MOUNT_POINTS = '#vexla-jobs, [data-vexla-jobs], .vexla-jobs';
/**
 * Takes a hash sign and 3, 4, 6 or 8 hex digits. Colour names do not pass.
 */
const HEX_COLOUR = /^#([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i;

// The script lies beside the board, so its own address tells where the site and the jobs are.
const script = document.currentScript;
/**
 * Resolving "." drops the file name, so a script at /careers/embed.js gives /careers/.
 * `currentScript` is set only while the script first runs, so it has to be read at the top level
 * and not in `mountAll`.
 */
const SITE = new URL('.', script instanceof HTMLScriptElement ? script.src : location.href).href;
/**
 * The leading slash resolves from the root of the site, so the script's own folder is not part of
 * the path.
 */
const JOBS = new URL(`/api${PUBLIC_JOBS_PATH}`, SITE).href;

/**
 * Strings are appended as text nodes, so markup in a job title shows as plain characters.
 */
function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, className: string, ...content: (Node | string)[]) {
  const node = document.createElement(tag);
  node.className = className;
  node.append(...content);
  return node;
}

/**
 * An empty path leads to the board itself.
 */
function link(className: string, path: string, ...content: (Node | string)[]) {
  return Object.assign(element('a', className, ...content), { href: SITE + path, target: '_blank', rel: 'noopener' });
}

function jobRow(job: PublicJob, texts: Texts) {
  // A key without a wording is shown as stored, and an empty one is dropped on the next line
  // instead of leaving a blank pill.
  const terms = [job.workplaceType, job.employmentType].map((key) => key && (texts.terms[key] ?? key));
  const pills = [job.location, ...terms].flatMap((text) => (text ? [element('span', 'vx-pill', text)] : []));
  const meta = element('div', 'vx-meta', ...pills, element('span', 'vx-age', jobAge(job.publishedAt)));
  return link(
    'vx-job',
    `job.html?slug=${encodeURIComponent(job.publicSlug ?? '')}`,
    element('div', 'vx-main', element('strong', 'vx-name', job.title ?? ''), meta),
    element('span', 'vx-apply', texts.apply),
  );
}

async function readJobs(query: string): Promise<PublicJob[]> {
  // The list is public, so no cookies go along with the request.
  const response = await fetch(JOBS + query, { headers: { Accept: 'application/json' }, credentials: 'omit' });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const reply: ReplyOf<'GET /public/jobs'> = await response.json();
  // The reply may be a bare array or an object with `jobs`; without either the list counts as
  // empty.
  return Array.isArray(reply) ? reply : (reply.jobs ?? []);
}

/**
 * Failures end as a note and not as a rejection, so `mount` has something to put in place of the
 * placeholders.
 */
async function listContent(query: string, limit: number, texts: Texts): Promise<Node[]> {
  const note = (text: string) => [element('div', 'vx-note', text)];
  if (!query) return note(`${texts.error} (missing data-tenant)`);
  try {
    const jobs = await readJobs(query);
    if (jobs.length === 0) return note(texts.none);
    // A missing limit parses to NaN, which is not above zero, so all jobs are shown. The same goes
    // for 0 and negative numbers.
    return jobs.slice(0, limit > 0 ? limit : undefined).map((job) => jobRow(job, texts));
  } catch (error) {
    console.error('[vexla-careers-embed]', error);
    return note(texts.error);
  }
}

async function mount(host: HTMLElement) {
  const { vxMounted, tenant, accent = '', limit = '', lang, title } = host.dataset;
  if (vxMounted === '1') return;
  // Set before the first await, so a second copy of the script finds the mark and leaves the host
  // alone, even while the jobs are still loading.
  host.dataset.vxMounted = '1';
  host.classList.add('vexla-jobs-embed');
  // Any other value is ignored, and the stylesheet's own colour stays.
  if (HEX_COLOUR.test(accent)) host.style.setProperty('--vx-accent', accent);

  const texts = lang?.toLowerCase() === 'sw' ? SWAHILI : ENGLISH;
  const query = tenant ? `?tenant=${encodeURIComponent(tenant)}` : '';
  // Three placeholders fill the list until the reply arrives. Heading and foot are drawn at once
  // and do not wait for it.
  const list = element('div', 'vx-list', ...Array.from({ length: 3 }, () => element('div', 'vx-placeholder')));
  host.replaceChildren(
    element(
      'div',
      'vx-head',
      element('h2', 'vx-title', title || texts.title),
      link('vx-all', query, `${texts.viewAll} →`),
    ),
    list,
    element('div', 'vx-foot', link('vx-powered', '', texts.poweredBy)),
  );
  list.replaceChildren(...(await listContent(query, Number.parseInt(limit, 10), texts)));
}

function mountAll() {
  document.head.append(element('style', 'vx-styles', styles));
  // Each host loads by itself without waiting for the others. An element that matches several of
  // the selectors is still found only once.
  for (const host of document.querySelectorAll<HTMLElement>(MOUNT_POINTS)) void mount(host);
}

// An async script can run before or after the page has been parsed. While it is loading the hosts
// may not exist yet, and afterwards the event would not come again.
if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', mountAll);
else mountAll();
