/*
 * Draws the top of the board: headline, search form, popular departments and a few totals, plus a
 * second search form in a bar that depends on the scroll position. Both forms show and change the
 * same `typedSearch`, so text begun in one continues in the other. A confirmed search or a chosen
 * department updates the store first and then scrolls down by the height of the hero, to where the
 * results begin.
 */
import { useComputed } from '@preact/signals';
import { Search } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { fmtNumber } from '../site/job-formats.ts';
import { useScrolledPast } from '../site/use-scrolled-past.ts';
import { locationsOf, popularDepartments } from './board-rules.ts';
import { allJobs, changeBoard, confirmSearch, typedSearch, typeSearch } from './board-store.ts';
import './hero.css';

export const boardHeadline = () => lang('Find your next role', 'Pata kazi yako ijayo');

/**
 * Each keystroke goes to `typeSearch`, which applies it after a pause. Submitting only cuts that
 * pause short and scrolls.
 */
function SearchForm({ id, inputId, onConfirm }: { id?: string; inputId: string; onConfirm: () => void }) {
  const label = lang('Job title, company or city', 'Cheo, kampuni au mji');
  function submit(event: Event) {
    // Without this the browser would submit the form itself and load the page again.
    event.preventDefault();
    confirmSearch();
    onConfirm();
  }
  return (
    <form id={id} class="board-search" role="search" onSubmit={submit}>
      <Search size={18} aria-hidden="true" />
      <input
        id={inputId}
        type="search"
        autocomplete="off"
        aria-label={label}
        placeholder={label}
        value={typedSearch.value}
        onInput={(event) => typeSearch(event.currentTarget.value)}
      />
      <Button type="submit" variant="primary">
        {WORDS.search()}
      </Button>
    </form>
  );
}

function PopularDepartments({ onChosen }: { onChosen: () => void }) {
  // Worked out again only when a signal it reads changes, not on each keystroke or render. Until
  // the jobs arrive the list is empty and the "Popular" label stays away.
  const departments = useComputed(() => popularDepartments(allJobs.data ?? [])).value;
  function choose(name: string) {
    // Starts from this department alone: earlier departments are replaced and the search is
    // emptied, along with its boxes and any pending timer. Other facets stay as they were.
    changeBoard({ department: [name], q: '', view: 'jobs' }, 'replace');
    onChosen();
  }
  return (
    <div id="heroChips" class="hero-row">
      {departments.length > 0 && <span class="muted">{lang('Popular', 'Maarufu')}</span>}
      {departments.map((name) => (
        <button type="button" class="board-chip" onClick={() => choose(name)}>
          {name}
        </button>
      ))}
    </div>
  );
}

/**
 * The first two figures wait for the data and may then show 0. Cities and remote work are left out
 * when there are none, so nothing is drawn before loading ends.
 */
function Figures() {
  const jobs = allJobs.data ?? [];
  // Counted by id, so two companies that share a name count as two.
  const companies = new Set(jobs.map((job) => job.tenantId)).size;
  const cities = locationsOf(jobs).length;
  // One takes the singular and everything else the plural, zero included, as in "0 open roles".
  const figure = (count: number, one: string, many: string) => (
    <span>
      <strong>{fmtNumber(count)}</strong> {count === 1 ? one : many}
    </span>
  );
  return (
    <div id="statsRow" class="hero-row hero-figures">
      {allJobs.data && figure(jobs.length, lang('open role', 'nafasi wazi'), lang('open roles', 'nafasi wazi'))}
      {allJobs.data && figure(companies, lang('company', 'kampuni'), lang('companies', 'kampuni'))}
      {cities > 0 && figure(cities, lang('city', 'mji'), lang('cities', 'miji'))}
      {jobs.some((job) => job.workplaceType === 'remote') && (
        <span>{lang('Remote roles available', 'Kuna kazi za kufanyia nyumbani')}</span>
      )}
    </div>
  );
}

/**
 * Takes a function and not a number, because the height of the hero is unknown until it has been
 * drawn and changes with the width of the window.
 */
function StickySearch({ from, onConfirm }: { from: () => number; onConfirm: () => void }) {
  const isShown = useScrolledPast(from);
  return (
    <div id="stickybar" class={classNames('sticky-search', isShown && 'show')}>
      <SearchForm inputId="stickySearch" onConfirm={onConfirm} />
    </div>
  );
}

export function Hero() {
  const hero = useRef<HTMLElement>(null);
  // Gives 0 until the section is on the page.
  const heroHeight = () => hero.current?.offsetHeight ?? 0;
  // With a hero 400 pixels high this scrolls to 400, while the sticky bar is given 420 as its
  // mark. The 20 pixels between them keep the end of this scroll short of the bar's mark.
  const showResults = () => scrollTo({ top: heroHeight(), behavior: 'smooth' });
  return (
    <>
      <section ref={hero} class="hero">
        <div class="careers-width">
          <h1>{boardHeadline()}</h1>
          <p class="hero-lead">
            {lang(
              'Open roles at growing companies across Tanzania. Apply in minutes, with no account needed.',
              'Nafasi za kazi katika kampuni zinazokua kote Tanzania. Omba kwa dakika chache, bila kufungua akaunti.',
            )}
          </p>
          <SearchForm id="heroForm" inputId="heroSearch" onConfirm={showResults} />
          <PopularDepartments onChosen={showResults} />
          <Figures />
        </div>
      </section>
      <StickySearch from={() => heroHeight() + 20} onConfirm={showResults} />
    </>
  );
}
