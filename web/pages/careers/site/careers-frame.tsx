/*
 * Wraps a careers page in its shared surroundings: top navigation, language and theme switches,
 * footer and consent banner. The page supplies its content, the tab title and, where it applies,
 * which navigation link is current. The language buttons call `applyLang` and read the shared
 * `language` value back, so the pressed state follows the language in force and is not stored
 * here.
 */
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { deployment } from '#core/deployment.ts';
import { applyLang, lang, language } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import { ConsentBanner } from './consent-banner.tsx';
import { boardLink } from './site-links.ts';
import { ThemeToggle } from './theme-toggle.tsx';
import { useScrolledPast } from './use-scrolled-past.ts';
import './careers-frame.css';

/**
 * Each entry becomes one button. The key is passed to `applyLang` and, in capitals, is the
 * button's label; the name is its tooltip.
 */
const LANGUAGES = { en: 'English', sw: 'Kiswahili' };

interface CareersFrameProps {
  /** The browser tab's title. */
  title: string;
  /**
   * Left out on pages that are neither list, such as a single job, and then no link is marked as
   * current.
   */
  view?: 'jobs' | 'companies';
  children: ComponentChildren;
}

/**
 * `aria-current` is undefined, not false, for the other link, so the attribute is absent there.
 */
function TopNavigation({ view }: Pick<CareersFrameProps, 'view'>) {
  const isScrolled = useScrolledPast(() => 8);
  return (
    <header id="topnav" class={classNames('careers-top', isScrolled && 'scrolled')}>
      <div class="careers-width">
        <a class="careers-brand" href={boardLink()} aria-label="Vexla Careers">
          <img src="/icon.svg" alt="" width={28} height={28} />
          <span>
            Vexla <span class="muted">Careers</span>
          </span>
        </a>
        <nav>
          <a class="nav-link" href={boardLink()} aria-current={view === 'jobs' ? 'page' : undefined}>
            {lang('Jobs', 'Kazi')}
          </a>
          <a
            class="nav-link"
            href={boardLink('?view=companies')}
            aria-current={view === 'companies' ? 'page' : undefined}
          >
            {lang('Companies', 'Kampuni')}
          </a>
        </nav>
        <div class="lang-toggle" role="group" aria-label={lang('Language', 'Lugha')}>
          {Object.entries(LANGUAGES).map(([code, name]) => (
            <button
              type="button"
              data-lang={code}
              title={name}
              aria-pressed={language.value === code}
              onClick={() => applyLang(code)}
            >
              {code.toUpperCase()}
            </button>
          ))}
        </div>
        <ThemeToggle />
      </div>
    </header>
  );
}

export function CareersFrame({ title, view, children }: CareersFrameProps) {
  // The title can change while the frame stays in place, for instance from the bare site name to
  // the job's title after loading, so the tab is updated whenever it does.
  useEffect(() => {
    document.title = title;
  }, [title]);

  return (
    <div class="careers">
      <TopNavigation view={view} />
      <main>{children}</main>
      <footer class="careers-foot careers-width">
        <span>
          {lang('Jobs from companies that run on Vexla Business', 'Kazi kutoka kampuni zinazotumia Vexla Business')}
        </span>
        <a href={deployment.privacyNoticeUrl}>{lang('Privacy', 'Faragha')}</a>
      </footer>
      <ConsentBanner />
    </div>
  );
}
