/*
 * Wraps a public page in a header, a titled main column and a footer. The header keeps two signals
 * of its own, one for having scrolled and one for the open menu, and turns both into class names
 * for the stylesheet. Once the frame is mounted it also loads the click counting in the
 * background.
 */
import { useSignal } from '@preact/signals';
import { Menu, X } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { IconButton, LinkButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { BrandMark } from './brand-mark.tsx';
import { LanguageToggle } from './language-toggle.tsx';
import './site-frame.css';

const SHADOW_FROM_PX = 8;

/**
 * Drawn twice by `SiteHeader`, in the bar and in the menu, so an id in here would appear twice in
 * the page.
 */
function WaysIn() {
  return (
    <>
      <LanguageToggle />
      <LinkButton href={pageAddress('/login/')}>{lang('Sign in', 'Ingia')}</LinkButton>
      <LinkButton href={pageAddress('/register/')}>{lang('Create an account', 'Fungua akaunti')}</LinkButton>
    </>
  );
}

function SiteHeader() {
  const isScrolled = useSignal(false);
  const isMenuOpen = useSignal(false);

  useEffect(() => {
    // The signal holds only true or false, so the header is drawn again when the scroll crosses 8
    // px and not on every event.
    const follow = () => (isScrolled.value = scrollY > SHADOW_FROM_PX);
    // Passive, so the browser need not wait for the handler before it scrolls.
    addEventListener('scroll', follow, { passive: true });
    return () => removeEventListener('scroll', follow);
  }, []);

  // The menu stays in the page while closed, so the button's `aria-controls` has an element to
  // point at.
  return (
    <header id="topnav" class={classNames('site-header', isScrolled.value && 'is-scrolled')}>
      <div class="site-width">
        <BrandMark />
        <nav class="site-links">
          <WaysIn />
        </nav>
        <IconButton
          id="hambBtn"
          class="site-menu-button"
          icon={isMenuOpen.value ? X : Menu}
          label={lang('Menu', 'Menyu')}
          aria-controls="mobileNav"
          aria-expanded={isMenuOpen.value}
          onClick={() => (isMenuOpen.value = !isMenuOpen.value)}
        />
      </div>
      <nav id="mobileNav" class={classNames('site-menu', isMenuOpen.value && 'open')} aria-hidden={!isMenuOpen.value}>
        <WaysIn />
      </nav>
    </header>
  );
}

interface SiteFrameProps {
  title: string;
  description?: ComponentChildren;
  children: ComponentChildren;
}

/** The visitor needs none of it, and the page is none the worse without. */
function countConversions() {
  // The catch covers both a failed import and an error thrown while the counting starts.
  void import('./conversions.ts').then(({ trackConversions }) => trackConversions()).catch(() => {});
}

/** The frame of the public site's own pages, such as a module's information and terms. */
export function SiteFrame({ title, description, children }: SiteFrameProps) {
  // The empty list matters: each run adds another click listener to the document and none is
  // removed, so a second run would count every click twice.
  useEffect(countConversions, []);
  return (
    <div class="site-frame">
      <SiteHeader />
      <main class="site-width">
        <div class="site-heading">
          <h1>{title}</h1>
          {description && <p>{description}</p>}
        </div>
        {children}
      </main>
      <footer class="site-footer">
        <div class="site-width">
          <span>© {new Date().getFullYear()} Vexla</span>
          <div>
            <h2>{lang('Legal', 'Kisheria')}</h2>
            <a href={pageAddress('/consent/')}>{lang('Privacy & Consent Requests', 'Maombi ya Faragha na Ridhaa')}</a>
          </div>
        </div>
      </footer>
    </div>
  );
}
