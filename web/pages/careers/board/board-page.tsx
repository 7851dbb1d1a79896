/*
 * Lays out the public job board: a hero, and below it either the job results or the company
 * directory. `Loaded` chooses between placeholders, a failure text and the jobs, and the view in
 * the shared board state then decides which list is drawn.
 */
import { useComputed } from '@preact/signals';
import { lang } from '#core/language.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { CareersFrame } from '../site/careers-frame.tsx';
import { allJobs, state } from './board-store.ts';
import { CompanyDirectory } from './company-directory.tsx';
import { boardHeadline, Hero } from './hero.tsx';
import { JobResults } from './job-results.tsx';
import './board-page.css';

function Placeholders() {
  return (
    <div class="job-list">
      {Array.from({ length: 3 }, () => (
        <div class="careers-panel board-placeholder">
          <Skeleton lines={3} />
        </div>
      ))}
    </div>
  );
}

/**
 * Shown when the board itself has no jobs, not when the filters match none.
 */
function NoJobs() {
  return (
    <EmptyState title={lang('No open roles right now', 'Hakuna nafasi za kazi kwa sasa')}>
      {lang('New roles are posted often. Check back soon.', 'Kazi mpya hutangazwa mara kwa mara. Rudi tena karibuni.')}
    </EmptyState>
  );
}

export function BoardPage() {
  // Subscribes to the view alone. Reading `state.value` directly would render the whole page again
  // at each change of the search text or a filter.
  const view = useComputed(() => state.value.view).value;
  return (
    <CareersFrame title={`${boardHeadline()} · Vexla`} view={view}>
      <Hero />
      <div class="board careers-width">
        <Loaded
          resource={allJobs}
          loading={<Placeholders />}
          failed={lang('We could not load the jobs', 'Tumeshindwa kupakia kazi')}
        >
          {(jobs) => {
            // Checked before the view, so both views share the same empty message.
            if (jobs.length === 0) return <NoJobs />;
            return view === 'companies' ? <CompanyDirectory jobs={jobs} /> : <JobResults />;
          }}
        </Loaded>
      </div>
    </CareersFrame>
  );
}
