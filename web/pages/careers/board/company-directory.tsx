/*
 * Draws the companies that have jobs in the given list, one card each, a batch at a time.
 * `CompanyDirectory` groups the jobs and limits the cards, and a click on a card hands the company
 * name to the store, which switches the board to its jobs.
 */
import { useMemo } from 'preact/hooks';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { companyLabel } from '../site/job-formats.ts';
import { JobMark } from '../site/job-pieces.tsx';
import { companiesOf, locationsOf } from './board-rules.ts';
import { changeBoard } from './board-store.ts';
import { CardFoot } from './job-cards.tsx';
import { useGrowingLimit } from './use-growing-limit.tsx';

function CompanyCard({ name, jobs }: { name: string; jobs: PublicJob[] }) {
  // Up to two places follow the number of roles in the muted line, and the first job supplies the
  // mark.
  const roles =
    jobs.length === 1 ? lang('1 role', 'Kazi 1') : lang(counted(jobs.length, 'role'), `Kazi ${jobs.length}`);
  function open() {
    // Replaces any companies already chosen but leaves the other filters alone. It adds a history
    // entry, so Back returns to the directory.
    changeBoard({ view: 'jobs', company: [name] });
    scrollTo({ top: 0, behavior: 'smooth' });
  }
  return (
    <button type="button" class="job-link-card careers-panel" onClick={open}>
      <JobMark job={{ ...jobs[0], tenantName: name }} />
      <div class="job-card-body">
        <div>
          <h3>{companyLabel(name)}</h3>
          <p class="muted">{[roles, ...locationsOf(jobs).slice(0, 2)].join(' · ')}</p>
        </div>
        <CardFoot note="" action={lang('View jobs', 'Tazama kazi')} />
      </div>
    </button>
  );
}

export function CompanyDirectory({ jobs }: { jobs: PublicJob[] }) {
  // `useGrowingLimit` starts again when it is given another array. Without the memo each render
  // would build one, and "Show more" would fall back to the first batch at once.
  const companies = useMemo(() => companiesOf(jobs), [jobs]);
  const { limit, more } = useGrowingLimit(companies);
  return (
    <section class="board-section">
      <div class="results-bar">
        <div>
          <h2>{lang('Companies hiring now', 'Kampuni zinazoajiri sasa')}</h2>
          <p class="muted">
            {lang('Choose a company to see its open roles', 'Chagua kampuni uone nafasi zake za kazi')}
          </p>
        </div>
        <p id="resultsCount">
          <strong>{companies.length}</strong>{' '}
          {companies.length === 1 ? lang('company', 'kampuni') : lang('companies', 'kampuni')}
        </p>
      </div>
      <div id="jobList" class="job-card-grid">
        {companies.slice(0, limit).map((company) => (
          <CompanyCard {...company} />
        ))}
      </div>
      {more}
    </section>
  );
}
