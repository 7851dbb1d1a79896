/*
 * Draws the jobs view: featured jobs on top, then the filter panel beside a count, a sort menu,
 * the filter chips and the list of cards. Everything comes from the store's computed values, so
 * the components pass each other no state. The number of active filters decides the layout: with
 * none, featured jobs show and the list is grouped by department; with any, the featured section
 * is hidden and the list is flat.
 */
import { useComputed } from '@preact/signals';
import { SearchX } from 'lucide-preact';
import { useMemo } from 'preact/hooks';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { fmtNumber } from '../site/job-formats.ts';
import { byDepartment, featuredJobs } from './board-rules.ts';
import { changeBoard, clearFilters, filterCount, listings, results, state } from './board-store.ts';
import { FacetPanel, FilterChips, FilterSheet } from './filters.tsx';
import { FeaturedCard, JobCard } from './job-cards.tsx';
import { useGrowingLimit } from './use-growing-limit.tsx';

/**
 * A function, so the labels follow the language at the time of drawing. The values go into
 * `state.sort` as they are.
 */
const sortOptions = () => [
  { value: 'newest', label: lang('Newest first', 'Mpya kwanza') },
  { value: 'az', label: lang('Title A–Z', 'Cheo A–Z') },
  { value: 'company', label: lang('Company A–Z', 'Kampuni A–Z') },
  { value: 'mostViewed', label: lang('Most viewed', 'Zilizotazamwa zaidi') },
  { value: 'mostApplicants', label: lang('Most applicants', 'Waombaji wengi') },
  { value: 'mostOpenings', label: lang('Most openings', 'Nafasi nyingi') },
  { value: 'salaryHigh', label: lang('Highest salary', 'Mshahara mkubwa') },
];

function FeaturedJobs() {
  // Chosen from all listings and not from the filtered results, so filtering never changes this
  // strip.
  const featured = useComputed(() => featuredJobs(listings.value)).value;
  // The same elements are handed back while `featured` is the same array, which lets Preact skip
  // the cards when only the number of filters has changed.
  const cards = useMemo(() => featured.map((job) => <FeaturedCard key={job.publicSlug} job={job} />), [featured]);
  if (featured.length === 0) return null;
  // Hidden and not removed, so the cards and their pictures are still there when the filters are
  // cleared.
  return (
    <section id="featuredMount" class="board-section" hidden={filterCount.value > 0}>
      <div>
        <h2>{lang('Featured roles', 'Kazi zinazovuma')}</h2>
        <p class="muted">{lang('The openings drawing the most interest', 'Nafasi zinazovutia waombaji wengi')}</p>
      </div>
      <div class="featured-strip">{cards}</div>
    </section>
  );
}

// Without keys, a change of filter rewrites the cards on screen instead of building new ones.
const drawCard = (job: PublicJob) => <JobCard job={job} />;

/**
 * Shares one limit among the departments in order. With a limit of 6 and departments of 4, 5 and 3
 * jobs it draws 4, then 2, then nothing. The second heading still says 5, as it counts the whole
 * department.
 */
function drawDepartments(jobs: PublicJob[], limit: number) {
  let room = limit;
  return byDepartment(jobs, lang('Other', 'Nyingine')).flatMap(([name, own]) => {
    const shown = own.slice(0, room);
    // Never falls below zero, because the slice holds no more than the room that was left.
    room -= shown.length;
    // A department with no room left gets no heading either, so none stands over an empty space.
    if (shown.length === 0) return [];
    const heading = (
      <h2 key={`department:${name}`} class="department-heading">
        {name} <small class="muted figure">{fmtNumber(own.length)}</small>
      </h2>
    );
    return [heading, ...shown.map(drawCard)];
  });
}

function JobList() {
  const { matching } = results.value;
  // `matching` stays the same array until the results are worked out again, so the limit survives
  // ordinary renders and goes back to the first batch after a new filter or sort.
  const { limit, more } = useGrowingLimit(matching);
  return (
    <div id="jobList" class="job-list">
      {filterCount.value > 0 ? matching.slice(0, limit).map(drawCard) : drawDepartments(matching, limit)}
      {more}
      {matching.length === 0 && (
        <EmptyState
          icon={SearchX}
          title={lang('No roles match', 'Hakuna kazi inayolingana')}
          action={<Button onClick={clearFilters}>{lang('Clear filters', 'Ondoa vichujio')}</Button>}
        >
          {lang('Try other words, or fewer filters.', 'Jaribu maneno mengine, au punguza vichujio.')}
        </EmptyState>
      )}
    </div>
  );
}

function ResultsBar() {
  // Counts all matches and not just the cards drawn so far.
  const count = results.value.matching.length;
  // The status role lets screen readers announce the new count after a filter changes. Sorting
  // replaces the history entry, so Back skips past changes of order.
  return (
    <div class="results-bar">
      <p id="resultsCount" role="status">
        <strong>{fmtNumber(count)}</strong>{' '}
        {count === 1 ? lang('role found', 'kazi imepatikana') : lang('roles found', 'kazi zimepatikana')}
      </p>
      <FilterSelect
        id="sortSelect"
        label={lang('Sort by', 'Panga kwa')}
        options={sortOptions()}
        value={state.value.sort}
        onChange={(sort) => changeBoard({ sort }, 'replace')}
      />
    </div>
  );
}

/**
 * `FilterSheet` and `FacetPanel` are both always drawn here, and both work on the same store.
 */
export function JobResults() {
  return (
    <>
      <FeaturedJobs />
      <div class="board-columns">
        <FacetPanel />
        <div class="board-section">
          <ResultsBar />
          <FilterChips />
          <JobList />
        </div>
      </div>
      <FilterSheet />
    </>
  );
}
